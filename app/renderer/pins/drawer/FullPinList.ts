import _ from 'underscore';
import { queryClient } from '../../connection/query';
import { type ReactionsUpdate, updateReactionsInMessage } from '../../reactions';
import { ActiveChatStore } from '../../records/chats';
import {
  fieldsAfterQuotedEdit,
  fieldsAfterUserChange,
  type LocalMessage,
  type MessageRecord,
  safeParseMessage,
  shownChange,
  transformFlatFullPinnedMessagesToPages,
  transformMessageToLocalTypes,
} from '../../records/messages';
import type { UserChangedEvent } from '../../records/users';
import { CachedPinList } from '../lists/CachedPinList';
import { fetchIfPinned } from '../lists/fetchIfPinned';
import { pinnedMessageQueries } from '../lists/pinnedMessageQueries';

export function closeDrawer(): void {
  const { isPinnedMessagesDrawerOpen, togglePinnedMessageDrawer } = ActiveChatStore.getState();
  if (isPinnedMessagesDrawerOpen) togglePinnedMessageDrawer();
}

/** The drawer's list. Nothing is read for it before the drawer has been opened. */
export class FullPinList extends CachedPinList<LocalMessage> {
  readonly handlerPrefix = 'messages_pinned_drawer-';
  protected readonly queryKey = pinnedMessageQueries.getFullPinnedMessages(this.roomId).queryKey;

  handlePinned(ids: string[]): void {
    void this.inTurn(() => this.add(ids, fetchIfPinned));
  }

  handleUnpinned(ids: string[]): void {
    void this.inTurn(() => this.remove(ids));
  }

  handleUnpinnedAll(): void {
    void this.inTurn(() => this.write([], 0));
  }

  /** An event can get lost while the line stays up. The first page tells, and costs no redraw when nothing is missing. */
  async compareWithServer(): Promise<void> {
    if (!this.isCurrent) return;
    // Not in its turn: on a slow line the changes that come meanwhile would wait for it.
    const first = await this.readPage(1).catch(() => undefined);
    if (!first) return;
    await this.inTurn(() => {
      const { entries, total } = this;
      if (first.totalCount === total && first.list.every(({ _id }, place) => _id === entries[place]?._id)) return;
      // The bar has missed the same event.
      void queryClient.invalidateQueries(pinnedMessageQueries.getPinnedMessages(this.roomId));
      return this.readAgain();
    });
  }

  handleReactions(messages: ReactionsUpdate['messages']): void {
    const changesById = new Map(messages.map(({ messageId, reactions }) => [messageId, reactions]));
    this.amend(({ _id, reactions }) => {
      const changes = changesById.get(_id ?? '');
      return changes ? { reactions: updateReactionsInMessage(reactions, changes) } : {};
    });
  }

  handleUserChange(change: UserChangedEvent): void {
    const shown = change._id && shownChange(change);
    if (shown) this.amend((message) => fieldsAfterUserChange(message, shown));
  }

  override handleEdited(records: MessageRecord[]): void {
    super.handleEdited(records);
    const editedById = new Map(records.map((record) => [record._id, record]));
    this.amend((message) => {
      const quoted = message.repliedMessageId ? editedById.get(message.repliedMessageId) : undefined;
      return quoted ? fieldsAfterQuotedEdit(message, quoted) : {};
    });
  }

  /** Only messages of which `readFields` gives new fields are built and drawn anew. */
  private amend(readFields: (message: MessageRecord) => Partial<MessageRecord>): void {
    this.replaceEach((message) => {
      const fields = readFields(message.originMessage);
      return _.isEmpty(fields) ? message : safeParseMessage({ ...message.originMessage, ...fields });
    });
  }

  protected readPage(page: number) {
    return queryClient.fetchQuery(pinnedMessageQueries.getFullPinnedMessagesSinglePage(this.roomId, page));
  }

  protected toPages(messages: LocalMessage[], total: number) {
    return transformFlatFullPinnedMessagesToPages(messages, total);
  }

  protected edited(_message: LocalMessage, record: MessageRecord): LocalMessage {
    return transformMessageToLocalTypes(record);
  }

  protected override async readAgain(): Promise<void> {
    await super.readAgain();
    if (this.isCurrent && this.total === 0) this.write([], 0);
  }

  /** Without pins the drawer has nothing to stand open for, and its next opening starts afresh. */
  protected override write(messages: LocalMessage[], total: number): void {
    if (total > 0) {
      super.write(messages, total);
    } else if (this.data) {
      closeDrawer();
      queryClient.removeQueries({ queryKey: this.queryKey, exact: true });
    }
  }
}
