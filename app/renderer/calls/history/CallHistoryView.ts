/*
 * Shows the calls of one chat as rows grouped under days and keeps them current while it is open.
 * The DOM follows the collection: whatever is added, removed or changed there draws, drops or
 * moves a row and its day. Scrolling near the end asks for older pages, while notices from the bus
 * and the socket go through one promise chain, so that lookups of single calls and rereads of the
 * newest ones run one after another. Chosen rows gather in a second collection, which the rows and
 * the tool bar share. The shell has to be rendered before the first page is asked for.
 */
import Backbone from 'backbone';
import _ from 'underscore';
import { listPreloaderItemTemplate } from '../../components/controls/list-loader';
import { keepFocus, takeFocus } from '../../components/focus';
import { BaseView, redrawEachDay, View } from '../../components/view';
import { offlineManager } from '../../connection/offline';
import { tell, untilEvent } from '../../core/alerts';
import { appStateManager, type MessageToGo } from '../../core/app-state';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../core/bus';
import { MESSAGE_RENDER_DIRECTION, MIN_SERVER_VERSION } from '../../core/consts';
import { dayjs } from '../../core/formats';
import { compareAvailabilityFeatures, formatCallBlockDay } from '../../core/helpers';
import { Event } from '../../core/mvc';
import { ImageGalleryService } from '../../media';
import { type CallHistoryChatModel, getCallManager, goToChat } from '../../records/calls';
import { conferenceOf } from '../../records/chats';
import { CallHistoryHeaderView } from './CallHistoryHeaderView';
import { CallHistoryListItemView } from './CallHistoryListItemView';
import { CallHistoryToolsView } from './CallHistoryToolsView';
import { ConferenceHistoryCollection } from './ConferenceHistoryCollection';
import { ConferenceHistoryItemModel } from './ConferenceHistoryItemModel';
import callHistoryDayTemplate from './callHistoryDayTemplate.hbs';
import { callHistoryViewTexts } from './callHistoryViewTexts';
import callsHistoryShellTemplate from './callsHistoryShellTemplate.hbs';
import './CallHistoryView.css';

/** How far before its end the list asks for older calls. */
const LOOK_AHEAD_PX = 400;

/**
 * Used only where the version check in initialize fails: each of these then makes a call that is
 * already listed fetch its own record again.
 */
const ENDINGS = [
  APP_EVENTS.CONFERENCE_EXIT,
  APP_EVENTS.CONFERENCE_EXIT_MINE,
  APP_EVENTS.CONFERENCE_CANCEL_MINE,
  APP_EVENTS.CONFERENCE_CANCEL_MINE_ANOTHER,
  APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT,
] as const;

/** The calls of one chat by day, newest first. It follows the server for all its rows, and looks the one up by id. */
@View({ id: 'calls-history', className: 'calls-history' })
export class CallHistoryView extends BaseView<CallHistoryChatModel> {
  /**
   * These fields are only declared: Backbone runs initialize within the base constructor, and a
   * real class field would be set after that and could wipe what initialize has stored.
   */
  declare collection: ConferenceHistoryCollection;
  /**
   * A destroyed call leaves this collection by itself, as Backbone drops a model on its destroy
   * event, so the tools hide with the last chosen call.
   */
  declare private selectedCallCollection: Backbone.Collection<ConferenceHistoryItemModel>;
  /**
   * Day key to day block. It has to match the DOM: an entry whose block is gone would swallow new
   * rows unseen.
   */
  declare private days: Map<string, HTMLElement>;
  /**
   * The tail of the chain. Links are added with a success handler only, so a rejected link would
   * stop all later ones; each link therefore handles the failure of its own request.
   */
  declare private arrivals: Promise<void>;
  /**
   * Cleared when a request begins and set by the collection's sync. Still unset when the request
   * ends, it means that the page has failed.
   */
  declare private hasPageCome?: boolean;
  declare private wasEndInSight?: boolean;
  /** The server may know more of the newest calls than is shown, or count them as missed still. */
  declare private isBehind?: boolean;
  /** Nobody has told of the calls that were deleted meanwhile. */
  declare private hadOutage?: boolean;
  declare private isRemoved?: boolean;

