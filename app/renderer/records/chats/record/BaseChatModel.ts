/*
 * Keeps a chat's room, partner and members in step with the server, for whichever kind of chat
 * extends it. Reports from outside are checked for their addressee, written into the attributes
 * and then announced field by field. A room that is read again comes in through `set` and ends in
 * the same events. Requests that change the room or the muting write locally once they succeed.
 * Shared indexes find a record by its current ids, under which `file` puts it and `unfile` takes
 * it out.
 */
import _ from 'underscore';
import { offlineManager } from '../../../connection/offline';
import {
  type RequestHandle,
  type RequestRecord,
  safePath,
  UNTIL_ANSWERED,
  userApiService,
} from '../../../connection/rest';
import { APP_EVENTS, eventBus } from '../../../core/bus';
import { MUTE } from '../../../core/consts';
import { noteChanges } from '../../../core/mvc';
import { LivingRecords } from '../../living';
import { type LoadAllOptions, RoomUsersCollection } from '../../rooms';
import {
  changedUserFields,
  type InCallEvent,
  type PresenceEvent,
  type UserChangedEvent,
  UserDetailService,
} from '../../users';
import type { HeadingInfo } from '../display/headingInfo';
import { type PersonalInfo, personalInfo } from '../display/personalInfo';
import type { ChatRoom, ChatUser, SharedChatAttributes } from './attributes';
import { ChatFacts } from './ChatFacts';
import type { LivingChat } from './LivingChat';
import { fieldsReadAnew, roomChanges } from './roomChanges';

export type AnyChat = BaseChatModel<SharedChatAttributes>;
export type RequestOptions = Pick<RequestRecord, 'success' | 'error' | 'failed' | 'complete'>;

/** The living records of the chat list, the searches, the contacts and the call history alike. */
export const livingChats = {
  byRoom: new LivingRecords<AnyChat>(),
  byUser: new LivingRecords<AnyChat>(),
  /** By the entry's own id, and by the person or the room that it is about: the server names it by either. */
  byEntry: new LivingRecords<AnyChat>(),
};

/** A chat's room, members and partner, kept as the server reports them. Each handler ignores reports about others. */
export abstract class BaseChatModel<Attributes extends SharedChatAttributes> extends ChatFacts<Attributes> {
  /** Exists from the first `getChatUsers` on, and stays the same collection. */
  declare chatUsers?: RoomUsersCollection;
  /**
   * Declared without a value, so that no field is emitted that would reset it once the base
   * constructor has run.
   */
  declare private filedUnder?: string;

  /** The room's fields whose change has the chat's screens drawn again. */
  protected abstract get restrictions(): readonly string[];

  /** The user whose presence and profile this record shows. */
  protected abstract get partnerId(): string | undefined;

  abstract getChatInfo(): HeadingInfo;
  abstract getChatType(): number | undefined;
  abstract getChatUsers(options?: LoadAllOptions): RoomUsersCollection;

  /**
   * Backbone has already set the first attributes by now, so a new record's room does not count as
   * a change.
   */
  initialize(): void {
    this.on('change:room', this.handleRoomChange);
  }

  /** Reading a chat again replaces its whole room. Whoever follows one of the fields hears of it as after an update. */
  set(...change: Parameters<LivingChat<Attributes>['set']>): this {
    // Taken before the write, which replaces the room. A record without a room so far has nothing
    // to compare and announces nothing.
    const { room } = this.fields;
    const result = super.set(...change);
    if (room && this.hasChanged('room')) this.announceRoom(fieldsReadAnew(room, this.room));
    return result;
  }

  getPersonalUser(): PersonalInfo {
    return personalInfo(this.fields.userDetail);
  }

  /** Resolves however the request ends; the detail is there only if it came. */
  async getUserDetail(): Promise<void> {
    const userId = this.fields.user?._id ?? this.fields.chatId;
    if (!this.isPrivateChat() || !userId || offlineManager.showStatus) return;
    this.setUserDetail(undefined, await this.requestUser(userId, UNTIL_ANSWERED));
  }

