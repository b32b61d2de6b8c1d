import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { isFirstMessageIdNewer } from '../../core/helpers';
import { type HistoryRow, MESSAGE_DIRECTION, type MessageRecord } from '../../records/messages';
import type { OpenChat } from '../OpenChat';

const QUIET_MS = 500;

/** Tells the server how far the user has read. The mark only ever moves down. */
export class ReadMarks {
  private lowest?: MessageRecord;
  private timer?: number;

  constructor(private readonly chat: OpenChat) {}

  /** Takes the rows in sight, top to bottom. One scroll gives one message, when no new row has come for a moment. */
  see(rows: HistoryRow[]): void {
    const { unreadCount, lastReadMessageId, lastMessage } = this.chat.chatModel.attributes;
    if (!unreadCount && lastReadMessageId === lastMessage?.messageId) return;
    const record = rows.findLast(({ attributes }) => attributes.direction === MESSAGE_DIRECTION.INCOMING)?.attributes;
    if (!record?._id || !isBelow(record, this.lowest) || this.isRead(record)) return;
    this.stop();
    this.lowest = { _id: record._id, created: record.created };
    this.timer = window.setTimeout(() => this.sendReadMessage(record), QUIET_MS);
  }

  sendReadMessage({ _id, created }: MessageRecord): void {
    this.stop();
    this.lowest = { _id, created };
    socketIOManager.emit('read_message', { maxMessageId: _id, operationId: Date.now() });
  }

  /** The user has gone to the newest message. The newest that the server knows may lie before it. */
  readAll(newestId: string | undefined): void {
    const { unreadCount, lastMessage } = this.chat.chatModel.attributes;
    if (!unreadCount || !newestId) return;
    this.sendReadMessage({ _id: newestId, created: lastMessage?.messageId === newestId ? lastMessage.created : 0 });
    // Whoever writes does not wait for the answer to see the counter go.
    if (lastMessage?.user?._id === loginUserManager.getUserId()) this.chat.chatModel.set({ unreadCount: 0 });
  }

  /** Whether this device has told the server of a reading that far. */
  hasReached(id: string): boolean {
    return id <= (this.lowest?._id ?? '');
  }

  stop(): void {
    clearTimeout(this.timer);
  }

  private isRead(record: MessageRecord): boolean {
    const { _id = '' } = record;
    const lastReadId = this.chat.chatModel.get('lastReadMessageId');
    if (!lastReadId || isFirstMessageIdNewer(_id, lastReadId)) return false;
    // Ids tell only the second, in which somebody may have sent several files.
    const lastRead = this.chat.collection.findMessageById(lastReadId)?.attributes;
    return isFirstMessageIdNewer(lastReadId, _id) || !isBelow(record, lastRead);
  }
}

function isBelow({ _id = '', created = 0 }: MessageRecord, other: MessageRecord = {}): boolean {
  const { _id: otherId = '', created: otherCreated = 0 } = other;
  return created === otherCreated ? _id > otherId : created > otherCreated;
}
