/*
 * Works out the window's title from the unread messages, the state of the calls and whether the
 * page is in sight. `init` connects the handlers to the events; they keep the set of unread ids
 * and start one of two blinkers, one for messages and one for calls. `setDefault` stops both and
 * puts back the resting title. Every title passes through `setTitleWindow`, which also forwards it
 * to the host.
 */
import { userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { config } from '../../core/config';
import { getHostBridge } from '../../core/host';
import { localizationManager } from '../../core/i18n';
import { getCallManager } from '../../records/calls';
import { route } from '../../records/living';
import type { MessageRecord, ReadNotice } from '../../records/messages';
import { Blinker } from './Blinker';
import { PageIcon } from './PageIcon';

/**
 * At 1500 ms a tick this makes 45 s.
 */
const UNREAD_TICKS = 30;
/**
 * Nine messages show as 9, ten as 9+.
 */
const LARGEST_SHOWN_COUNT = 9;
/**
 * Shorter than a tick, so each phase of a blink still reaches the host, while titles set in quick
 * succession come down to the last.
 */
const TITLE_BAR_DELAY_MS = 500;

const isInCall = () => Boolean(getCallManager().getActiveCallRoomId());

/** The window's title, which tells of new messages and of calls. It also reports whether the window shows. */
class BookmarkService {
  /** The ids of the messages that have arrived since the user last read any chat. */
  readonly newUnreadMessage = new Set<string | undefined>();
  readonly defaultTitle = config.AppTitle;
  /**
   * True while a call rings or is on. It keeps new messages from starting their own blinking.
   */
  isCalling = false;
  private readonly unreadCycle = new Blinker();
  private readonly callCycle = new Blinker();
  private icon?: PageIcon;
  private titleBarTimer?: number;
  /**
   * What undoes each connection made by `init`.
   */
  private stops: (() => void)[] = [];

  /**
   * Can be called again: the former listeners go first, so that no event is handled twice, and the
   * icon is made only once.
   */
  init(): void {
    this.stopListening();
    this.newUnreadMessage.clear();
    this.isCalling = false;
    this.icon ??= new PageIcon();
    // Kept in a constant because removing a listener takes the very function that was added.
    const followVisibility = () => this.handleVisibilitychange();
    document.addEventListener('visibilitychange', followVisibility);
    this.stops = [
      () => document.removeEventListener('visibilitychange', followVisibility),
      route(attention.events, { change: () => this.isLeftPage || this.setTitleWindow(this.restingTitle) }),
      route(eventBus, {
        [APP_EVENTS.NEW_MESSAGE]: (message) => this.onNewUnreadMessage(message),
        [APP_EVENTS.READ_MESSAGES]: (notice) => this.onReadMessage(notice),
        [APP_EVENTS.DELETE_MESSAGE]: (message) => this.onDeleteUnreadMessage(message),
        [APP_EVENTS.UPDATE_MESSAGE]: (message) => this.onUpdateUnreadMessage(message),
      }),
      loginUserManager.onSessionEnd(() => {
        this.newUnreadMessage.clear();
        this.setDefault();
      }),
    ];
    // The events only say that something has changed. The handler asks the call manager for the
    // state afresh, so it does not matter which of them came.
    const follow = () => this.handleConferenceChange();
    this.stops.push(
      route(channel('call-radio'), { ringing: follow }),
      route(getCallManager().conferenceCollection, { 'add change:active change:status destroy': follow }),
    );
  }

  stopListening(): void {
    // `splice` empties the list as it hands it over, so a second call finds nothing left to undo.
    for (const stop of this.stops.splice(0)) stop();
  }

  /**
   * Wider than `document.hidden`: a dialog that covers the chats counts as well.
   */
  get isLeftPage(): boolean {
    return !attention.isPageInSight;
  }

  /** Whoever works in a service of the suite, or is in a call, is there for the others. */
  handleVisibilitychange(): void {
    if (!loginUserManager.isAuthorized()) return;
    userApiService.status(document.hidden ? 0 : 1);
    eventBus.trigger(document.hidden ? APP_EVENTS.APP_WINDOW_INACTIVE : APP_EVENTS.APP_WINDOW_ACTIVE);
  }

  /**
   * The page's own title changes at once, the host's after the delay. A newer title cancels the
   * one still waiting.
   */
  setTitleWindow(text: string): void {
    document.title = text;
    clearTimeout(this.titleBarTimer);
    this.titleBarTimer = window.setTimeout(() => getHostBridge()?.updateTitle(text), TITLE_BAR_DELAY_MS);
  }

  pluralText(): string {
    const count = this.newUnreadMessage.size;
    return ['new-plural', 'message-plural'].map((key) => localizationManager.getPluralisation(key, count)).join(' ');
  }

  /**
   * Begins the count of ticks again, so each further message gives the title another 45 s. The set
   * is read at every tick, not at the start, so the number shown follows it.
   */
  onChangeBookmark(): void {
    this.unreadCycle.start((isLit, tick) => {
      const count = this.newUnreadMessage.size;
      const shownCount = count > LARGEST_SHOWN_COUNT ? `${LARGEST_SHOWN_COUNT}+` : count;
      if (count === 0 || tick === UNREAD_TICKS) this.setDefault();
      else this.setTitleWindow(isLit ? `(${shownCount}) ${this.pluralText()}` : this.defaultTitle);
    });
  }

  onNewUnreadMessage(message: MessageRecord): void {
    if ('serviceMessage' in message || message.userID === loginUserManager.getUserId() || message.muted) return;
    // Counted by id, so a message that arrives twice counts once. This also happens while the page
    // is in sight: with two read in passing, the next one after leaving shows 3.
    this.newUnreadMessage.add(message._id);
    if (this.isLeftPage && !this.isCalling) this.onChangeBookmark();
  }

  /** Only the user's own reading brings a count. */
  onReadMessage({ unreadCount }: ReadNotice): void {
    // Tested by type, since a count of 0 is the user's reading too.
    if (typeof unreadCount !== 'number') return;
    this.newUnreadMessage.clear();
    // The set is empty now, so the first tick, 1.5 s on, ends in `setDefault`.
    this.onChangeBookmark();
  }

  /**
   * The blinking ends whether or not the message was counted. The others stay in the set and show
   * again with the next arrival.
   */
  onDeleteUnreadMessage({ _id }: MessageRecord): void {
    this.setDefault();
    this.newUnreadMessage.delete(_id);
  }

  /**
   * An edit by itself changes nothing. Once the user is among those who have seen the message,
   * perhaps on another device, it is treated like a deleted one.
   */
  onUpdateUnreadMessage(message: MessageRecord & { seenBy?: { user?: string }[] }): void {
    if (message.seenBy?.some(({ user }) => user === loginUserManager.getUserId())) this.onDeleteUnreadMessage(message);
  }

  /** It tells of a call for exactly as long as the call's own window or panel does. */
  handleConferenceChange(): void {
    // Ringing comes first, so a second call is announced even during a running one.
    const { ringingCall } = getCallManager();
    if (ringingCall) this.onStartCall(ringingCall.get('userInitiate'));
    else if (isInCall()) this.onThereIsCall();
    else this.onFinisCall();
  }

  onStartCall(initiatorId: string | undefined): void {
    this.isCalling = true;
    const text = localizationManager.get(
      initiatorId === loginUserManager.getUserId() ? 'outgoing-call' : 'incoming-call',
    );
    this.callCycle.start((isLit) => {
      this.setTitleWindow(isLit ? text : this.defaultTitle);
      if (!isLit) this.icon?.iconReset();
    });
  }

  onThereIsCall(): void {
    this.setDefault();
  }

  onFinisCall(): void {
    this.setDefault();
  }

  /**
   * The flag is asked for anew, not just cleared: while a call is on it stays true, and messages
   * are counted without blinking.
   */
  setDefault(): void {
    this.unreadCycle.stop();
    this.callCycle.stop();
    this.isCalling = isInCall();
    this.setTitleWindow(this.restingTitle);
    this.icon?.iconReset();
  }

  /** What stands in the title while nothing blinks. A running call is named whatever else happens meanwhile. */
  private get restingTitle(): string {
    return isInCall() ? localizationManager.get('call-is-on') : this.defaultTitle;
  }
}

export const bookmarkService = new BookmarkService();
