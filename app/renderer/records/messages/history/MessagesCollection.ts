import type Backbone from 'backbone';
import { offlineManager } from '../../../connection/offline';
import { type RequestFailure, type RequestHandle, safePath, wasAborted } from '../../../connection/rest';
import { asRecord, loginUserManager } from '../../../connection/session';
import { APP_EVENTS, eventBus } from '../../../core/bus';
import { MESSAGE_ID_LENGTH, MESSAGE_RENDER_DIRECTION, MIN_SERVER_VERSION } from '../../../core/consts';
import { compareAvailabilityFeatures, doInSlices, formatFullDate, isFirstMessageIdNewer } from '../../../core/helpers';
import { attempt } from '../../../core/logging';
import { LivingRecords, OwningCollection } from '../../living';
import { MessageModel } from '../model/MessageModel';
import { isLocalCopy, type MessageRecord } from '../wire/MessageRecord';
import { HistoryIndex } from './HistoryIndex';
import { MessageBlockModel } from './MessageBlockModel';
import { type HistoryRow, MessageDayModel, type ReadingMark } from './MessageDayModel';
import { isOlder, type Placement, place } from './placement';

const { APPEND, PREPEND, AROUND } = MESSAGE_RENDER_DIRECTION;
export const PAGE_SIZE = 51;
/** Sorts before every id: the page around it is the chat's first. */
export const BEFORE_ALL_MESSAGES = '0'.repeat(MESSAGE_ID_LENGTH);
const AROUND_SIDE = 25;
const BEFORE_ALL_PAGES = -1;
const NO_PAGE: RequestFailure = { statusText: 'parsererror' };

export interface HistoryFetchOptions extends Placement {
  roomID?: string;
  /** The anchor in place of the newest loaded message; for "around", the target. */
  newestMessageId?: string | 0 | null;
  /** The rows that stand in until this page comes go when it does. */
  replacesRows?: boolean;
  /** Asked once the page has come: another device may have read on meanwhile. */
  readingMark?(): ReadingMark;
  onSuccess?(history: MessagesCollection, answer: unknown): void;
  /** The request was refused or lost, or its answer holds no page. Not called for one that was aborted. */
  onError?(history: MessagesCollection, failure: RequestFailure): void;
}

/** One request, from its start until another takes its place. */
interface Load {
  anchorId: string | 0;
  readingMark?(): ReadingMark;
  /** Deleted since the start: the page may have left the server before they went. */
  deletedIds: Set<string>;
  /** The other changes since the start, in their order. */
  changes: (() => void)[];
  request?: RequestHandle;
}

export const livingHistories = new LivingRecords<MessagesCollection>();

/** An older server is asked for the newest page first, and from there for older ones only. */
const loadsBothWays = () => compareAvailabilityFeatures(MIN_SERVER_VERSION.LOAD_MASSAGE_BOTH_DIRECTIONS);

const dayIdOf = ({ created }: MessageRecord) => formatFullDate(created, 'LL');
const hasId = (entry: unknown): entry is MessageRecord & { _id: string } => typeof asRecord(entry)._id === 'string';

/** The loaded stretch of one chat, as days of blocks. Each message has one row, whichever way it came. */
export class MessagesCollection extends OwningCollection<MessageDayModel> {
  override model = MessageDayModel;
  roomID: string;
  lastReadMessageId: ReadingMark['lastReadMessageId'];
  unreadCount: ReadingMark['unreadCount'];
  // biome-ignore lint/suspicious/noExplicitAny: messages a page; the number hides the framework's method of this name
  override size: any = PAGE_SIZE;
  /** The ends of what pages have brought, 0 before the first. Live messages don't move them: one may follow a gap. */
  oldestMessageId: string | 0 = 0;
  newestMessageId: string | 0 = 0;
  direction: string = APPEND;
  isFetching = false;
  isOldReachToEnd = false;
  isNewReachToEnd = false;
  private readonly index = new HistoryIndex();
  private load?: Load;
  /** How many rows pages have added at the end, and how many they had when each live row came. */
  private appendedCount = 0;
  private readonly appendedBefore = new WeakMap<HistoryRow, number>();

  constructor(
    _days: null | undefined | [],
    { roomID, lastReadMessageId, unreadCount }: ReadingMark & { roomID: string },
  ) {
    super();
    this.roomID = roomID;
    this.lastReadMessageId = lastReadMessageId;
    this.unreadCount = unreadCount;
    this.startOver();
    this.on('add:row', (row) => this.index.add(row));
    livingHistories.file(this);
  }

