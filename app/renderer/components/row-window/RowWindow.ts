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
  /** The row that has slid away from the mouse, and where in the view it still feels a press. */
  private held?: { item: Item; topPx: number };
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
    const formerTop = this.top;
    const aimed = this.places.find(({ item }) => this.rows.get(item)?.el.matches(':hover'));
    const shiftPx = this.top > 0 ? this.shiftOfView() * this.rowHeightPx : 0;
    this.list.style.height = `${this.order.length * this.rowHeightPx}px`;
    if (shiftPx !== 0) {
      this.scroller.scrollTop += shiftPx;
      this.top = this.scroller.scrollTop;
    }
    if (aimed) this.hold(aimed.item, aimed.index * this.rowHeightPx - formerTop);
    this.draw();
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
    if (scrollTop !== this.top) this.letGo();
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

  /** The user has aimed at this row, and would open the one that has come in its place. */
  private hold(item: Item, topPx: number): void {
    const index = this.order.indexOf(item);
    if (index < 0 || index * this.rowHeightPx - this.top === topPx) return;
    // One that slides on is still meant where the mouse has found it.
    if (this.held?.item !== item) {
      this.letGo();
      this.held = { item, topPx };
    }
    this.awaitSight();
  }

  private awaitSight(): void {
    clearTimeout(this.untilSeen);
    this.untilSeen = window.setTimeout(() => {
      // A press that ends on another row than it has begun on is no click.
      if (this.held && this.rows.get(this.held.item)?.el.matches(':active')) {
        this.awaitSight();
        return;
      }
      this.letGo();
      this.draw();
    }, UNSEEN_MS);
  }

  private letGo(): void {
    if (this.held) this.rows.get(this.held.item)?.el.removeAttribute('data-held');
    this.held = undefined;
  }

  /** From however far away it feels the press: it is drawn next to the others, out of sight. Answers the first row's place. */
  private addHeld(items: Item[], start: number): number {
    const index = this.held ? this.order.indexOf(this.held.item) : -1;
    if (!this.held || index < 0 || items.includes(this.held.item)) return start;
    if (index > start) items.push(this.held.item);
    else items.unshift(this.held.item);
    return index > start ? start : start - 1;
  }

  private placeHeld(items: Item[], start: number): void {
    const row = this.held && this.rows.get(this.held.item)?.el;
    if (!this.held || !row) return;
    const offsetPx = this.held.topPx + this.top - (start + items.indexOf(this.held.item)) * this.rowHeightPx;
    row.toggleAttribute('data-held', offsetPx !== 0);
    row.style.setProperty('--held-offset', `${offsetPx}px`);
  }

  private draw(): void {
    const firstInSight = Math.floor(this.top / this.rowHeightPx);
    const firstDrawn = Math.max(0, firstInSight - this.spareRows);
    const items = this.order.slice(firstDrawn, Math.ceil((this.top + this.height) / this.rowHeightPx) + this.spareRows);
    if (items.length > 0) this.firstPaint ??= requestAnimationFrame(() => this.drawSpareRows());
    const inSight = items.slice(firstInSight - firstDrawn);
    this.places = inSight.map((item, offset) => ({ item, index: firstInSight + offset }));
    const start = this.addHeld(items, firstDrawn);

    const focused = this.list.contains(document.activeElement) ? (document.activeElement as HTMLElement) : undefined;
    this.dropRowsOutside(new Set(items));
    this.list.style.paddingTop = `${start * this.rowHeightPx}px`;
    const tabStop = this.cursor && items.includes(this.cursor) ? this.cursor : inSight[0];
    let next = this.list.firstElementChild;
    for (const item of items) {
      const { el } = this.rows.get(item) ?? this.addRow(item);
      if (el === next) next = el.nextElementSibling;
      else this.list.insertBefore(el, next);
      if (el.tabIndex !== (item === tabStop ? 0 : -1)) el.tabIndex = item === tabStop ? 0 : -1;
    }
    this.placeHeld(items, start);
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