  initialize(): void {
    const roomID = this.model.roomID ?? '';
    this.collection = new ConferenceHistoryCollection(roomID);
    this.selectedCallCollection = new Backbone.Collection<ConferenceHistoryItemModel>();
    this.days = new Map();
    this.arrivals = Promise.resolve();
    this.listenTo(attention.events, 'change', () => this.catchUp());
    ImageGalleryService.init();
    redrawEachDay(this, () => this.showDayTitles());

    this.listenTo(this.collection, {
      add: this.renderCallHistory,
      remove: this.removeRow,
      'change:lastUpdate': this.followTime,
      update: this.showEmptiness,
      'change:isFetching': this.handleFetching,
      // Events of a model pass through its collection, so the fetch of a single row reports a sync
      // here too. Only the collection as the source means a page.
      sync: (source: unknown) => {
        this.hasPageCome ||= source === this.collection;
      },
    });
    this.listenTo(this.selectedCallCollection, 'update reset', this.handleCallSelection);
    this.listenTo(eventBus, {
      [APP_EVENTS.START_INCOMING_CALL]: (call) => this.handleConferenceStart(call),
      [APP_EVENTS.CONFERENCE_DELETE]: this.handleConferenceDeleted,
      [APP_EVENTS.GO_TO_MESSAGE]: (message) => this.onGoToMessage(message),
    });
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, () => {
      // Deletions during the outage went unheard, so the next reread has to reach back over all
      // the shown calls, not just the first page.
      this.hadOutage = true;
      this.fallBehind();
    });
    this.listenTo(channel('conference-channel'), `${roomID}:conference:duration`, this.showDuration);
    // This may be the second notice of the same call after the bus event; bringIn skips it if the
    // call is listed by then.
    this.listenTo(getCallManager().conferenceCollection, {
      add: ({ id, attributes }) => this.handleConferenceStart({ ...attributes, id }),
      // It goes on as another chat's.
      'change:roomID': (call) => call.previous('roomID') === roomID && this.handleConferenceDeleted([call.id]),
    });
    if (compareAvailabilityFeatures(MIN_SERVER_VERSION.UPDATE_CALL_HISTORY))
      this.listenTo(channel('socket-channel'), APP_EVENTS.CALL_HISTORY_UPDATED, this.handleCallHistoryUpdate);
    else
      for (const ending of ENDINGS)
        this.listenTo(eventBus, ending, ({ confId }) => this.collection.get(String(confId))?.fetch());
  }

  render(): this {
    const { t } = callHistoryViewTexts();
    this.removeSubviews();
    this.$el.html(
      callsHistoryShellTemplate({
        label: t('calls-of-chat'),
        noCalls: t('no-calls'),
        pageFailed: t('page-failed'),
        tryAgain: t('try-again'),
      }),
    );
    this.place('header', '.calls-header-wrapper', new CallHistoryHeaderView({ model: this.model }));
    const tools = new CallHistoryToolsView({ collection: this.selectedCallCollection, chat: this.model });
    this.place('tools', '.js-tools', tools);
    // A scroll event does not bubble, so a delegated handler on the view's element would not hear
    // it.
    this.$('.js-scroll')[0]?.addEventListener('scroll', () => this.watchEnd(), { passive: true });
    // Comes last, because handleFetching writes into the elements of the shell.
    this.collection.fetchNextPage();
    return this;
  }

  /**
   * Serves the retry button and watchEnd alike. The collection itself ignores the call during a
   * running fetch and after the last page.
   */
  @Event('click .js-retry')
  fetchNextCallHistory(): void {
    if (!offlineManager.showStatus) this.collection.fetchNextPage();
  }

  /** Arrows lead from call to call. */
  @Event('keydown .calls-history-list__item')
  moveFocus(event: JQuery.TriggeredEvent): void {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key ?? ''];
    if (!step) return;
    event.preventDefault();
    const rows = this.rows();
    // There is no wrapping: with three rows, ArrowDown on index 2 reads rows[3] and ArrowUp on
    // index 0 reads rows[-1], both undefined.
    takeFocus(rows[rows.indexOf(event.currentTarget) + step]);
  }

  /**
   * One row at a time holds tabindex 0, so Tab enters and leaves the list in one step. The old
   * holder is cleared first, since it may be the very row that gets the focus.
   */
  @Event('focusin .calls-history-list__item')
  moveTabStop({ currentTarget }: JQuery.TriggeredEvent): void {
    for (const row of this.$('.calls-history-list__item[tabindex="0"]')) row.tabIndex = -1;
    currentTarget.tabIndex = 0;
  }

  remove(options?: unknown): this {
    this.isRemoved = true;
    // Has to come before super.remove, which ends the listening: handleCallSelection still hears
    // this reset and tells appStateManager that nothing is selected.
    this.selectedCallCollection.reset();
    this.collection.release();
    ImageGalleryService.destroy();
    return super.remove(options);
  }

  private place(name: string, selector: string, view: CallHistoryHeaderView | CallHistoryToolsView): void {
    this.registerSubview(name, view);
    this.$(selector).append(view.render().el);
  }

  private rows(): HTMLElement[] {
    return this.$('.calls-history-list__item').toArray();
  }

  /** An older page goes below all, a call that has just begun above. */
  private renderCallHistory(call: ConferenceHistoryItemModel, _calls: unknown, options: { direction?: string }): void {
    // The direction comes from the fetch options, which Backbone hands on to the add event. A
    // first page or a single call counts as newer and is prepended; with the page listed oldest
    // first, a call of 10:00 is drawn, then that of 11:00 above it.
    const isOlder = options.direction === MESSAGE_RENDER_DIRECTION.PREPEND;
    const list = this.listOf(call, isOlder);
    const row = new CallHistoryListItemView({ model: call, selectedCallCollection: this.selectedCallCollection });
    this.registerSubview(`call ${call.id}`, row);
    row.render();
    if (isOlder) list.append(row.el);
    else list.prepend(row.el);
  }

  /**
   * Returns the element that holds the rows of the call's day and creates the day if needed;
   * isOlder only decides at which end a new day goes. The template has to keep the title as first
   * child and the list as last.
   */
  private listOf(call: ConferenceHistoryItemModel, isOlder: boolean): HTMLElement {
    const key = dayKey(call);
    const known = this.days.get(key);
    if (known) return known.lastElementChild as HTMLElement;
    const [day] = Backbone.$(callHistoryDayTemplate({ title: formatCallBlockDay(call.time) }));
    // The first match ends this search: it would walk through all calls otherwise.
    const holder = this.el.querySelector('.js-days') as HTMLElement;
    if (isOlder) holder.append(day as HTMLElement);
    else holder.prepend(day as HTMLElement);
    this.days.set(key, day as HTMLElement);
    return (day as HTMLElement).lastElementChild as HTMLElement;
  }

  /**
   * Goes through the calls, because a title is made from a call's time. The keys name a date, so
   * they stay valid when the wording of a title changes.
   */
  private showDayTitles(): void {
    for (const call of this.collection.models) {
      const title = formatCallBlockDay(call.time);
      const day = this.days.get(dayKey(call));
      day?.setAttribute('aria-label', title);
      day?.firstElementChild?.replaceChildren(title);
    }
  }

  /** A call that began before midnight may end under another day. */
  private followTime(call: ConferenceHistoryItemModel): void {
    const row = this.getSubview(`call ${call.id}`)?.el;
    const list = this.listOf(call, false);
    if (!row || row.parentElement === list) return;
    // Counts the calls of the day that began later, which gives the row's index. A call begun at
    // 23:50 that moves to a day with calls of 00:03 and 00:08 gets index 2; there is no such
    // child, so it goes to the end.
    const isAbove = (other: ConferenceHistoryItemModel) =>
      createdAt(other) > createdAt(call) && dayKey(other) === dayKey(call);
    const next = list.children[this.collection.filter(isAbove).length];
    // Moving a node takes it out of the document for a moment, at which the browser drops its
    // focus.
    keepFocus(this.el, () => list.insertBefore(row, next ?? null));
    this.dropEmptyDays();
  }

  private removeRow(call: ConferenceHistoryItemModel): void {
    this.removeSubview(`call ${call.id}`);
    this.dropEmptyDays();
  }

  private dropEmptyDays(): void {
    for (const [key, day] of this.days) {
      // Even whitespace counts as a child node, so the list in the template has to be quite empty
      // for its day to go.
      if (day.lastElementChild?.hasChildNodes()) continue;
      day.remove();
      this.days.delete(key);
    }
  }

  private handleFetching(isFetching: boolean): void {
    if (isFetching) this.hasPageCome = false;
    const hasFailed = !isFetching && !this.hasPageCome;
    this.$('.js-loading').html(isFetching ? listPreloaderItemTemplate({}) : '');
    this.$('.js-page-failed').prop('hidden', !hasFailed || offlineManager.showStatus);
    this.showEmptiness();
    const [first] = this.rows();
    // The first row becomes the tab stop only if no row holds it, as before the first focus or
    // after the holder was removed.
    if (first && this.$('.calls-history-list__item[tabindex="0"]').length === 0) first.tabIndex = 0;
    if (!this.hasPageCome) return;
    // The first page may not fill the area, which is then never scrolled.
    this.wasEndInSight = false;
    // Waits until the running code is through, so that the next request does not start from inside
    // this one's change event.
    queueMicrotask(() => this.watchEnd());
  }

  private showEmptiness(): void {
    // An empty collection says nothing until a page has come, so the note stays hidden during a
    // request and after a failed one.
    this.$('.js-no-calls').prop('hidden', !this.hasPageCome || this.collection.length > 0);
  }

  /** Only its coming into sight counts: a failing page would be asked for with every step of a scroll. */
  private watchEnd(): void {
    const [area] = this.$('.js-scroll');
    if (!area || this.isRemoved) return;
    // With scrollTop 1200 and clientHeight 600 the sum is 2200: a scrollHeight of 2150 is in
    // sight, one of 2300 is not.
    const isInSight = area.scrollTop + area.clientHeight + LOOK_AHEAD_PX >= area.scrollHeight;
    if (isInSight && !this.wasEndInSight) this.fetchNextCallHistory();
    this.wasEndInSight = isInSight;
  }

  private handleConferenceStart(call?: { id?: string; roomID?: string }): void {
    if (call?.id && call.roomID === this.collection.roomID) this.bringIn(call.id);
  }

  /** One after another: the server may write a call into the history only by the second notice of it. */
  private bringIn(id: string): void {
    this.arrivals = this.arrivals.then(async () => {
      // Checked inside the link, not when the notice comes: an earlier link may have added the
      // call or the view may be gone by now.
      if (this.isRemoved || this.collection.get(id)) return;
      const call = new ConferenceHistoryItemModel({ _id: id });
      // An answer without a created time is no call yet and is left out. With merge, a call that a
      // page has brought meanwhile is updated.
      await call.fetch().then(
        () => call.has('created') && !this.isRemoved && this.collection.add(call, { merge: true }),
        () => {},
      );
    });
  }

  private handleCallHistoryUpdate({ roomId }: { roomId?: string } = {}): void {
    if (roomId === this.collection.roomID) this.fallBehind();
  }

  private fallBehind(): void {
    this.isBehind = true;
    this.catchUp();
  }

  /** One after another: a late answer may be the older one. */
  private catchUp(): void {
    // Three notices at once queue three links: the first reads and clears isBehind, and the others
    // return at once unless that read has failed.
    this.arrivals = this.arrivals.then(() => this.readNewest());
  }

  /** Reads the newest calls again, with which the server counts them as seen: not while nobody looks. */
  private async readNewest(): Promise<void> {
    if (this.isRemoved || !this.isBehind || !attention.isPageInSight) return;
    const { hadOutage, collection } = this;
    // Cleared before the request, so that a notice which comes while it runs sets the flag anew
    // and leads to another read.
    this.isBehind = false;
    this.hadOutage = false;
    // A copy, since calls that arrive during the request must not be taken for deleted ones.
    const shown = [...collection.models];
    const shownSince = Math.min(...shown.map(createdAt));
    // A collection of its own starts at the newest call and leaves the paging cursor of the shown
    // one alone.
    const listed = new ConferenceHistoryCollection(collection.roomID);
    // If the oldest shown call began at 1000 and the pages end at 3000, 1800 and 900, three are
    // read. Infinity stops after the first page.
    const hasCome = await listed.fetchBackTo(hadOutage ? shownSince : Number.POSITIVE_INFINITY).then(
      () => true,
      () => false,
    );
    if (hasCome && !this.isRemoved) {
      // A call without an end is spared, as the history may not list it yet. Without an outage
      // only one page was read, and older calls would wrongly seem gone.
      const isGone = (call: ConferenceHistoryItemModel) => call.has('ended') && !listed.has(call);
      if (hadOutage) this.handleConferenceDeleted(shown.filter(isGone).map(({ id }) => id));
      // Older ones come with their own page, below the others.
      const news = listed.filter((call) => shown.length === 0 || createdAt(call) >= shownSince);
      // Oldest first, because each new row is put on top. Plain attributes let the merge update
      // the models that are shown.
      const records = _.sortBy(news, createdAt).map(({ attributes }) => attributes);
      collection.add(records, { merge: true });
      channel('calls-channel').trigger(APP_EVENTS.CALL_UPDATE_ITEM, collection.roomID);
    } else if (!hasCome) {
      // For the next look, or the next news.
      this.isBehind = true;
      // The wider reach is kept for the next attempt, even if the outage was noted before this
      // read.
      this.hadOutage ||= hadOutage;
    }
    listed.release();
  }

  private handleConferenceDeleted(ids: unknown): void {
    if (!Array.isArray(ids)) return;
    // This destroy sends no request; its event takes the call out of the collection, and removeRow
    // follows. Unknown ids are skipped.
    for (const id of ids) this.collection.get(id)?.destroy();
    // What is left may not fill the area, which is then never scrolled.
    this.wasEndInSight = false;
    this.watchEnd();
  }

  /**
   * Draws the whole row of the running call anew. Without a running call the id becomes the text
   * "undefined", which matches no row.
   */
  private showDuration(): void {
    const running = this.collection.get(String(conferenceOf(this.collection.roomID)?.id));
    if (running) this.getSubview<CallHistoryListItemView>(`call ${running.id}`)?.render();
  }

  private handleCallSelection(): void {
    const isSelecting = this.selectedCallCollection.length > 0;
    this.$('.js-tools').prop('hidden', !isSelecting);
    appStateManager.setCurrentContainer(isSelecting);
  }

  private onGoToMessage(message: MessageToGo): void {
    const { t } = callHistoryViewTexts();
    goToChat(this.model, {
      onOpened: () => appStateManager.setMessageToGo(message),
      onMissing: () =>
        void tell({
          title: t('API-error-call-history'),
          message: t('edit-user-profile-saving-error-call-history'),
          isAlert: true,
          until: [untilEvent(this, 'remove')],
        }),
    });
  }
}

const createdAt = (call: ConferenceHistoryItemModel) => call.get('created') ?? 0;

/**
 * Uses the call's last update, or its start if there is none: calls last updated at 23:58 and
 * 00:02 fall under different days.
 */
function dayKey(call: ConferenceHistoryItemModel): string {
  return `calls-day-${dayjs(call.time).format('L')}`;
}
