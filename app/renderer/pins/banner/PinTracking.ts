import { MessagePinStore } from './MessagePinStore';
import { ShortPinList } from './ShortPinList';

/**
 * Moves the bar as pinned messages leave the history's view by its lower edge and come back. It goes by their times:
 * a fast scroll passes rows that are never drawn.
 */
export class PinTracking {
  /** The bar moves when a page of pins has come, and the view may be beyond those as well. */
  readonly stop = MessagePinStore.subscribe(
    ({ pinnedMessage }) => pinnedMessage,
    () => this.follow(),
  );
  private readonly list: ShortPinList;
  private edgeTime = Number.POSITIVE_INFINITY;
  /** How far the bar has been led. */
  private followedTime = Number.POSITIVE_INFINITY;

  constructor(roomId: string) {
    this.list = new ShortPinList(roomId);
  }

  /** `edgeTime` is that of the lowest message in sight. */
  see(edgeTime = this.edgeTime): void {
    this.edgeTime = edgeTime;
    this.follow();
  }

  private follow(): void {
    if (this.edgeTime === this.followedTime) return;
    const { entries, hasMore, roomId } = this.list;
    const last = entries.at(-1);
    if (!last) return;
    const countBelow = (time: number) => entries.findLastIndex(({ created }) => created > time) + 1;
    const [before, now] = [countBelow(this.followedTime), countBelow(this.edgeTime)];
    this.followedTime = hasMore ? Math.max(this.edgeTime, last.created - 1) : this.edgeTime;

    const showNext = now > before;
    const crossed = entries[showNext ? now - 1 : now];
    if (!crossed || now === before) return;
    MessagePinStore.getState().setTargetMessage(roomId, { messageId: crossed._id, showNext, isRecursive: false });
  }
}
