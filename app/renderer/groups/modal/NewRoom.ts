import _ from 'underscore';
import { createDeferred } from '../../../shared/createDeferred';
import { isUnanswered, type RequestFailure, webApiHolder } from '../../connection/rest';
import { serverTime } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { checkStatusAdmin } from '../../core/helpers';
import { type ChatAttributes, chatPagePath } from '../../records/chats';
import { listOfAnswer } from '../../records/living';
import { LINK_SETTINGS, type RoomModel, type RoomNotice, type RoomRecord } from '../../records/rooms';
import type { UserAttributes } from '../../records/users';
import { createRoom } from './createRoom';
import { RoomEdit } from './RoomEdit';
import { createWorkingRecord, heldSettings } from './workingRecord';

/** The server tells of the new room on another line than it answers on, and may be heard just after the answer is lost. */
const NEWS_WAIT_MS = 2000;

/**
 * One room that is to be made, however often the user tries. An answer may be lost although the server has made the room:
 * it still tells of that by itself, or among the newest chats when the whole line was down. What the user has changed since
 * that try is then saved as an edit.
 */
export class NewRoom {
  private made?: RoomRecord;
  private readonly news = createDeferred();
  private firstTriedAt?: number;
  /** As the last try has sent it: the form may say something else by now. */
  private sent: { name?: string; file?: Blob | null; members: UserAttributes[] } = { members: [] };
  private edit?: RoomEdit;

  constructor(readonly record: RoomModel) {}

  /** Nothing, or a rejection, when the server has not taken all of it. */
  async create(): Promise<RoomRecord | undefined> {
    if (this.firstTriedAt === undefined) this.listen();
    else this.made ??= await this.findMade(this.firstTriedAt);
    if (this.made) return this.saveChanges(this.made);
    this.firstTriedAt ??= serverTime.now();
    this.sent = { ..._.pick(this.record.attributes, 'name', 'file'), members: this.members };
    try {
      return await createRoom(this.record);
    } catch (failure) {
      if (isUnanswered(failure as RequestFailure))
        await Promise.race([this.news, new Promise((resolve) => setTimeout(resolve, NEWS_WAIT_MS))]);
      if (this.made) return this.made;
      throw failure;
    }
  }

  private get members(): UserAttributes[] {
    return this.record.get('users')?.map(({ attributes }) => ({ ...attributes })) ?? [];
  }

  private async saveChanges(made: RoomRecord): Promise<RoomRecord | undefined> {
    this.edit ??= this.beginEdit(made);
    const { edit, record } = this;
    const { file, link } = record.attributes;
    const { link: madeLink } = made;
    edit.isAvatarChanged ||= file !== edit.record.get('file');
    edit.record.set({
      ...record.getEssentialAttributes(),
      file,
      // The link that was asked for is the one that the room has got.
      link: link && madeLink ? { ...madeLink, ..._.pick(link, ...LINK_SETTINGS) } : link,
    });
    edit.record.follow(heldSettings(made));
    const isSaved = await edit.save(this.members);
    this.made = { ...made, ...edit.room };
    return isSaved ? this.made : undefined;
  }

  private beginEdit(made: RoomRecord): RoomEdit {
    const { file, members } = this.sent;
    return new RoomEdit(createWorkingRecord(made).set({ file }), members);
  }

  /** For as long as the record is in use. */
  private listen(): void {
    this.record.listenTo(eventBus, APP_EVENTS.NEW_ROOM, ({ conversation }: RoomNotice) => {
      if (!this.isOurs(conversation)) return;
      this.made = conversation;
      this.news.resolve();
    });
  }

  private async findMade(since: number): Promise<RoomRecord | undefined> {
    const entries: ChatAttributes[] = listOfAnswer(await webApiHolder.requireClient().get(chatPagePath(1)));
    const entry = entries.find(({ room }) => this.isOurs(room) && Number(room?.created) >= since);
    return entry && { ...(entry.room as RoomRecord), _id: entry.chatId };
  }

  private isOurs(room?: Pick<RoomRecord, 'name' | 'userStatus'>): boolean {
    return room?.name === this.sent.name && checkStatusAdmin(room?.userStatus);
  }
}
