import type Backbone from 'backbone';
import { offlineManager } from '../../connection/offline';
import { UNTIL_ANSWERED } from '../../connection/rest';
import { asRecord } from '../../connection/session';
import { RetryTimer } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { log } from '../../core/logging';
import { type CallHistoryChatAttributes, CallHistoryChatModel, getCallManager } from '../../records/calls';
import { type AnyChat, conferenceOf, DisplayOrder, roomIDOf } from '../../records/chats';
import { listOfAnswer, PagedCollection, type PageOptions, route } from '../../records/living';
import type { DeletedCalls } from '../events';

const missedIn = (answer: unknown) => Number(asRecord(asRecord(answer).data).totalMissedCount) || 0;

/** The answer about one chat. */
function isWithoutCalls(answer: unknown): boolean {
  const { list } = asRecord(asRecord(answer).data);
  return Array.isArray(list) && list.length === 0;
}

/** What the server counts as seen once its calls are read. */
const SHOWN = { isActive: true, missedCount: 0 };

/** While another section shows: several screens of them, and few pages to be read again. */
const MOST_PAUSED = 60;

/**
 * The chats in which the user had calls, one record per room. It follows the server by itself, so that a record is right
 * whether or not a row shows it. `order` is what the screen shows; "reorder" tells that a chat has moved in it.
 */
export class CallHistoryCollection extends PagedCollection<CallHistoryChatModel> {
  model = CallHistoryChatModel;
  readonly order = new DisplayOrder<CallHistoryChatModel>();
  isReachedToEnd = false;
  /** Whose history is open; it may be another record than the listed one of its room. */
  private opened?: AnyChat;
  /** By room: the running calls, and those that are over until their history has come. */
  private readonly calls = new Map<string | null, Backbone.Model>();
  private readonly stops: (() => void)[];
  private firstPageLength = 0;
  /** A chat has left the loaded pages, so that the first of the next page now stands on the last of them. */
  private havePagesShifted = false;
  /** Missed calls of chats that are not loaded yet. */
  private missedElsewhere = 0;
  private catchUps = 0;
  /** The rooms that the server has told of since the pages were last asked for again. */
  private readonly told = new Set<unknown>();
  private isPaused = false;
  private readonly retries = new RetryTimer();
  private readonly refreshes = new WeakMap<CallHistoryChatModel, JQueryXHR>();

  constructor() {
    super();
    this.on({ add: this.enter, remove: this.leave, 'change:conference': this.followConference });
    this.on('change:lastUpdate', (chat: CallHistoryChatModel) => this.order.place(chat) && this.trigger('reorder'));
    // An answer may have left the server before it knew that the user sees the calls.
    this.on('change:missedCount', (chat: CallHistoryChatModel) => {
      if (chat.get('missedCount') && chat.roomID === this.opened?.roomID) chat.set(SHOWN);
    });
    this.on('change:missedCount remove', () => this.announceMissed());
    this.stops = [
      route(channel('socket-channel'), {
        [APP_EVENTS.CALL_HISTORY_UPDATED]: ({ roomId = '' }: { roomId?: string } = {}) =>
          this.handleHistoryUpdate(roomId),
        [APP_EVENTS.SOCKET_RECONNECT]: () => void this.catchUp(),
        [APP_EVENTS.SOCKET_BEGINS_TO_HEAR]: () => void this.catchUp(),
      }),
      route(channel('calls-channel'), {
        [APP_EVENTS.CALL_UPDATE_ITEM]: (roomID) => this.refresh(this.get(roomID ?? '')),
      }),
      route(eventBus, {
        [APP_EVENTS.CALLHISTORY_DELETE]: (notice) => this.handleDeletedCalls(notice),
        [APP_EVENTS.DELETE_ROOM]: ({ roomID = '' }) => this.get(roomID)?.destroy(),
        [APP_EVENTS.CALL_CONTACT_SELECTED]: (chat) => this.markOpen(chat),
      }),
    ];
    const conferences = getCallManager().conferenceCollection;
    // Newer servers announce the history of a call that has begun.
    if (!this.isHistoryAnnounced)
      this.stops.push(route(conferences, { add: ({ attributes }) => void this.bringIn(attributes.roomID) }));
  }

  url = (): string => this.urlOf(this.page);

  modelId(attributes: CallHistoryChatAttributes): string | undefined {
    return roomIDOf(attributes) ?? attributes._id;
  }

