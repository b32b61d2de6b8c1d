import { webApiHolder } from '../../connection/rest';
import { serverTime } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { checkStatusAdmin } from '../../core/helpers';
import { type ChatAttributes, chatPagePath } from '../../records/chats';
import { listOfAnswer } from '../../records/living';
import type { RoomModel, RoomNotice, RoomRecord } from '../../records/rooms';
import { createRoom } from './createRoom';

/**
 * One room that is to be made, however often the user tries. An answer may be lost although the server has made the room:
 * it still tells of that by itself, or among the newest chats when the whole line was down.
 */
export class NewRoom {
  private made?: RoomRecord;
  private firstTriedAt?: number;

  constructor(private readonly record: RoomModel) {}

  async create(): Promise<RoomRecord> {
    if (this.firstTriedAt === undefined) this.listen();
    else this.made ??= await this.findMade(this.firstTriedAt);
    if (this.made) return this.made;
    this.firstTriedAt ??= serverTime.now();
    try {
      return await createRoom(this.record);
    } catch (failure) {
      if (this.made) return this.made;
      throw failure;
    }
  }

  /** For as long as the record is in use. */
  private listen(): void {
    this.record.listenTo(eventBus, APP_EVENTS.NEW_ROOM, ({ conversation }: RoomNotice) => {
      if (this.isOurs(conversation)) this.made = conversation;
    });
  }

  private async findMade(since: number): Promise<RoomRecord | undefined> {
    const entries: ChatAttributes[] = listOfAnswer(await webApiHolder.requireClient().get(chatPagePath(1)));
    const entry = entries.find(({ room }) => this.isOurs(room) && Number(room?.created) >= since);
    return entry && { ...(entry.room as RoomRecord), _id: entry.chatId };
  }

  private isOurs(room?: Pick<RoomRecord, 'name' | 'userStatus'>): boolean {
    return room?.name === this.record.get('name') && checkStatusAdmin(room?.userStatus);
  }
}
