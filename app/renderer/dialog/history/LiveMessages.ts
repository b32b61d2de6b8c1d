import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { attempt } from '../../core/logging';
import { unsentMessages } from '../../message-actions';
import {
  ATTACHMENT_TYPE,
  getAttachmentType,
  isLocalCopy,
  type MessageRecord,
  type MessagesCollection,
} from '../../records/messages';
import { findPlace, isHistoryRow } from '../scrolling/places';

/** Adds the messages that no page has brought, and keeps those for which the history has no place yet. */
export class LiveMessages {
  private readonly messageQueue = new Map<unknown, MessageRecord>();
  /** The local ids of the user's own copies: their echoes are no news, wherever the history stands by then. */
  private readonly written = new Set<unknown>();

  constructor(private readonly history: MessagesCollection) {}

  /** Answers whether this is the first that the dialog hears of the message. */
  note(record: MessageRecord): boolean {
    const { _id, userID, localID } = record;
    const isEcho = userID === loginUserManager.getUserId() && this.written.has(localID);
    if (isLocalCopy(record)) this.written.add(localID);
    return !isEcho && !this.history.findMessageById(_id) && !this.messageQueue.has(_id);
  }

  /** Whether the user's own copy of the message has a row, which must follow wherever the history stands. */
  hasCopy({ userID, localID }: MessageRecord): boolean {
    const row = this.history.findMessageByLocalId(userID, localID);
    return Boolean(row && isLocalCopy(row.attributes));
  }

  add(record: MessageRecord, byTime = false): void {
    this.history.addMessage(record, { isNew: true, byTime });
    const file = record.file?.file;
    if (file && getAttachmentType(file) === ATTACHMENT_TYPE.PHOTO) eventBus.trigger(APP_EVENTS.UPDATE_DIALOG_GALLERY);
  }

  /** A local copy needs no place here: it lies with the unsent messages. */
  queue(record: MessageRecord): void {
    if (!isLocalCopy(record)) this.messageQueue.set(record._id, record);
  }

  change(record: MessageRecord): void {
    const queued = this.messageQueue.get(record._id);
    if (queued) this.queue({ ...queued, ...record });
  }

  forget(id: unknown): void {
    this.messageQueue.delete(id);
  }

  /** For when the history has reached its newest end: adds what lies beyond that, and the user's unsent messages. */
  flush(): void {
    const { history } = this;
    const reached = history.findMessageById(history.newestMessageId)?.attributes.created ?? 0;
    const beyond = [...this.messageQueue.values()].filter(({ created }) => Number(created) >= reached);
    this.messageQueue.clear();
    this.addMissing(beyond);
    this.addUnsent();
  }

  addUnsent(): void {
    const unsent = unsentMessages.inRoom(this.history.roomID);
    for (const { localID } of unsent) this.written.add(localID);
    this.addMissing(
      unsent.filter((record) => !this.waitsForItsPlace(record)),
      true,
    );
  }

  /** Above the loaded rows it would be the one that is held in place, and older pages would push the others away. */
  private waitsForItsPlace({ created = 0 }: MessageRecord): boolean {
    const { history } = this;
    if (!history.oldestMessageId || history.isOldReachToEnd) return false;
    const first = findPlace(history, isHistoryRow)?.at(-1);
    return created < Number(first?.get('created'));
  }

  private addMissing(records: MessageRecord[], byTime = false): void {
    for (const record of records) {
      if (this.history.findMessageById(record._id)) continue;
      attempt('A message could not be added to the history', () => this.add(record, byTime));
    }
  }
}
