import { takeFocus } from '../focus';

/** As ".contacts-list__item" has it. */
const USUAL_ROW_HEIGHT_PX = 68;
const SPARE_ROWS = 5;
/** Nobody takes in sooner that another row has slid under the mouse. */
const UNSEEN_MS = 300;

export interface Row {
  el: HTMLElement;
  render(): unknown;
  remove(): unknown;
}

interface Place<Item> {
  item: Item;
  index: number;
}

/** The rows in sight, and how far the view was scrolled. */
interface Sight<Item> {
  places: Place<Item>[];
  top: number;
}

export interface Order<Item> {
  readonly length: number;
  slice(start: number, end: number): Item[];
  indexOf(item: Item): number;
  /** For an order that outlives its view: where the next one begins. */
  topPx?: number;
}

/**
 * Draws the rows near the view, and owns the scroll position. It reads sizes only when they change, so that an event
 * costs no layout. What a user who has scrolled looks at stays in its place, whatever comes or moves above it.
 */
export class RowWindow<Item> {
  private readonly rows = new Map<Item, Row>();
  private readonly observer: ResizeObserver;
  private top: number;
  private isLaidOut = false;
  private height = window.innerHeight;
  /** None until the first rows have been painted, for which the user waits. */
  private spareRows = 0;
  private firstPaint?: number;
  /** The rows in sight, as of the last drawing. */
  private places: Place<Item>[] = [];
  /** The row that Tab reaches. */
  private cursor?: Item;
  /** Where one has aimed, if rows have slid since: there, each still feels a press. */
  private seen?: Sight<Item>;
  /** What has been drawn since then. */
  private unseen: (Sight<Item> & { seenAtMs: number })[] = [];
  private untilSeen?: number;

  constructor(
    private readonly scroller: HTMLElement,
    private readonly list: HTMLElement,
    private readonly order: Order<Item>,
    private readonly createRow: (item: Item) => Row,
    private readonly onEndInSight: () => void,
    private readonly rowHeightPx = USUAL_ROW_HEIGHT_PX,
  ) {
    this.top = order.topPx ?? 0;
    this.observer = new ResizeObserver(() => this.measure());
    this.observer.observe(scroller);
    scroller.addEventListener('scroll', () => this.measure(), { passive: true });
    scroller.addEventListener('keydown', (event) => this.handleKey(event));
    list.addEventListener('focusin', ({ target }) => this.moveCursorTo(target as Node));
  }

  get isEndInSight(): boolean {
    return this.top + this.height >= (this.order.length - SPARE_ROWS) * this.rowHeightPx;
  }

  /** After the order has changed. */
  update(): void {
    const former = { places: this.places, top: this.top };
    const shiftPx = this.top > 0 ? this.shiftOfView() * this.rowHeightPx : 0;
    this.list.style.height = `${this.order.length * this.rowHeightPx}px`;
    if (shiftPx !== 0) {
      this.scroller.scrollTop += shiftPx;
      this.top = this.scroller.scrollTop;
    }
    // The first rows come where nobody has aimed at others.
    if (former.places.length > 0) this.seen ??= former;
    this.draw();
    if (!this.seen) return;
    this.unseen.push({ places: this.places, top: this.top, seenAtMs: performance.now() + UNSEEN_MS });
    this.untilSeen ??= this.awaitSight();
  }

  bringIntoSight(index: number): void {
    const rowTop = index * this.rowHeightPx;
    this.scroller.scrollTop = Math.min(rowTop, Math.max(this.top, rowTop + this.rowHeightPx - this.height));
    this.measure();
  }

  renderRows(): void {
    for (const row of this.rows.values()) row.render();
  }

  remove(): void {
    cancelAnimationFrame(this.firstPaint ?? 0);
    clearTimeout(this.untilSeen);
    this.observer.disconnect();
    if (this.order.topPx !== undefined) this.order.topPx = this.top;
    for (const row of this.rows.values()) row.remove();
    this.rows.clear();
  }

  private measure(): void {
    if (!this.isLaidOut && this.top > 0) this.scroller.scrollTop = this.top;
    this.isLaidOut = true;
    const { scrollTop } = this.scroller;
    // Whoever scrolls aims anew.
    if (scrollTop !== this.top) this.aimAnew();
    this.top = scrollTop;
    this.height = this.scroller.clientHeight;
    this.draw();
    if (this.isEndInSight) this.onEndInSight();
  }

  /** In rows. The middle one of three: one of them may be the very row that has left. */
  private shiftOfView(): number {
    const shifts = this.places.slice(0, 3).flatMap(({ item, index }) => {
      const now = this.order.indexOf(item);
      return now < 0 ? [] : [now - index];
    });
    return shifts.sort((one, other) => one - other)[shifts.length >> 1] ?? 0;
  }

  private awaitSight(delayMs = UNSEEN_MS): number {
    return window.setTimeout(() => {
      // A press that ends on another row than it has begun on is no click.
      if (this.list.querySelector(':active')) {
        this.untilSeen = this.awaitSight();
        return;
      }
      while (this.unseen[0] && this.unseen[0].seenAtMs <= performance.now()) this.seen = this.unseen.shift();
      const [next] = this.unseen;
      this.untilSeen = next && this.awaitSight(next.seenAtMs - performance.now());
      if (!next) this.seen = undefined;
      this.draw();
    }, delayMs);
  }

