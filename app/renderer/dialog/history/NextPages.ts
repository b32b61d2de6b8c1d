import { MESSAGE_RENDER_DIRECTION } from '../../core/consts';
import type { MessagesCollection } from '../../records/messages';
import type { End, ScrollPosition } from '../scrolling/ScrollPosition';
import type { Jumps } from './Jumps';
import type { LoadingSigns } from './LoadingSigns';
import type { Pager } from './Pager';

/** Whoever only looks in costs the server one page, unless a first turn of the wheel would bring them to its end. */
const SCREENS_AHEAD = { lookingIn: 0.5, reading: 2 };

/** Asks for the next page before the user has come to the end of what is loaded. Only who gets there sooner sees the loader. */
export class NextPages {
  private isReading = false;

  constructor(
    private readonly history: MessagesCollection,
    private readonly pager: Pager,
    private readonly position: ScrollPosition,
    private readonly jumps: Jumps,
    private readonly signs: LoadingSigns,
  ) {}

  goOn(wasScrolled: boolean): void {
    this.isReading ||= wasScrolled;
    this.pager.goOn(this.dueEnds(), this.pager.mayAskAhead);
    this.showWaiting();
  }

  showWaiting(): void {
    const { isFetching, direction } = this.history;
    const isForOlder = isFetching && direction === MESSAGE_RENDER_DIRECTION.PREPEND;
    // Asked last: the page would be laid out for it, also before the first request of a chat could leave.
    const isWaitedFor = () => this.jumps.isUnderWay || this.position.endsWithin(0).includes('oldest');
    this.signs.followPaging(isForOlder && isWaitedFor());
  }

  /** One page comes at a time. None that the user turns away from may keep them waiting for the one that they come to. */
  private dueEnds(): End[] {
    const reached = this.position.endsWithin(0);
    if (!this.pager.mayAskAhead) return reached;
    const isForNewer = this.position.heading === 'newest' && !this.history.isNewReachToEnd;
    // New messages are there to be read on.
    const screens = this.isReading || isForNewer ? SCREENS_AHEAD.reading : SCREENS_AHEAD.lookingIn;
    const next = isForNewer ? 'newest' : 'oldest';
    const isNear = this.position.endsWithin(screens).includes(next);
    return isNear ? [next, ...reached] : reached;
  }
}
