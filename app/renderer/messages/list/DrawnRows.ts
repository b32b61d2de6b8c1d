import { defaultRangeExtractor, type Range, type Virtualizer } from '@tanstack/react-virtual';
import { flushSync } from 'react-dom';

/** Beyond each edge of the view, once there was time for them. */
export const OVERSCAN_ROWS = 20;
/** About half a view: they may come into sight with the next frame. */
const URGENT_ROWS = 5;
/** A row that has to leave waits for the next one that comes: the page is laid out once for both. */
const SPARE_ROWS = 5;
/** Time enough for one more row before the next frame. */
const ROW_MS = 8;

/** The rows that a list holds in the page. Those beyond the edges come one by one, in moments without other work. */
export class DrawnRows {
  private list?: Virtualizer<HTMLDivElement, Element>;
  private frame = 0;
  private idleDraw = 0;
  /** The row whose turn it is. */
  private next?: unknown;

  constructor(private readonly redraw: () => void) {}

  /** What is there stays, unless the view has moved far away from it. */
  readonly choose = (range: Range): number[] => {
    const { startIndex, endIndex, count } = range;
    const reach = OVERSCAN_ROWS + (this.next === undefined ? SPARE_ROWS : 0);
    const [top, bottom] = [Math.max(startIndex - reach, 0), Math.min(endIndex + reach, count - 1)];
    let first = Math.max(startIndex - URGENT_ROWS, 0);
    let last = Math.min(endIndex + URGENT_ROWS, count - 1);
    // One that has come between two others is drawn along with them.
    while (first > top && (this.isDrawn(first - 1) || this.isDrawn(first - 2))) first--;
    while (last < bottom && (this.isDrawn(last + 1) || this.isDrawn(last + 2))) last++;
    return defaultRangeExtractor({ startIndex: first, endIndex: last, count, overscan: 0 });
  };

  /** After each drawing. */
  drawOn(list: Virtualizer<HTMLDivElement, Element>): void {
    this.list = list;
    if (this.findNext() !== undefined) this.drawSoon();
  }

  stop(): void {
    cancelAnimationFrame(this.frame);
    cancelIdleCallback(this.idleDraw);
    [this.frame, this.idleDraw] = [0, 0];
  }

  private drawSoon(): void {
    if (this.frame) return;
    this.idleDraw ||= requestIdleCallback((deadline) => {
      this.idleDraw = 0;
      do {
        if (this.isBehind()) return this.waitForScroll();
        this.next = this.findNext();
        if (this.next === undefined) return;
        flushSync(this.redraw);
        this.next = undefined;
      } while (deadline.timeRemaining() > ROW_MS);
    });
  }

  /** It hears of a scroll with the next frame. Until then it would make up for a new row's height from the wrong place. */
  private isBehind(): boolean {
    const { scrollElement, scrollOffset } = this.list ?? {};
    return Math.abs((scrollElement?.scrollTop ?? 0) - (scrollOffset ?? 0)) > 1;
  }

  private waitForScroll(): void {
    this.frame = requestAnimationFrame(() => {
      this.frame = 0;
      this.drawSoon();
    });
  }

  private isDrawn(index: number): boolean {
    const { list } = this;
    if (!list || index < 0 || index >= list.options.count) return false;
    const key = list.options.getItemKey(index);
    return key === this.next || list.elementsCache.has(key);
  }

  /** On the side where fewer are left to scroll to. */
  private findNext(): unknown {
    const range = this.list?.calculateRange();
    const rows = this.list?.getVirtualIndexes() ?? [];
    const [first, last] = [rows[0], rows.at(-1)];
    if (!this.list || !range || first === undefined || last === undefined) return undefined;
    const { count, getItemKey } = this.list.options;
    const [above, below] = [range.startIndex - first, last - range.endIndex];
    const isOwedAbove = first > 0 && above < OVERSCAN_ROWS;
    const isOwedBelow = last < count - 1 && below < OVERSCAN_ROWS;
    if (isOwedAbove && (above <= below || !isOwedBelow)) return getItemKey(first - 1);
    return isOwedBelow ? getItemKey(last + 1) : undefined;
  }
}
