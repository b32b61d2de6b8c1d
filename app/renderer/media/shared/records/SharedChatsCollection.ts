import { offlineManager } from '../../../connection/offline';
import {
  BaseCollection,
  type RequestFailure,
  type RequestHandle,
  safePath,
  wasAborted,
} from '../../../connection/rest';
import { asRecord } from '../../../connection/session';
import { APP_EVENTS, eventBus } from '../../../core/bus';
import { MIN_SERVER_VERSION } from '../../../core/consts';
import { dayjs } from '../../../core/formats';
import { compareAvailabilityFeatures } from '../../../core/helpers';
import { log } from '../../../core/logging';
import { isLocalCopy, type MessageRecord } from '../../../records/messages';
import { kindsOfMessage } from '../mediaKinds';
import { MediaGroupModel } from './MediaGroupModel';
import { MessageMediaModel } from './MessageMediaModel';

const PAGE_SIZE = 20;

/**
 * One kind of one chat's media, by month and newest first. One page is under way at a time, and no item is listed
 * twice or skipped, however messages come and go between the pages. It raises "change:state" as it loads.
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
  }

  fetchNextPage(): void {
    if (this.state === 'loading' || this.state === 'complete') return;
    this.request?.abort();
    this.askForPage();
  }

  addPage({ list, messages, totalCount }: Record<string, unknown>): void {
    const given = list ?? messages;
    const records: MessageRecord[] = Array.isArray(given) ? given.map(asRecord) : [];
    // An older server gives its first page oldest first.
    if (!this.isNewSharedMediaAvailable && !this.lastMessageId) records.reverse();
    for (const record of records) this.addMessage(record, 'append');
    this.lastMessageId = records.at(-1)?._id ?? this.lastMessageId;
    this.totalCount = Number(totalCount) || 0;
    this.setState(records.length < PAGE_SIZE ? 'complete' : 'idle');
  }

  /** The months keep their items: the playlist may still read them. */
  release(): void {
    this.request?.abort();
    this.stopListening();
    for (const { messages } of this.models) for (const item of messages.models) item.release();
  }

  private askForPage(): void {
    const page = Math.floor(this.coveredCount / PAGE_SIZE) + 1;
    this.hasShifted = false;
    this.setState('loading');
    this.request = this.sync('read', this, {
      url: this.addressOf(page),
      // Also after a failure, when the request is sent again because the network is back.
      success: (answer: unknown) => {
        if (this.hasShifted) return this.askForPage();
        this.coveredCount = page * PAGE_SIZE;
        this.addPage(asRecord(asRecord(answer).data));
      },
      error: (failure: RequestFailure) => {
        if (wasAborted(failure)) return;
        log.debug(`Unable to load shared media: ${failure.code}, time: ${dayjs().format('HH:mm:ss')}`);
        this.setState('failed');
      },
      failed: offlineManager.handleDetailsInfo,
    }) as unknown as RequestHandle;
  }

  private addressOf(page: number): string {
    const { roomID, mediaType, lastMessageId } = this;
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
    this.addMessage(message, 'prepend');
    eventBus.trigger(APP_EVENTS.NEW_SHARED_MESSAGE);
  }

  private addMessage(record: MessageRecord, direction: 'append' | 'prepend'): void {
    if (!record._id || this.knownIds.has(record._id)) return;
    this.knownIds.add(record._id);
    const isFirst = direction === 'prepend';
    // An item without a time stays with its neighbour.
    const created = record.created ?? this.at(isFirst ? 0 : -1)?.get('timestamp') ?? Date.now();
    const id = dayjs(created).format('MM-YYYY');
    const month = this.get(id) ?? this.addMonth(new MediaGroupModel(id, created), isFirst);
    month.messages.add(MessageMediaModel.ofList(record, this.mediaType), isFirst ? { at: 0 } : {});
  }

  private addMonth(month: MediaGroupModel, isFirst: boolean): MediaGroupModel {
    this.listenTo(month.messages, 'remove', (item: MessageMediaModel) => {
      item.release();
      this.hasShifted = true;
      this.coveredCount = Math.max(0, this.coveredCount - 1);
      this.totalCount = Math.max(0, this.totalCount - 1);
    });
    return this.add(month, isFirst ? { at: 0 } : {});
  }
}