  /**
   * Without a detail the old one stays and the callback is not called.
   */
  setUserDetail(callback: (() => void) | undefined, detail: ChatUser | undefined): void {
    if (!detail) return;
    this.update({ userDetail: detail });
    callback?.();
  }

  /** A refusal leaves the chat as it was. */
  setMuted(isMuted: boolean): RequestHandle {
    const action = isMuted ? MUTE.MUTE : MUTE.UNMUTE;
    const news = noteChanges(this);
    const takeAnswer = () => this.update(news.over({ isMuted: Number(isMuted) }));
    const request = userApiService.toggleMute(action, this.roomID ?? '', takeAnswer);
    request.then(news.stop, news.stop);
    return request;
  }

  /** Loads the members again, into the collection that others already hold. */
  reloadChatUsers(options?: LoadAllOptions): RoomUsersCollection {
    // A private chat's collection is handed back as it is; only rooms and channels load again.
    if (!this.chatUsers) return this.createChatUsers(options);
    if (this.isRoomOrChannel()) this.chatUsers.reload(options);
    return this.chatUsers;
  }

  removeLink(options?: RequestOptions): JQueryXHR | undefined {
    const url = this.room.link?.url;
    // The server is told which link to delete, while the record, once that has succeeded, holds
    // null.
    if (url && this.fields.chatId) return this.putRoom({ link: { delete: url } }, { link: null }, options);
    this.log.error(`Can't remove external link from room ${this.fields.chatId}`);
  }

  removeExtNumber(options?: RequestOptions): JQueryXHR | undefined {
    if (this.fields.chatId) return this.putRoom({ extensionNumber: 0 }, { extensionNumber: 0 }, options);
    this.log.error(`Can't remove extension number from room ${this.fields.chatId}`);
  }

  handleModelChange(update: ChatRoom): void {
    if (update.roomID !== this.roomID) return;
    this.changeRoom(roomChanges(this.room, update));
  }

  handleRoomChange(): void {
    const members = this.chatUsers;
    const before = (this.previous('room') as ChatRoom | undefined)?.users ?? [];
    const after = this.room.users;
    // Members that were never asked for need no upkeep, and an update without a user list says
    // nothing about who left.
    if (!members || !after || _.isEqual(before, after)) return;

    // From me and ben to me and eve: ben is taken out at once, and eve, unknown before, has the
    // members loaded again. A mere change of role keeps the ids and does neither.
    const [earlier, present] = [new Set(before.map(({ id }) => id)), new Set(after.map(({ id }) => id))];
    for (const entry of before) if (!present.has(entry.id)) members.removeUser(entry);
    if (after.some(({ id }) => !earlier.has(id))) {
      this.trigger('reset:room.users', this);
      this.reloadChatUsers();
    }
  }

  handleGuestsDetected({ roomID, hasGuests }: { roomID?: string; hasGuests?: boolean }): void {
    if (roomID !== this.roomID) return;
    this.update({ room: { ...this.room, hasGuests } });
    this.announceRoom(['hasGuests']);
  }

  handleUserDataChange(change: UserChangedEvent): void {
    if (!this.isPartner(change._id)) return;
    const user = changedUserFields(change) as ChatUser;
    const { userDetail } = this.fields;
    // A detail is brought up to date only where one was loaded; otherwise none is made up from the
    // few changed fields.
    this.changePartner(user, Object.keys(user), userDetail && { userDetail: { ...userDetail, ...user } });
  }

  handleUserStatusChange(report: PresenceEvent): void {
    if (!this.isPartner(report.userId)) return;
    // A report with `userId` and `status` is announced as `change:user.userId` and
    // `change:user.onlineStatus`.
    const names = Object.keys(report).map((name) => (name === 'status' ? 'onlineStatus' : name));
    this.changePartner({ onlineStatus: report.status, lastSeen: report.lastSeen }, names);
  }

  handleUserInCallStatusChange({ userId, inCall }: InCallEvent): void {
    if (this.isPartner(userId)) this.changePartner({ inCall }, ['inCall']);
  }