  override url = (): string => this.pathFrom(this.edgeId());

  /** Takes the place of the request under way. Only a page "around" that holds its target drops what is loaded. */
  override fetch(options: HistoryFetchOptions & Backbone.CollectionSetOptions = {}): JQueryXHR & RequestHandle {
    const { roomID = this.roomID, direction = this.direction, scrollBottom, onSuccess, onError } = options;
    this.abortRequest();
    this.roomID = roomID;
    this.direction = direction;
    const anchorId = (direction !== PREPEND && options.newestMessageId) || this.edgeId();
    const load: Load = { anchorId, readingMark: options.readingMark, deletedIds: new Set(), changes: [] };
    this.load = load;
    this.setFetching(true);

    // Before the caller hears of the end, because it may ask for the next page at once.
    const end = () => this.load === load && this.setFetching(false);
    const fail = (failure: RequestFailure) => {
      end();
      if (!wasAborted(failure)) onError?.(this, failure);
    };
    const succeed = (answer: unknown) => {
      // A lost request is sent again when the network is back, and no abort reaches that second one.
      if (this.load !== load) return;
      const { messages } = asRecord(asRecord(answer).data);
      if (!Array.isArray(messages)) return fail(NO_PAGE);
      if (options.replacesRows && this.length > 0) this.dropDays();
      this.takePage(messages, load, { direction, scrollBottom });
      end();
      onSuccess?.(this, answer);
    };
    const failed = () => (this.oldestMessageId ? offlineManager.handleDialog() : offlineManager.handleNewDialog());
    const url = this.pathFrom(anchorId);
    const request = this.sync('read', this, { url, success: succeed, error: fail, failed, complete: end });
    load.request = request as unknown as RequestHandle;
    return request as JQueryXHR & RequestHandle;
  }

  /** No answer to the request under way is applied after this. */
  abortRequest(): void {
    const request = this.load?.request;
    this.load = undefined;
    request?.abort();
    this.setFetching(false);
  }

  setFetching(status: boolean): void {
    if (status === this.isFetching) return;
    this.isFetching = status;
    this.trigger('change:isFetching', { status, direction: this.direction });
  }

  /** Files a live or a local message, or merges it into the row that it has. */
  addMessage(record: MessageRecord, options: Placement = {}): HistoryRow {
    const twin = this.index.twinOf(record);
    if (twin && isLocalCopy(record) && !isLocalCopy(twin.attributes)) return twin;
    const dayId = dayIdOf(record);
    const isEcho = twin && isLocalCopy(twin.attributes) && !isLocalCopy(record);
    const isOvertaken = isEcho && (this.hasPageBehind(twin) || this.hasOlderBehind(twin, record));
    if (twin instanceof MessageModel && !isOvertaken && dayIdOf(twin.attributes) === dayId) return twin.merge(record);

    if (twin) this.deleteMessage(twin);
    const day = this.get(dayId) ?? place(this, { id: dayId, timestamp: record.created }, options);
    const row = options.byTime ? day.insertMessage(record, options) : day.parseMessage(record, options);
    // Its echo finds it behind all that it has been put before.
    this.appendedBefore.set(row, day.isLast(row) ? this.appendedCount : BEFORE_ALL_PAGES);
    return row;
  }

  /** Takes a row off the screen. Unlike the message's own `destroy`, it tells nobody that the message is gone. */
  deleteMessage({ attributes }: { attributes: MessageRecord }): void {
    const row = this.index.twinOf(attributes);
    row?.trigger('destroy', row, row.collection);
  }

  /** The message is gone for good. Answers the row that it had. */
  handleMessageDeleted(id: string): HistoryRow | undefined {
    this.load?.deletedIds.add(id);
    const row = this.index.byId(id);
    const marked = this.dayWithDivider();
    row?.destroy();
    this.checkDivider(marked);
    return row;
  }

  /** Does nothing unless a page is on its way. */
  repeatAfterPage(change: () => void): void {
    if (this.isFetching) this.load?.changes.push(change);
  }

  findMessageByLocalId(userID?: string, localID?: string, isPersonal = false, messageId?: string): MessageModel | null {
    if (isPersonal) return this.findPersonal(userID, messageId);
    return findSentBy(userID, this.index.byLocalId(localID));
  }