  parse(answer: unknown): object[] {
    eventBus.trigger(APP_EVENTS.MISSED_CALL, missedIn(answer) !== 0);
    // Each of these has been asked for by itself since, and is newer than the page.
    return listOfAnswer(answer).map((entry) => {
      const roomID = roomIDOf(entry);
      return (this.told.has(roomID) && this.get(roomID ?? '')) || entry;
    });
  }

  fetch(options: PageOptions = {}): JQueryXHR {
    const { length, page } = this;
    return super.fetch({
      failed: () => offlineManager.handleSidebar(length),
      remove: false,
      ...options,
      success: (...outcome) => {
        const count = listOfAnswer(outcome[1]).length;
        this.countMissedElsewhere(outcome[1]);
        if (page === 1) this.firstPageLength = count;
        if (count === 0) this.isReachedToEnd = true;
        options.success?.(...outcome);
      },
    });
  }

  fetchNextPageCalls(): void {
    // Catching up after an outage may find the end before the page that had failed has come.
    if (this.isFetching || (this.isReachedToEnd && !this.hasMissingPage)) return;
    if (this.havePagesShifted && this.firstPageLength > 0 && !this.hasMissingPage)
      this.page = Math.floor(this.length / this.firstPageLength);
    this.havePagesShifted = false;
    this.incrementPage().fetch();
  }

  /** The chat's running call, or the one that has just ended and has no history yet. */
  callOf(chat: CallHistoryChatModel): Backbone.Model | undefined {
    return this.calls.get(chat.roomID);
  }

  /** Fetches a chat that is not listed and puts it in its place. Answers its record, if the server has one. */
  async bringIn(roomID: string | undefined): Promise<CallHistoryChatModel | undefined> {
    if (!roomID || this.get(roomID)) return undefined;
    const chat = new CallHistoryChatModel({ roomID });
    try {
      await chat.fetch();
      // Plain, so that the list owns its record.
      if (chat.has('chatType') && !this.hasEnded) this.add({ ...chat.attributes }, { merge: true });
    } catch (failure) {
      log.error('The call history of a chat could not be fetched', asRecord(failure).status);
    } finally {
      chat.release();
    }
    return this.get(roomID);
  }

  /**
   * Another section shows. The calls go on following the server, so that they stand there at once when theirs comes back;
   * pages wait until then, and the missed ones are counted elsewhere.
   */
  pause(): void {
    this.isPaused = true;
    this.catchUps++;
    this.retries.reset();
    this.abortRequest();
    this.markOpen();
    const beyond = this.order.slice(MOST_PAUSED);
    if (beyond.length === 0) return;
    this.reset(this.order.slice(0, MOST_PAUSED), { silent: true });
    for (const chat of beyond) this.leave(chat);
    this.isReachedToEnd = false;
    // The page that was on its way no longer follows the last chat.
    this.missingPage = undefined;
  }

  /** Their section shows again. The answer brings what no event has told. */
  resume(): void {
    this.isPaused = false;
    void this.catchUp();
  }

  release(): void {
    for (const stop of this.stops.splice(0)) stop();
    this.retries.reset();
    super.release();
    this.order.clear();
  }

  private get hasEnded(): boolean {
    return this.stops.length === 0;
  }

  private get isHistoryAnnounced(): boolean {
    return compareAvailabilityFeatures(MIN_SERVER_VERSION.UPDATE_CALL_HISTORY);
  }

  private enter(chat: CallHistoryChatModel): void {
    this.order.place(chat);
    const conference = conferenceOf(chat.roomID);
    if (conference) this.calls.set(chat.roomID, conference);
    if (chat.roomID === this.opened?.roomID) chat.set(SHOWN);
  }

  private markOpen(chat?: AnyChat): void {
    const { opened } = this;
    this.opened = chat;
    if (opened?.roomID !== chat?.roomID)
      for (const earlier of [opened, this.get(opened?.roomID ?? '')]) earlier?.set({ isActive: false });
    for (const shown of [chat, this.get(chat?.roomID ?? '')]) shown?.set(SHOWN);
  }

  private leave(chat: CallHistoryChatModel): void {
    this.havePagesShifted = true;
    this.order.remove(chat);
    this.calls.delete(chat.roomID);
  }

  /** A call that is over stays on its row until its history has come: the row would show the one before it meanwhile. */
  private followConference(chat: CallHistoryChatModel, conference: Backbone.Model | undefined): void {
    if (conference) this.calls.set(chat.roomID, conference);
    // Nobody announces the history of a call that has not rung here, has moved to another chat or ended in an outage.
    else this.refresh(chat);
    chat.trigger('change:call', chat);
  }

