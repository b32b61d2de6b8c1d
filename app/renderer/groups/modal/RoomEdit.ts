import _ from 'underscore';
import { loginUserManager } from '../../connection/session';
import {
  type MemberChanges,
  type RoomModel,
  type RoomRecord,
  RoomService,
  type RoomSetting,
  toPhoneEntry,
} from '../../records/rooms';
import { USER_STATUS, type UserAttributes } from '../../records/users';
import { saveRecord } from './createRoom';
import { heldSettings } from './workingRecord';

type Request = () => Promise<RoomRecord | undefined>;

const keyOf = ({ _id, name, number }: UserAttributes) => _id ?? toPhoneEntry(name, number).phone;

const toRoleEntry = ({ _id = '', status = USER_STATUS.USUAL }: UserAttributes) => ({ id: _id, status });

function toMemberEntry(member: UserAttributes) {
  return member.isExternal ? toPhoneEntry(member.name, member.number) : toRoleEntry(member);
}

function memberChanges(before: UserAttributes[], after: UserAttributes[]): MemberChanges {
  const [known, wanted] = [_.indexBy(before, keyOf), _.indexBy(after, keyOf)];
  const [stayers, fresh] = _.partition(after, (member) => keyOf(member) in known);
  const hasNewRole = (member: UserAttributes) => (member.status ?? 0) !== (known[keyOf(member)]?.status ?? 0);
  const changes = {
    new: fresh.map(toMemberEntry).sort((one, other) => +('phone' in one) - +('phone' in other)),
    update: stayers.filter(hasNewRole).map(toRoleEntry),
    delete: Object.keys(known).filter((key) => !(key in wanted)),
  };
  return _.omit(changes, _.isEmpty);
}

function send(request: (done: (answer: { room?: RoomRecord }) => void, fail: () => void) => unknown) {
  return new Promise<RoomRecord | undefined>((resolve, reject) => request(({ room }) => resolve(room), reject));
}

/** The saves of one editing of a room. What the server has taken is never sent again. */
export class RoomEdit {
  isAvatarChanged = false;
  /** As the server last gave it. */
  room?: RoomRecord;
  hasMadeLink = false;
  private readonly changedByBoth = new Set<RoomSetting | 'avatar'>();
  /** As far as this editing has told the server. */
  private members: UserAttributes[];

  /** A room that was just made has its members: the picks are then all that it shall have, and not only new ones. */
  constructor(
    readonly record: RoomModel,
    private readonly madeWith?: UserAttributes[],
  ) {
    this.members = madeWith ?? [{ _id: loginUserManager.getUserId() ?? '' }];
  }

  /** What another administrator has changed, too, and a save would replace by the user's own. */
  get contested(): (RoomSetting | 'avatar')[] {
    return [...this.changedByBoth].filter((name) =>
      name === 'avatar' ? this.isAvatarChanged : this.record.getNewChatState(name) !== false,
    );
  }

  /** The server holds the room like this now. */
  follow(room: RoomRecord): void {
    for (const name of this.record.follow(heldSettings(room))) this.changedByBoth.add(name);
    if (!room.avatar || _.isEqual(room.avatar, this.record.get('avatar'))) return;
    if (this.isAvatarChanged) this.changedByBoth.add('avatar');
    const chosen = this.isAvatarChanged ? {} : { file: undefined, temporaryImage: undefined };
    this.record.set({ avatar: room.avatar, ...chosen });
  }

  /** Whether all of it is saved. The requests hold what they send, so the modal may close meanwhile. */
  async save(picks: UserAttributes[]): Promise<boolean> {
    let isSaved = true;
    for (const request of this.requestsFor(picks)) {
      try {
        this.room = (await request()) ?? this.room;
      } catch {
        isSaved = false;
      }
    }
    return isSaved;
  }

  hasUnsaved(picks: UserAttributes[]): boolean {
    return this.requestsFor(picks).length > 0;
  }

  private requestsFor(picks: UserAttributes[]): Request[] {
    const requests = [this.settingsRequest(), this.pictureRequest(), this.membersRequest(picks)];
    return requests.filter((request) => !!request);
  }

  private settingsRequest(): Request | undefined {
    if (typeof this.record.getRequest() !== 'string') return undefined;
    const isLinkNew = Boolean(this.record.getLink()?.new);
    return async () => {
      const room = await saveRecord(this.record);
      this.hasMadeLink ||= isLinkNew;
      return room;
    };
  }

  private pictureRequest(): Request | undefined {
    if (!this.isAvatarChanged || !this.record.getUpdateAvatar(true)) return undefined;
    const { id = '', file } = this.record.attributes;
    return async () => {
      const room = await send((...on) => RoomService.avatar(id, file, ...on));
      this.isAvatarChanged = false;
      this.record.set({ avatar: room?.avatar });
      return room;
    };
  }

  private membersRequest(picks: UserAttributes[]): Request | undefined {
    const members = this.madeWith ? picks : _.uniq([...this.members, ...picks], keyOf);
    const changes = memberChanges(this.members, members);
    if (_.isEmpty(changes)) return undefined;
    const chatId = this.record.get('chatId') ?? String(this.record.id);
    return async () => {
      const room = await send((...on) => RoomService.changeUsers(chatId, changes, ...on));
      this.members = members;
      return room;
    };
  }
}
