import { offlineManager } from '../../connection/offline';
import { CLIENT_ERROR, type RequestFailure } from '../../connection/rest';
import { RetryTimer } from '../../connection/socket';
import { tell } from '../../core/alerts';
import { MESSAGE_RENDER_DIRECTION, MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { checkStillThere } from '../../records/chats';
import { isLocalCopy } from '../../records/messages';
import type { OpenChat } from '../OpenChat';
import { allRows } from '../scrolling/places';
import type { End } from '../scrolling/ScrollPosition';

const { APPEND, PREPEND, AROUND } = MESSAGE_RENDER_DIRECTION;

/** A lost connection has the offline loader, and a dead token the sign-in. */
function isWorthTelling({ status }: RequestFailure): boolean {
  return status !== 0 && status !== CLIENT_ERROR.UNAUTHORIZED;
}

/** So the server answers for a chat that is no longer the user's. */
export function isClosed({ status }: RequestFailure): boolean {
  return status === CLIENT_ERROR.FORBIDDEN || status === CLIENT_ERROR.NOT_FOUND;
}

/**
 * What the pager is at:
 *
 *     opening ── first page ──▶ paging ── outage ──▶ catchingUp ── newest message ──▶ paging
 *
 * - opening: nothing is loaded, so there is nothing to go on from.
 * - paging: the pages that come into sight are asked for.
 * - catchingUp: the newer ones are asked for, in sight or not, until the newest message is loaded again.
 * - reopening: an older server has no newer pages. After an outage it is asked for the first one anew.
 */
type Phase = 'opening' | 'paging' | 'catchingUp' | 'reopening';

/**
 * How it gets on with that:
 *
 * - halted: the last request failed, or the history was cleared. But for what an outage kept back, nothing is asked for
 *   unbidden until the user scrolls.
 * - tryingAgain: the last page was refused, and none has come since. None is asked for ahead, or each scroll would ask.
 */
type Progress = 'free' | 'halted' | 'tryingAgain';

/**
 * Why a page is asked for, when the user has not come to its end of the history:
 *
 * - jump: they want to see a message, and hear of a refusal also while an outage is made up for.
 * - ahead: they may come there soon, and hear of a refusal once they have.
 */
type Reason = 'jump' | 'ahead';

/** Asks for the history's pages, one at a time: a request takes the place of the one under way. */
export class Pager {
  readonly loadsBothWays = compareAvailabilityFeatures(MIN_SERVER_VERSION.LOAD_MASSAGE_BOTH_DIRECTIONS);
  private phase: Phase = 'opening';
  private progress: Progress = 'free';
  /** Noted, whatever the phase. The next page that is due makes up for it. */
  private hadOutage = false;
  private readonly retries = new RetryTimer();
  private answerWaiting?: (hasCome: boolean) => void;

  /** `onPage` also hears of a page that was lost, and sent again when the network came back. */
  constructor(
    private readonly chat: OpenChat,
    private readonly onPage: () => void,
    private readonly onFailure: () => void,
    private readonly onRetry: () => void,
  ) {}

  get hasStarted(): boolean {
    return this.phase === 'paging' || this.phase === 'catchingUp';
  }

  get mayAskAhead(): boolean {
    return this.progress === 'free';
  }

  get isStalled(): boolean {
    return this.progress === 'halted';
  }

  /** After a failure, without anybody's asking. */
  get willTryAgain(): boolean {
    return this.retries.isPending;
  }

  /** The server refuses what an outage has kept back. */
  get lacksNewest(): boolean {
    return this.makesUpForOutage && this.progress !== 'free';
  }

  /** As far as the user can tell. */
  get endsAtNewest(): boolean {
    return this.chat.collection.isNewReachToEnd || this.makesUpForOutage;
  }

  /** Whether a message that comes now belongs right after the last row. */
  get takesLiveMessages(): boolean {
    return this.hasStarted && this.chat.collection.isNewReachToEnd && !this.hadOutage;
  }

  /** Why a jump may end short of its message: it has been deleted. A page that failed may still bring it. */
  isGone(messageId: string): boolean {
    return !this.isStalled && !this.chat.collection.findMessageById(messageId);
  }

  older(reason?: Reason): Promise<boolean> {
    return this.load(PREPEND, undefined, reason);
  }

  newer(reason?: Reason): Promise<boolean> {
    const history = this.chat.collection;
    if (!this.hasStarted || history.newestMessageId) return this.load(APPEND, undefined, reason);
    // A chat that opened empty has only live rows to go on from.
    const anchor = allRows(history).find(({ attributes }) => !isLocalCopy(attributes));
    return this.load(APPEND, anchor?.attributes._id, reason);
  }

  /** Replaces what is loaded, if the answer holds the message. */
  around(messageId: string): Promise<boolean> {
    return this.load(AROUND, messageId);
  }

  /** Drops what is loaded. Without an anchor it asks for the newest page. */
  first(anchorId?: string | null): Promise<boolean> {
    if (this.hasStarted) this.startOver();
    return anchorId && this.loadsBothWays ? this.load(AROUND, anchorId) : this.load(APPEND);
  }

  /** Asks for the page that is due, if any. */
  goOn(nearEnds: End[], isAhead = false): void {
    const history = this.chat.collection;
    if (!this.hasStarted || history.isFetching || this.isStalled) return;
    if (this.hadOutage) {
      this.hadOutage = false;
      this.phase = this.endsAtNewest ? 'catchingUp' : 'paging';
      history.isNewReachToEnd = false;
    }
    const lacks = {
      newest: !history.isNewReachToEnd,
      oldest: !history.isOldReachToEnd && Boolean(history.oldestMessageId),
    };
    const due = lacks.newest && this.phase === 'catchingUp' ? 'newest' : nearEnds.find((end) => lacks[end]);
    const reason = isAhead ? 'ahead' : undefined;
    if (due === 'newest') void this.newer(reason);
    else if (due) void this.older(reason);
  }

  /** The user has scrolled. What is asked for again by itself keeps to its pauses: one turn of the wheel is many events. */
  tryAgain(): void {
    if (!this.retries.isPending) this.resume();
  }

  /** Noted, and not acted on at once: a page that is on its way may have left the server before the gap. */
  noteOutage(): void {
    if (this.makesUpForOutage) this.resume();
    else this.progress = 'free';
    this.retries.reset();
    if (this.loadsBothWays) this.hadOutage = true;
    else this.phase = 'reopening';
  }

  abort(): void {
    this.chat.collection.abortRequest();
    this.answerWaiting?.(false);
  }

  stop(): void {
    this.abort();
    this.retries.reset();
  }

  /** Drops what is loaded, and asks for nothing before the user does. */
  clear(): void {
    this.startOver();
    this.progress = 'halted';
  }

  private get makesUpForOutage(): boolean {
    return this.phase === 'catchingUp' || this.phase === 'reopening';
  }

  private startOver(): void {
    this.stop();
    this.phase = 'opening';
    this.progress = 'free';
    this.hadOutage = false;
    this.chat.collection.reset(undefined, { silent: true });
  }

  private resume(): void {
    if (this.isStalled) this.progress = 'tryingAgain';
  }

  private load(direction: string, newestMessageId?: string, reason?: Reason): Promise<boolean> {
    const { chatModel, collection: history } = this.chat;
    const { hasStarted } = this;
    const readingMark = () => {
      const { lastReadMessageId, unreadCount } = chatModel.attributes;
      return { lastReadMessageId, unreadCount };
    };
    this.answerWaiting?.(false);
    this.resume();
    this.retries.cancel();
    return new Promise((resolve) => {
      this.answerWaiting = resolve;
      history.fetch({
        direction,
        newestMessageId,
        replacesRows: !hasStarted,
        // The divider stays where it is, unless the page begins the history anew.
        readingMark: hasStarted && direction !== AROUND ? undefined : readingMark,
        onSuccess: () => {
          const isStillBehind = this.makesUpForOutage && !history.isNewReachToEnd && direction !== AROUND;
          this.phase = isStillBehind ? 'catchingUp' : 'paging';
          this.progress = 'free';
          this.retries.reset();
          resolve(true);
          this.onPage();
        },
        onError: (_history, failure) => {
          this.progress = 'halted';
          const { makesUpForOutage } = this;
          // A chat that was lost during the outage just closes, and one that the user may no longer read says so itself.
          const isLost = isClosed(failure) && (makesUpForOutage || this.chat.chatModel.mayBeOutdated);
          if (isLost) checkStillThere(history.roomID);
          if (isLost || makesUpForOutage) this.retryLater();
          // Nobody has asked for a page that makes up for an outage, and an empty dialog says by itself what it lacks.
          const isUnasked =
            !hasStarted || reason === 'ahead' || (makesUpForOutage && direction === APPEND && reason !== 'jump');
          if (isWorthTelling(failure) && !isUnasked && !isLost) tell('error', 'try-later');
          resolve(false);
          this.onFailure();
        },
      });
    });
  }

  private retryLater(): void {
    // The return of the network brings the page by itself.
    if (offlineManager.showStatus) return;
    this.retries.schedule(() => {
      this.resume();
      this.onRetry();
    });
  }
}
