import { BaseModel } from '../../../connection/rest';
import { NEW_MESSAGE_BLOCK_TIME } from '../../../core/consts';
import { BLOCK_TYPES, type BlockModel } from '../BlockModel';
import { MESSAGE_DIRECTION, MESSAGE_TYPE } from '../kinds';
import { directionOf, type MessageModel } from '../model/MessageModel';
import { ServiceMessageModel } from '../service/ServiceMessageModel';
import { isLocalCopy, type MessageRecord } from '../wire/MessageRecord';
import { MessageBlockModel, type SenderBlock } from './MessageBlockModel';
import { MessageBlocksCollection } from './MessageBlocksCollection';
import { isOlder, type Placement, place } from './placement';

/** What stands for one message in the history. */
export type HistoryRow = MessageModel | ServiceMessageModel;

export interface ReadingMark {
  unreadCount?: number;
  lastReadMessageId?: string | null;
}

interface Day {
  /** The day as the user's date format writes it. */
  id: string;
  /** Some moment of the day: the written form cannot be compared. */
  timestamp: number;
  messageBlocks?: MessageBlocksCollection;
}

const BLOCKS_AT_A_TIME = 50;

const isDivider = (block: BlockModel) => block.get('type') === BLOCK_TYPES.INTERNAL;

function rowsOf(block: BlockModel): HistoryRow[] {
  if (block instanceof MessageBlockModel) return block.messages.models;
  return block instanceof ServiceMessageModel ? [block] : [];
}

/** Such a saved copy stands on the left, as what somebody else has written. */
function isOwnForward({ userID, forwardRoomID }: MessageRecord): boolean {
  return Boolean(forwardRoomID) && directionOf(userID) === MESSAGE_DIRECTION.OUTGOING;
}

/** An older message is never later than the block's first, so time splits only what is added at the end. */
function continues(block: BlockModel | undefined, record: MessageRecord): block is MessageBlockModel {
  const { userID, created } = record;
  if (!(block instanceof MessageBlockModel) || block.get('userID') !== userID) return false;
  if (block.get('isLastMessageMineForward') !== isOwnForward(record)) return false;
  return !(Number(created) - Number(block.get('lastMessageCreated')) > NEW_MESSAGE_BLOCK_TIME);
}

/** One calendar day of a history. It goes when its last message does: a divider alone does not keep it. */
export class MessageDayModel extends BaseModel<Day> {
  readonly messageBlocks = new MessageBlocksCollection();

  constructor(attributes: Day, options?: object) {
    super(attributes, options);
    const { messageBlocks } = this;
    this.set({ messageBlocks });
    // These listeners come before any view's, so a row is in the history's index by the time that it is drawn.
    this.listenTo(messageBlocks, {
      add: (block) => block instanceof ServiceMessageModel && this.trigger('add:row', block),
      'add:row': (message) => this.trigger('add:row', message),
      update: (_blocks, { changes }) => changes.removed.length > 0 && messageBlocks.every(isDivider) && this.destroy(),
    });
  }

  parseMessage(record: MessageRecord, options: Placement & ReadingMark = {}): HistoryRow {
    const { unreadCount, lastReadMessageId, ...placement } = options;
    const isLastRead = Boolean(unreadCount) && record._id === lastReadMessageId;
    const divide = () => place(this.messageBlocks, { type: BLOCK_TYPES.INTERNAL }, placement);
    if (isLastRead && isOlder(placement)) divide();
    const row =
      record.type === MESSAGE_TYPE.SERVICE
        ? this.addServiceBlock(record, placement)
        : this.findSenderBlock(record, placement).addMessage(record, placement);
    if (isLastRead && !isOlder(placement)) divide();
    return row;
  }

