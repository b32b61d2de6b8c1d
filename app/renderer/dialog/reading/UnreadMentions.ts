import { APP_EVENTS, eventBus } from '../../core/bus';
import { CHAT_TYPES } from '../../core/consts';
import type { ChatModel } from '../../records/chats';
import { type HistoryRow, type MessageRecord, UnreadMentionsCollection } from '../../records/messages';
import type { ReadMarks } from './ReadMarks';

/** A selection that is deleted comes as one event for each message. */
const GATHER_DELETIONS_MS = 100;
const COUNTED_ANEW = 'change:unreadMentionsCount';

/**
 * The mentions that the user has not seen yet. While the chat is open, its counter is their number. For the server all that
 * lies above a read message is read, also what the way to that message has passed over.
 */
export class UnreadMentions {
  private readonly list: UnreadMentionsCollection;
  /** The server learns of them only with the next read mark. */
  private readonly seenIds = new Set<string>();
  /** The mention to which the view is on its way. */
  private ahead?: string;
  private timer?: number;

  constructor(
    private readonly chat: ChatModel,
    private readonly readMarks: ReadMarks,
    private readonly onFetched: () => void,
  ) {
    this.list = new UnreadMentionsCollection(null, { roomID: chat.roomID ?? '' });
    this.list.on('update reset', this.count);
  }

  fetch(): void {
    if (this.chat.get('chatType') !== CHAT_TYPES.ROOM) return;
    const before = new Set(this.list.map(({ id }) => id));
    const success = (_list: unknown, answer: unknown) => {
      const listed = new Set(this.list.parse(answer).map(({ _id }) => _id));
      const isOver = (id: string) => before.has(id) && !listed.has(id) && !this.readMarks.hasReached(id);
      this.list.remove(this.list.filter(({ id }) => this.seenIds.has(String(id)) || isOver(String(id))));
      this.count();
      // From now on the server's number gives way to theirs.
      this.chat.off(COUNTED_ANEW, this.count).on(COUNTED_ANEW, this.count);
      this.onFetched();
    };
    this.list.fetch({ success, remove: false });
  }

  fetchSoon(): void {
    clearTimeout(this.timer);
    this.timer = window.setTimeout(() => this.fetch(), GATHER_DELETIONS_MS);
  }

  add(record: MessageRecord): void {
    if (this.chat.isMentionedIn(record)) this.list.add(record);
  }

  /** An edit may begin to call on the user, or do so no more. Whether the message is unread the server knows. */
  change(record: MessageRecord): void {
    const mention = this.list.get(record._id ?? '');
    if (Boolean(mention) === this.chat.isMentionedIn(record)) return;
    if (mention) this.list.remove(mention);
    this.fetchSoon();
  }

  see(rows: HistoryRow[]): void {
    for (const { attributes } of rows) if (this.list.length > 0) this.strike(attributes._id);
  }

  /**
   * `go` answers whether the mention is done with. On a slow line it takes a while: asked again meanwhile, this must not
   * pass over a mention unseen.
   */
  async visitFirst(go: (id: string) => Promise<boolean>): Promise<void> {
    const id = this.list.first()?.get('_id');
    if (!id || id === this.ahead) return;
    this.ahead = id;
    const isDone = await go(id);
    if (this.ahead === id) this.ahead = undefined;
    if (isDone) this.strike(id);
  }

  /** Read on another device, or listed by the server no more when the chat opens again. */
  forgetUpTo(lastId: string): void {
    this.list.remove(this.list.filter(({ id }) => String(id) <= lastId));
  }

  stop(): void {
    clearTimeout(this.timer);
    this.forgetUpTo(this.chat.get('lastReadMessageId') ?? '');
    this.chat.off(COUNTED_ANEW, this.count);
    this.list.off().release();
  }

  private strike(id: string | undefined): void {
    const mention = id && this.list.get(id);
    if (!mention) return;
    this.seenIds.add(id);
    this.list.remove(mention);
  }

  private readonly count = (): void => {
    const mentionCount = this.list.filter((message) => !message.get('deletedForAll')).length;
    this.chat.set({ unreadMentionsCount: mentionCount });
    eventBus.trigger(APP_EVENTS.MENTION_COUNT_UPDATE, { chat: this.chat, mentionCount });
  };
}