  private handleHistoryUpdate(roomID: string): void {
    if (this.hasEnded) return;
    this.told.add(roomID);
    // The page that is on its way may have left the server before the news, and would undo it.
    if (this.isFetching) this.once('change:isFetching', () => this.handleHistoryUpdate(roomID));
    const chat = this.get(roomID);
    if (!chat) void this.bringIn(roomID);
    // Also while the call runs: the user may have missed it, and the others talk on.
    else this.refresh(chat);
  }

  /** The last wish counts: the answer to an earlier one may be older, and would count seen calls as missed. */
  private refresh(chat: CallHistoryChatModel | undefined): void {
    if (!chat) return;
    const earlier = this.refreshes.get(chat);
    const request = chat.fetch(UNTIL_ANSWERED);
    this.refreshes.set(chat, request);
    earlier?.abort();
    const show = (answer?: unknown) => {
      if (this.refreshes.get(chat) !== request) return;
      if (isWithoutCalls(answer)) this.handleDeletedCalls({ ids: [String(chat.get('_id'))] });
      if (this.hasEnded || conferenceOf(chat.roomID)) return;
      this.calls.delete(chat.roomID);
      chat.trigger('change:call', chat);
    };
    request.then(show, () => show());
  }

  private handleDeletedCalls(notice?: DeletedCalls): void {
    const ids = notice && new Set(Array.isArray(notice.ids) ? notice.ids : []);
    const isGone = (chat: AnyChat) => !ids || ids.has(String(chat.get('_id')));
    const { opened } = this;
    const isOpenGone = [opened, this.get(opened?.roomID ?? '')].some((chat) => chat && isGone(chat));
    for (const chat of this.models.filter(isGone)) chat.destroy();
    // Only the history closes. The chat goes on, and so does its call.
    if (isOpenGone) eventBus.trigger(APP_EVENTS.CALL_CONTACT_SELECTED);
  }

  /** Brings in what has come and gone while the socket was down. */
  private async catchUp(): Promise<void> {
    if (this.hasEnded || this.isPaused) return;
    // The page that is on its way may have left the server before the news.
    if (this.isFetching) {
      this.once('change:isFetching', () => void this.catchUp());
      return;
    }
    const { opened } = this;
    // One that was found by a search, and need not be in the list.
    if (opened && opened !== this.get(opened.roomID ?? '')) opened.fetch(UNTIL_ANSWERED);
    const run = ++this.catchUps;
    const isOver = () => run !== this.catchUps || this.hasEnded;
    try {
      await this.readAgain(isOver);
      if (isOver()) return;
      this.retries.reset();
      if (this.hasMissingPage) this.fetchNextPageCalls();
    } catch (failure) {
      log.error('The call history could not be read again', asRecord(failure).status);
      if (!isOver() && !offlineManager.showStatus) this.retries.schedule(() => void this.catchUp());
    }
  }

  /** The pages so far, and what they list no more. */
  private async readAgain(isOver: () => boolean): Promise<void> {
    const unlisted = new Set(this.models);
    this.told.clear();
    for (let page = 1; page === 1 || unlisted.size > 0; page++) {
      const answer: unknown = await this.sync('read', this, { url: this.urlOf(page) });
      if (isOver() || !Array.isArray(asRecord(asRecord(answer).data).list)) return;
      this.set(answer as never, { parse: true, remove: false });
      this.get(this.opened?.roomID ?? '')?.set({ isActive: true });
      this.countMissedElsewhere(answer);

      const entries = listOfAnswer(answer);
      for (const entry of entries) unlisted.delete(this.get(roomIDOf(entry) ?? ''));
      if (entries.length === 0) {
        this.isReachedToEnd = true;
        this.handleDeletedCalls({ ids: [...unlisted].map((chat) => String(chat.get('_id'))) });
        return;
      }
      const reachedTime = Number(entries.at(-1)?.lastUpdate);
      for (const chat of unlisted) {
        if (Number(chat.get('lastUpdate')) <= reachedTime) continue;
        unlisted.delete(chat);
        // It may have moved to a page that had been read already.
        this.refresh(chat);
      }
    }
  }

  private urlOf(page: number): string {
    return `/user/callHistory/${page}`;
  }

  private countMissedElsewhere(answer: unknown): void {
    this.missedElsewhere = Math.max(0, missedIn(answer) - this.countMissedCalls());
    this.announceMissed();
  }

  private countMissedCalls(): number {
    return this.models.reduce((sum, chat) => sum + (Number(chat.get('missedCount')) || 0), 0);
  }

  private announceMissed(): void {
    if (this.isPaused) return;
    eventBus.trigger(APP_EVENTS.MISSED_CALL, this.missedElsewhere + this.countMissedCalls() > 0);
  }
}
