import { APP_EVENTS, eventBus } from '../../core/bus';
import { attempt } from '../../core/logging';
import {
  ATTACHMENT_TYPE,
  getAttachmentType,
  isLocalCopy,
  type MessageRecord,
  type MessagesCollection,
} from '../../records/messages';

/** Adds the messages that no page has brought, and keeps those for which the history has no place yet. */
export class LiveMessages {
  private readonly messageQueue = new Map<unknown, MessageRecord>();

  constructor(private readonly history: MessagesCollection) {}

  /** Whether it has come before, confirmed or as the user's own copy. */
  knows({ _id, userID, localID }: MessageRecord): boolean {
    const { history, messageQueue } = this;
    const copy = history.findMessageByLocalId(userID, localID)?.attributes ?? messageQueue.get(localID);
    return Boolean(history.findMessageById(_id) || messageQueue.has(_id) || (copy && isLocalCopy(copy)));
  }

  add(record: MessageRecord): void {
    this.history.addMessage(record, { isNew: true });
    const file = record.file?.file;
    if (file && getAttachmentType(file) === ATTACHMENT_TYPE.PHOTO) eventBus.trigger(APP_EVENTS.UPDATE_DIALOG_GALLERY);
  }

  /** The history puts an echo and its copy together, in whichever order they are added. */
  queue(record: MessageRecord): void {
    this.messageQueue.set(record._id, record);
  }

  change(record: MessageRecord): void {
    const queued = this.messageQueue.get(record._id);
    if (queued) this.queue({ ...queued, ...record });
  }

  forget(id: unknown): void {
    const { localID } = this.messageQueue.get(id) ?? {};
    for (const key of [id, localID]) this.messageQueue.delete(key);
  }

  /** For when the history has reached its newest end: adds what lies beyond that, and the user's unsent messages. */
  flush(unsent: MessageRecord[]): void {
    const { history } = this;
    const reached = history.findMessageById(history.newestMessageId)?.attributes.created ?? 0;
    const queued = [...this.messageQueue.values()];
    this.messageQueue.clear();
    const confirmed = queued.filter((record) => !isLocalCopy(record) && Number(record.created) >= reached);
    for (const record of [...confirmed, ...unsent, ...queued.filter(isLocalCopy)]) {
      if (history.findMessageById(record._id)) continue;
      attempt('A message could not be added to the history', () => this.add(record));
    }
  }
}
