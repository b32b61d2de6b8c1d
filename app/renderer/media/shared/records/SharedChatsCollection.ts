import { offlineManager } from '../../../connection/offline';
import {
  BaseCollection,
  type RequestFailure,
  type RequestHandle,
  safePath,
  wasAborted,
} from '../../../connection/rest';
import { asRecord } from '../../../connection/session';
import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../../core/bus';
import { MIN_SERVER_VERSION } from '../../../core/consts';
import { dayjs } from '../../../core/formats';
import { compareAvailabilityFeatures } from '../../../core/helpers';
import { log } from '../../../core/logging';
import { isLocalCopy, type MessageRecord } from '../../../records/messages';
import { kindsOfMessage } from '../mediaKinds';
import { MediaGroupModel } from './MediaGroupModel';
import { MessageMediaModel } from './MessageMediaModel';

const PAGE_SIZE = 20;

interface Page {
  records: MessageRecord[];
  totalCount: number;
  isLast: boolean;
}

const monthOf = (created?: number) => dayjs(created).format('MM-YYYY');

/** The newest stand on top. What is as old as another belongs below it. */
const placeOf = (created: number, times: (number | undefined)[]) =>
  times.findLastIndex((time) => time !== undefined && time >= created) + 1;

/**
 * One kind of one chat's media, by month and newest first. One page is under way at a time, and no item is listed
 * twice or skipped, however messages come and go between the pages. Nobody tells what has changed during an outage, so it
 * is then read again, as far down as it was. It raises "change:state" as it loads.
 */
export class SharedChatsCollection extends BaseCollection<MediaGroupModel> {
  state: 'idle' | 'loading' | 'failed' | 'complete' = 'idle';
  /** Older servers name none. */
  totalCount = 0;
  private readonly isNewSharedMediaAvailable = compareAvailabilityFeatures(MIN_SERVER_VERSION.NEW_SHARED_MEDIA);
  private readonly knownIds = new Set<unknown>();
  /** How many of the server's newest items the pages so far have covered. */
  private coveredCount = 0;
  /** Something went after the page was asked for, so its answer may begin an item too late. */
  private hasShifted = false;
  private lastMessageId?: string;
  /** What is shown may lack what an outage has kept back. */
  private isOutdated = false;
  private request?: RequestHandle;