  end(): void {
    super.end();
    this.chatUsers?.release();
    // A room change that still arrives finds no members and stops there.
    this.chatUsers = undefined;
  }

  protected createChatUsers(options?: LoadAllOptions): RoomUsersCollection {
    const { chatType, chatId } = this.fields;
    this.chatUsers = new RoomUsersCollection([], { chatType, chatId });
    if (this.isRoomOrChannel()) this.chatUsers.fetchAll(options);
    return this.chatUsers;
  }

  /** Nothing, when the request fails or this record has ended meanwhile. */
  protected requestUser(userId: string, waiting?: Pick<RequestRecord, 'onLost'>): Promise<ChatUser | undefined> {
    return new Promise((resolve) => {
      const accept = (user: { _id?: string }) => resolve(user._id ? user : undefined);
      const request = UserDetailService.getUserDetail(userId, accept, undefined, waiting);
      this.abortAtEnd(request);
      // Without this, a failed or aborted request would leave whoever awaits the user waiting for
      // good.
      request.catch(() => resolve(undefined));
    });
  }

  protected changePartner(fields: ChatUser, names: string[], alongside?: SharedChatAttributes): void {
    // Written first, so that listeners of the single fields find the new user.
    this.update({ user: { ...this.fields.user, ...fields }, ...alongside });
    for (const name of names) this.trigger(`change:user.${name}`, this);
  }

  /** The users whose changes concern this record. */
  protected namedUserIds(): unknown[] {
    return [this.partnerId];
  }

  protected file(): void {
    const userIds = this.namedUserIds();
    const { chatId } = this.fields;
    // A missing id leaves an empty place, as in `3-g,entry-g,g,` for a group without a partner.
    // Unchanged ids spare the three indexes the work.
    const ids = [this.roomID, this.id, chatId, ...userIds].join();
    if (ids === this.filedUnder) return;
    this.filedUnder = ids;
    livingChats.byRoom.file(this as AnyChat, this.roomID);
    livingChats.byEntry.file(this as AnyChat, this.id, chatId);
    livingChats.byUser.file(this as AnyChat, ...userIds);
  }

  protected unfile(): void {
    // Forgotten, or filing again under the same ids would be skipped.
    this.filedUnder = undefined;
    for (const index of Object.values(livingChats)) index.drop(this as AnyChat);
  }

  private isPartner(userId: string | undefined): boolean {
    // Without the first test, a report that names no user would match a record without a partner:
    // undefined equals undefined.
    return Boolean(userId) && userId === this.partnerId;
  }

  /** The caller announces what has changed in the room. */
  private update(changes: SharedChatAttributes): void {
    // Goes past this class's own `set`, which could announce room fields a second time.
    super.set(changes as Partial<Attributes>);
  }

  private announceRoom(names: string[]): void {
    for (const name of names) this.trigger(`change:room.${name}`, this);
    // Once per call, however many of the names are restrictions.
    if (this.restrictions.some((name) => names.includes(name))) eventBus.trigger(APP_EVENTS.UPDATE_CHAT_VIEW, this);
  }

  private changeRoom(changes: ChatRoom): void {
    // The chat keeps its own copy: `readOnly: 1` in the room also sets `isReadOnly: 1` on the
    // chat. An update that does not name it leaves the flag alone.
    const readOnly = 'readOnly' in changes && { isReadOnly: changes.readOnly };
    this.update({ ...changes, ...readOnly, room: { ...this.room, ...changes } });
    this.announceRoom(Object.keys(changes));
  }

  private putRoom(data: object, changes: ChatRoom, options: RequestOptions = {}): JQueryXHR {
    const news = noteChanges(this);
    const success: RequestOptions['success'] = (...answer) => {
      // The record changes before the caller's own callback runs, which can then read the new
      // room. A failure changes nothing here.
      this.changeRoom(news.over(changes));
      options.success?.(...answer);
    };
    const url = safePath`/room/${this.fields.chatId ?? ''}`;
    const request = this.sync('update', this, { ...options, url, data, success });
    request.then(news.stop, news.stop);
    return request;
  }
}
