import { APP_EVENTS, eventBus } from '../../core/bus';
import { checkStatusAdmin } from '../../core/helpers';
import type { RoomModel, RoomNotice, RoomRecord } from '../../records/rooms';
import { createRoom } from './createRoom';

/**
 * One room that is to be made, however often the user tries. An answer may be lost although the server has made the room:
 * it still tells of that by itself.
 */
export class NewRoom {
  private made?: RoomRecord;
  private isListening = false;

  constructor(private readonly record: RoomModel) {}

  async create(): Promise<RoomRecord> {
    this.listen();
    if (this.made) return this.made;
    try {
      return await createRoom(this.record);
    } catch (failure) {
      if (this.made) return this.made;
      throw failure;
    }
  }

  /** For as long as the record is in use. */
  private listen(): void {
    if (this.isListening) return;
    this.isListening = true;
    this.record.listenTo(eventBus, APP_EVENTS.NEW_ROOM, ({ conversation }: RoomNotice) => {
      const isOurs = conversation?.name === this.record.get('name') && checkStatusAdmin(conversation?.userStatus);
      if (isOurs) this.made = conversation;
    });
  }
}