  constructor(
    private readonly roomID: string,
    readonly mediaType: number,
  ) {
    super();
    this.listenTo(eventBus, APP_EVENTS.NEW_MESSAGE, this.handleNewMessage);
    this.listenTo(eventBus, APP_EVENTS.DELETE_MESSAGE, (deletion) => {
      if ((deletion.roomID ?? roomID) === roomID) this.hasShifted = true;
    });
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, () => this.request && this.readAgain());
  }

  fetchNextPage(): void {
    if (this.state === 'loading' || this.state === 'complete') return;
    if (this.isOutdated) this.readAgain();
    else this.askForPage();
  }

  addPage(data: Record<string, unknown>): void {
    this.takePage(this.readPage(data, this.lastMessageId));
  }

  /** The months keep their items: the playlist may still read them. */
  release(): void {
    this.request?.abort();
    this.stopListening();
    for (const { messages } of this.models) for (const item of messages.models) item.release();
  }

  private askForPage(): void {
    const number = Math.floor(this.coveredCount / PAGE_SIZE) + 1;
    this.setState('loading');
    this.ask(number, this.lastMessageId, (page) => {
      if (this.hasShifted) return this.askForPage();
      this.coveredCount = number * PAGE_SIZE;
      this.takePage(page);
    });
  }

  /** What is shown stays until all of it has come anew. */
  private readAgain(): void {
    const shown = new Map(this.models.flatMap(({ messages }) => messages.models.map((item) => [item.id, item])));
    const oldest = [...shown.values()].at(-1)?.get('created') ?? Number.POSITIVE_INFINITY;
    const records: MessageRecord[] = [];
    const readOn = (number: number) =>
      this.ask(number, records.at(-1)?._id, (page) => {
        if (this.hasShifted) return this.readAgain();
        records.push(...page.records);
        const end = page.isLast ? 0 : (records.at(-1)?.created ?? 0);
        if (end > oldest) return readOn(number + 1);
        this.isOutdated = false;
        for (const { _id } of records) shown.delete(String(_id));
        for (const gone of shown.values()) {
          if (Number(gone.get('created')) > end) gone.trigger('destroy', gone, gone.collection);
        }
        this.coveredCount = number * PAGE_SIZE;
        this.takePage({ ...page, records });
      });
    this.isOutdated = true;
    this.state = 'loading';
    readOn(1);
  }

  private takePage({ records, totalCount, isLast }: Page): void {
    for (const record of records) this.addMessage(record);
    this.lastMessageId = records.at(-1)?._id ?? this.lastMessageId;
    this.totalCount = totalCount;
    this.setState(isLast ? 'complete' : 'idle');
  }

  private readPage({ list, messages, totalCount }: Record<string, unknown>, lastMessageId?: string): Page {
    const given = list ?? messages;
    const records: MessageRecord[] = Array.isArray(given) ? given.map(asRecord) : [];
    // An older server gives its first page oldest first.
    if (!this.isNewSharedMediaAvailable && !lastMessageId) records.reverse();
    return { records, totalCount: Number(totalCount) || 0, isLast: records.length < PAGE_SIZE };
  }

  /** Older servers number no pages, and go on from a message. */
  private ask(number: number, lastMessageId: string | undefined, take: (page: Page) => void): void {
    this.request?.abort();
    this.hasShifted = false;
    this.request = this.sync('read', this, {
      url: this.addressOf(number, lastMessageId),
      // Also after a failure, when the request is sent again because the network is back.
      success: (answer: unknown) => take(this.readPage(asRecord(asRecord(answer).data), lastMessageId)),
      error: (failure: RequestFailure) => {
        if (wasAborted(failure)) return;
        log.debug(`Unable to load shared media: ${failure.code}, time: ${dayjs().format('HH:mm:ss')}`);
        this.setState('failed');
      },
      failed: offlineManager.handleDetailsInfo,
    }) as unknown as RequestHandle;
  }

  private addressOf(page: number, lastMessageId?: string): string {
    const { roomID, mediaType } = this;
    if (this.isNewSharedMediaAvailable) {
      return `${safePath`/message/list/${roomID}/media`}?mediaType=${mediaType}&page=${page}&size=${PAGE_SIZE}`;
    }
    const place = lastMessageId ? safePath`${roomID}/${lastMessageId}/old` : safePath`${roomID}/0/new`;
    return `/message/list/${place}?type=${mediaType}&size=${PAGE_SIZE}`;
  }

  private setState(state: this['state']): void {
    this.state = state;
    this.trigger('change:state');
  }

  private handleNewMessage(message: MessageRecord): void {
    if (message.roomID !== this.roomID || isLocalCopy(message) || this.knownIds.has(message._id)) return;
    if (!kindsOfMessage(message).some(({ mediaType }) => mediaType === this.mediaType)) return;
    this.coveredCount += 1;
    if (this.isNewSharedMediaAvailable) this.totalCount += 1;
    this.addMessage(message, 0);
    eventBus.trigger(APP_EVENTS.NEW_SHARED_MESSAGE);
  }

  /** Where its time belongs, or on top as what has just arrived. */
  private addMessage(record: MessageRecord, top?: 0): void {
    const known = this.get(monthOf(record.created))?.messages.get(String(record._id));
    known?.set(record);
    if (!record._id || this.knownIds.has(record._id)) return;
    this.knownIds.add(record._id);
    // An item without a time stays with its neighbour.
    const created = record.created ?? this.at(top ?? -1)?.get('timestamp') ?? Date.now();
    const month = this.get(monthOf(created)) ?? this.addMonth(new MediaGroupModel(monthOf(created), created), top);
    const at = top ?? placeOf(created, month.messages.pluck('created'));
    month.messages.add(MessageMediaModel.ofList(record, this.mediaType), { at });
  }

  private addMonth(month: MediaGroupModel, top?: 0): MediaGroupModel {
    this.listenTo(month.messages, 'remove', (item: MessageMediaModel) => {
      item.release();
      this.hasShifted = true;
      this.coveredCount = Math.max(0, this.coveredCount - 1);
      this.totalCount = Math.max(0, this.totalCount - 1);
    });
    return this.add(month, { at: top ?? placeOf(month.get('timestamp') ?? 0, this.pluck('timestamp')) });
  }
}
