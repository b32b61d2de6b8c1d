import { isFirstMessageIdNewer } from '../../core/helpers';
import type { OpenChat } from '../OpenChat';
import { findPlace } from '../scrolling/places';
import type { ScrollPosition } from '../scrolling/ScrollPosition';
import type { Pager } from './Pager';

/** A target that is further off is asked for directly. */
const PAGES_ON_THE_WAY = 3;

type IsOver = () => boolean;
/** Whether the view got there; nothing if something else has ended the jump. */
type Arrival = Promise<boolean | undefined>;

/** Brings a message into view, with the pages that this takes. There is one jump at a time: a new one ends the old. */
export class Jumps {
  private current?: { isLoading: boolean; isDownward: boolean };

  constructor(
    private readonly chat: OpenChat,
    private readonly pager: Pager,
    private readonly position: ScrollPosition,
    private readonly onEnd: () => void,
  ) {}

  get isUnderWay(): boolean {
    return Boolean(this.current);
  }

  /** To a message, wherever the view may still stand. */
  get isLeaving(): boolean {
    return this.current?.isDownward === false;
  }

  /** `onFound` runs when the view starts to move. */
  toMessage(id: string, { block, behavior }: ScrollIntoViewOptions, onFound?: () => void): Arrival {
    const history = this.chat.collection;
    return this.jump(
      false,
      (isOver) => this.loadUntil(id, isOver),
      () => {
        const row: unknown = history.findMessageById(id);
        const place = findPlace(history, (piece) => piece === row);
        if (!place) return false;
        onFound?.();
        return this.position.goTo({ place, block }, behavior);
      },
    );
  }

  /** `newestId` is the newest message that the chat is known to have on the server. */
  toNewest(newestId: string | undefined): Arrival {
    return this.jump(
      true,
      (isOver) => this.loadNewest(newestId, isOver),
      // The echo of the message that began the jump ends its glide at once, at the bottom.
      async () => (await this.position.goTo({}, 'smooth')) || this.position.isAtBottom,
    );
  }

  cancel(): void {
    // Its page must not replace the history later, also when it was lost and is sent again.
    if (this.current?.isLoading) this.pager.abort();
    this.current = undefined;
  }

  private async jump(
    isDownward: boolean,
    load: (isOver: IsOver) => Promise<boolean>,
    move: () => Promise<boolean> | false,
  ): Arrival {
    this.cancel();
    const jump = { isLoading: true, isDownward };
    const isOver = () => this.current !== jump;
    this.current = jump;
    jump.isLoading = !(await load(isOver));
    const hasArrived = !jump.isLoading && !isOver() && (await move());
    if (isOver()) return undefined;
    this.cancel();
    this.onEnd();
    return hasArrived;
  }

  private async loadUntil(id: string, isOver: IsOver): Promise<boolean> {
    const { pager } = this;
    const history = this.chat.collection;
    for (let pages = 0; !history.findMessageById(id); pages++) {
      const [oldest, newest] = [String(history.oldestMessageId), String(history.newestMessageId)];
      const isNewer = isFirstMessageIdNewer(id, newest);
      const mayBeOlder = !history.isOldReachToEnd && !isFirstMessageIdNewer(id, oldest);
      const mayBeNewer = !history.isNewReachToEnd && !isFirstMessageIdNewer(newest, id);
      if (history.oldestMessageId && !mayBeOlder && !mayBeNewer) return false;
      if (pager.loadsBothWays && (pages === PAGES_ON_THE_WAY || !history.oldestMessageId)) return pager.around(id);
      const hasCome = await (mayBeOlder && !isNewer ? pager.older() : pager.newer('jump'));
      if (!hasCome || isOver() || !history.oldestMessageId) return false;
    }
    return true;
  }

  private async loadNewest(newestId: string | undefined, isOver: IsOver): Promise<boolean> {
    const { pager } = this;
    const history = this.chat.collection;
    const isFarFromNewest = () => !newestId || !history.findMessageById(newestId);
    for (let pages = 0; !pager.hasStarted || !history.isNewReachToEnd; pages++) {
      let page: Promise<boolean>;
      if (pages === PAGES_ON_THE_WAY && newestId && isFarFromNewest()) page = pager.around(newestId);
      // That message has gone, or none is known.
      else if (pages === PAGES_ON_THE_WAY + 1 && isFarFromNewest()) page = pager.first();
      else page = pager.newer();
      if (!(await page) || isOver()) return false;
    }
    return true;
  }
}