  findPersonal(userID?: string, messageId?: string): MessageModel | null {
    return findSentBy(userID, [this.index.byId(messageId)]);
  }

  findMessageById(id: unknown): HistoryRow | null {
    return this.index.byId(id) ?? null;
  }

  findByLocalId(localID: unknown): HistoryRow | null {
    return this.index.byLocalId(localID)[0] ?? null;
  }

  /** The user's own latest message of the newest day, unless it is a forward. */
  getLastMessage(): MessageModel | null {
    if (this.length === 0) return null;
    const ownId = loginUserManager.getUserId();
    const block = this.max((day) => day.get('timestamp')).messageBlocks?.models.findLast(
      (each): each is MessageBlockModel => each instanceof MessageBlockModel && each.get('userID') === ownId,
    );
    const message = block?.messages.last();
    return message && !message.get('forwardFromUserId') ? message : null;
  }

  /** Back to the first state. The days' views go even when it is silent; selected messages stay selected. */
  override reset(_days?: unknown, options?: Backbone.Silenceable): MessageDayModel[] {
    this.abortRequest();
    this.direction = APPEND;
    this.dropDays(options);
    return [];
  }

  override release(): void {
    livingHistories.drop(this);
    super.release();
  }

  /**
   * Like `release`, for a screen that must not wait for it: a long history ends a slice at a time, and while the page has
   * nothing else to do, because the next chat is being drawn at this very moment.
   */
  releaseInSlices(): void {
    this.abortRequest();
    livingHistories.drop(this);
    const days = [...this.models];
    doInSlices(() => {
      const day = days.at(-1);
      if (!day) this.release();
      else if (!day.releaseSome()) days.pop();
      return Boolean(day);
    });
  }

  private pathFrom(anchorId: string | 0): string {
    return safePath`/message/list/${this.roomID}/${String(anchorId)}/${this.direction}?size=${String(this.size)}`;
  }

  private edgeId(): string | 0 {
    return this.direction === PREPEND ? this.oldestMessageId : this.newestMessageId;
  }

  private startOver(): void {
    this.oldestMessageId = 0;
    this.newestMessageId = 0;
    this.isOldReachToEnd = false;
    this.isNewReachToEnd = !loadsBothWays();
  }

  private dropDays(options?: Backbone.Silenceable): void {
    const days = this.models;
    this.startOver();
    super.reset(undefined, options);
    for (const day of days) day.destroy();
  }

  private takePage(
    entries: unknown[],
    { anchorId, readingMark, deletedIds, changes }: Load,
    placement: Placement,
  ): void {
    const { direction } = placement;
    const isJump = direction === AROUND && this.oldestMessageId;
    if (isJump && !entries.some((entry) => asRecord(entry)._id === anchorId)) return;
    if (isJump) this.dropDays();
    Object.assign(this, readingMark?.());

    const records = entries.filter(hasId);
    eventBus.trigger(APP_EVENTS.MESSAGES_FETCHED, records);
    this.moveEnds(entries, anchorId, direction);
    const isAllNew = this.findLastRead(this.idsInOrder(records, placement));
    this.moveMarks(records, direction);
    const newDays: MessageDayModel[] = [];
    for (const record of records.filter(({ _id }) => !deletedIds.has(_id))) {
      attempt('A message could not be added to the history', () => this.fileFromPage(record, newDays, placement));
    }
    for (const change of changes.splice(0)) change();
    if (isAllNew) this.daysInOrder()[0]?.prependInternalMessage(placement);
    for (const day of newDays) attempt('A day could not be shown', () => day.trigger('add', day, this, placement));
    this.checkDivider(this.dayWithDivider());
  }

  private moveEnds(entries: unknown[], anchorId: string | 0, direction: string | undefined): void {
    const isShort = entries.length < this.size;
    if (direction === APPEND) this.isNewReachToEnd = isShort || (!anchorId && !loadsBothWays());
    // The newest page, when it is short, is the whole chat.
    if (direction === PREPEND || !anchorId) this.isOldReachToEnd = isShort;
    if (direction !== AROUND || !anchorId) return;

    const ids = entries.map((entry) => String(asRecord(entry)._id));
    const targetAt = ids.indexOf(anchorId);
    if (targetAt >= 0) {
      this.isOldReachToEnd = targetAt <= AROUND_SIDE;
      this.isNewReachToEnd = ids.length - targetAt <= AROUND_SIDE;
    } else if (ids[0] && isFirstMessageIdNewer(ids[0], anchorId)) {
      this.isOldReachToEnd = true;
    }
  }