  private aimAnew(): void {
    clearTimeout(this.untilSeen);
    this.untilSeen = undefined;
    this.seen = undefined;
    this.unseen = [];
  }

  /** From however far away they feel a press: they are drawn next to the others, out of sight. Answers the first row's place. */
  private addFarRows(items: Item[], start: number): number {
    const drawn = new Set(items);
    const far = (this.seen?.places ?? [])
      .filter(({ item }) => !drawn.has(item))
      .map(({ item }) => ({ item, index: this.order.indexOf(item) }));
    const above = far.filter(({ index }) => index >= 0 && index < start);
    items.unshift(...above.map(({ item }) => item));
    items.push(...far.filter(({ index }) => index > start).map(({ item }) => item));
    return start - above.length;
  }

  /** Each where it was seen. */
  private feelPresses(items: Item[], start: number): void {
    const { places, top } = this.seen ?? { places: [], top: 0 };
    const seenTops = new Map(places.map(({ item, index }) => [item, index * this.rowHeightPx - top]));
    for (const [offset, item] of items.entries()) {
      const row = this.rows.get(item)?.el;
      const drawnTop = (start + offset) * this.rowHeightPx - this.top;
      const offsetPx = Math.round((seenTops.get(item) ?? drawnTop) - drawnTop);
      row?.toggleAttribute('data-held', offsetPx !== 0);
      if (offsetPx !== 0) row?.style.setProperty('--held-offset', `${offsetPx}px`);
    }
  }

  private draw(): void {
    const firstInSight = Math.floor(this.top / this.rowHeightPx);
    const firstDrawn = Math.max(0, firstInSight - this.spareRows);
    const items = this.order.slice(firstDrawn, Math.ceil((this.top + this.height) / this.rowHeightPx) + this.spareRows);
    if (items.length > 0) this.firstPaint ??= requestAnimationFrame(() => this.drawSpareRows());
    const inSight = items.slice(firstInSight - firstDrawn);
    this.places = inSight.map((item, offset) => ({ item, index: firstInSight + offset }));
    const start = this.addFarRows(items, firstDrawn);

    const focused = this.list.contains(document.activeElement) ? (document.activeElement as HTMLElement) : undefined;
    this.dropRowsOutside(new Set(items));
    this.list.style.paddingTop = `${start * this.rowHeightPx}px`;
    const tabStop = this.cursor && items.includes(this.cursor) ? this.cursor : inSight[0];
    let next = this.list.firstElementChild;
    for (const item of items) {
      const { el } = this.rows.get(item) ?? this.addRow(item);
      // A row that is moved loses its press, so the others make way.
      if (next && el !== next && el.matches(':active')) {
        const drawn = [...this.list.children];
        el.after(...drawn.slice(drawn.indexOf(next), drawn.indexOf(el)));
        next = el;
      }
      if (el === next) next = el.nextElementSibling;
      else this.list.insertBefore(el, next);
      if (el.tabIndex !== (item === tabStop ? 0 : -1)) el.tabIndex = item === tabStop ? 0 : -1;
    }
    this.feelPresses(items, start);
    // A row that was moved or dropped has lost the focus, and the keys must go on working.
    if (focused && focused !== document.activeElement)
      takeFocus(focused.isConnected ? focused : this.scroller, { preventScroll: true });
  }

  /** In the frame after the first rows. */
  private drawSpareRows(): void {
    this.firstPaint = requestAnimationFrame(() => {
      this.spareRows = SPARE_ROWS;
      this.draw();
    });
  }

  private addRow(item: Item): Row {
    const row = this.createRow(item);
    this.rows.set(item, row);
    row.el.tabIndex = -1;
    row.render();
    return row;
  }

  private dropRowsOutside(items: Set<Item>): void {
    for (const [item, row] of this.rows) {
      if (items.has(item)) continue;
      this.rows.delete(item);
      row.remove();
    }
  }

  private moveCursorTo(target: Node): void {
    for (const [item, { el }] of this.rows) {
      el.tabIndex = el.contains(target) ? 0 : -1;
      if (el.tabIndex === 0) this.cursor = item;
    }
  }

  private handleKey(event: KeyboardEvent): void {
    const from = this.cursor ? this.order.indexOf(this.cursor) : -1;
    const [page, last] = [Math.floor(this.height / this.rowHeightPx), this.order.length - 1];
    const steps = { ArrowUp: -1, ArrowDown: 1, PageUp: -page, PageDown: page, Home: -last, End: last + 1 };
    if (!Object.hasOwn(steps, event.key) || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    const index = Math.max(0, Math.min(last, from + steps[event.key as keyof typeof steps]));
    this.bringIntoSight(index);
    const [item] = this.order.slice(index, index + 1);
    if (item) takeFocus(this.rows.get(item)?.el, { preventScroll: true });
  }
}