  /** Puts the message before what was written later, which may part a block. */
  insertMessage(record: MessageRecord, options: Placement): HistoryRow {
    const { models } = this.messageBlocks;
    const isLater = ({ attributes }: HistoryRow) => Number(attributes.created) > Number(record.created);
    let at = models.findIndex((block) => rowsOf(block).some(isLater));
    const block = models[at];
    if (!block) return this.parseMessage(record, options);

    const index = rowsOf(block).findIndex(isLater);
    if (continues(block, record)) return block.addMessage(record, { ...options, at: index });
    if (index > 0) {
      at += 1;
      this.partBlock(block as MessageBlockModel, index, { ...options, at });
    } else if (at > 0 && models[at - 1] === this.divider) {
      at -= 1;
    }
    const former = models[at - 1];
    const own = continues(former, record) ? former : this.addSenderBlock(record, { ...options, at });
    return own.addMessage(record, options);
  }

  isLast(row: HistoryRow): boolean {
    const last = this.messageBlocks.last();
    return last !== undefined && rowsOf(last).at(-1) === row;
  }

  prependInternalMessage(options: Placement = {}): void {
    this.messageBlocks.add({ type: BLOCK_TYPES.INTERNAL }, { ...options, at: 0 });
  }

  get divider(): BlockModel | undefined {
    return this.messageBlocks.find(isDivider);
  }

  /** Whether somebody else has written here, behind the divider if there is one. */
  get hasNews(): boolean {
    const { models } = this.messageBlocks;
    const behind = models.slice(models.findIndex(isDivider) + 1);
    return behind.some((block) => directionOf(block.get('userID')) === MESSAGE_DIRECTION.INCOMING);
  }

  /**
   * Whether something that reached the server before this time stands behind the row. Of two in one millisecond, that is
   * the one which came here first.
   */
  hasOlderBehind(row: HistoryRow, time: number): boolean {
    const { models } = this.messageBlocks;
    const own = models.findLastIndex((block) => rowsOf(block).includes(row));
    const behind = models.slice(own).flatMap(rowsOf);
    return behind
      .slice(behind.indexOf(row) + 1)
      .some(({ attributes }) => !isLocalCopy(attributes) && Number(attributes.created) <= time);
  }

  /** Leaves the history, and its view goes with it. */
  override destroy(): false {
    this.trigger('destroy', this, this.collection);
    return false;
  }

  release(): void {
    this.stopListening();
    this.messageBlocks.release();
  }

  /** Ends its last few blocks without an event. Answers whether any are left. */
  releaseSome(): boolean {
    this.stopListening();
    this.messageBlocks.remove(this.messageBlocks.slice(-BLOCKS_AT_A_TIME), { silent: true });
    return this.messageBlocks.length > 0;
  }

  private addServiceBlock(record: MessageRecord, placement: Placement): ServiceMessageModel {
    const entry = { ...record, id: record._id, direction: MESSAGE_DIRECTION.INCOMING };
    return place(this.messageBlocks, entry, placement) as ServiceMessageModel;
  }

  private findSenderBlock(record: MessageRecord, placement: Placement): MessageBlockModel {
    const neighbour = this.messageBlocks.at(isOlder(placement) ? 0 : -1);
    return continues(neighbour, record) ? neighbour : this.addSenderBlock(record, placement);
  }

  private addSenderBlock(record: MessageRecord, placement: Placement): MessageBlockModel {
    const { userID, user, created } = record;
    const id = `${userID}-${created}`;
    const entry: SenderBlock = {
      // Two runs of a sender can open in one millisecond, and the collection would drop the second.
      id: this.messageBlocks.has(id) ? `${id}-${record._id}` : id,
      type: BLOCK_TYPES.UNITED,
      direction: directionOf(userID),
      userID,
      user,
      lastMessageCreated: created,
      isLastMessageMineForward: isOwnForward(record),
    };
    return place(this.messageBlocks, entry, placement) as MessageBlockModel;
  }

  /** What stands behind the index becomes a block of its own, at the given place. */
  private partBlock({ messages }: MessageBlockModel, index: number, placement: Placement): void {
    const rest = messages.slice(index);
    const [first, ...others] = rest.map(({ attributes }) => attributes as MessageRecord);
    messages.remove(rest);
    if (!first) return;
    const block = this.addSenderBlock(first, placement);
    for (const record of [first, ...others]) block.addMessage(record, { ...placement, at: undefined });
  }
}