  /** With the loaded message to which the page joins on. */
  private idsInOrder(records: { _id: string }[], placement: Placement): string[] {
    const ids = records.map(({ _id }) => _id);
    return (isOlder(placement) ? [...ids.reverse(), this.oldestMessageId] : [this.newestMessageId, ...ids]).filter(
      (id) => id !== 0,
    );
  }

  /**
   * The last read message may have been deleted, and the one before it stands in. Answers whether the divider goes on
   * top of the chat, because nothing that is left has been read.
   */
  private findLastRead(ids: string[]): boolean {
    const id = this.lastReadMessageId || BEFORE_ALL_MESSAGES;
    const firstNewAt = ids.findIndex((each) => isFirstMessageIdNewer(each, id));
    if (firstNewAt > 0 && !ids.includes(id)) this.lastReadMessageId = ids[firstNewAt - 1];
    return firstNewAt === 0 && this.isOldReachToEnd && this.unreadCount !== 0 && !this.dayWithDivider();
  }

  private daysInOrder(): MessageDayModel[] {
    return this.sortBy((day) => day.get('timestamp') ?? 0);
  }

  private dayWithDivider(): MessageDayModel | undefined {
    return this.find((day) => Boolean(day.divider));
  }

  /** It stands for as long as there is something new behind it. When its day has gone, the next one takes it over. */
  private checkDivider(marked: MessageDayModel | undefined): void {
    if (!marked) return;
    const isThere = this.includes(marked);
    const later = this.daysInOrder().filter((day) => Number(day.get('timestamp')) > Number(marked.get('timestamp')));
    const hasNews = (isThere && marked.hasNews) || later.some((day) => day.hasNews);
    if (!isThere && hasNews) later[0]?.prependInternalMessage();
    else if (!hasNews && this.isNewReachToEnd) marked.divider?.destroy();
  }

  private moveMarks(records: { _id: string }[], direction: string | undefined): void {
    const [first, last] = [records[0]?._id, records.at(-1)?._id];
    if (!first || !last) return;
    if (direction === PREPEND) {
      this.newestMessageId ||= first;
      this.oldestMessageId = last;
    } else {
      this.oldestMessageId ||= first;
      this.newestMessageId = last;
    }
  }

  private fileFromPage(record: MessageRecord, newDays: MessageDayModel[], placement: Placement): void {
    const twin = this.index.twinOf(record);
    if (twin && !this.isMisplaced(twin, placement)) {
      this.appendedBefore.delete(twin);
      return void twin.merge(record);
    }
    if (twin) this.deleteMessage(twin);
    if (!isOlder(placement)) this.appendedCount += 1;

    const id = dayIdOf(record);
    // A new day is announced once it is filled, so that it is drawn in one go.
    if (!this.has(id)) newDays.push(this.add({ id, timestamp: record.created }, { silent: true }));
    const { unreadCount, lastReadMessageId } = this;
    this.get(id).parseMessage(record, { ...placement, unreadCount, lastReadMessageId });
  }

  /** The page knows where a message really stands. A local copy does not, nor a live one that came after a gap. */
  private isMisplaced(row: HistoryRow, placement: Placement): boolean {
    return isLocalCopy(row.attributes) || (this.hasPageBehind(row) && !isOlder(placement));
  }

  /** What others wrote may have reached the server first. A file keeps the place at which its upload began. */
  private hasOlderBehind(copy: HistoryRow, { created = 0, file }: MessageRecord): boolean {
    return !file && Boolean(this.get(dayIdOf(copy.attributes))?.hasOlderBehind(copy, created));
  }

  /** What a page has brought since the copy was written reached the server before it did. */
  private hasPageBehind(row: HistoryRow): boolean {
    return (this.appendedBefore.get(row) ?? this.appendedCount) < this.appendedCount;
  }
}

function findSentBy(userID: string | undefined, rows: (HistoryRow | undefined)[]): MessageModel | null {
  return rows.find((row): row is MessageModel => row instanceof MessageModel && row.get('userID') === userID) ?? null;
}
