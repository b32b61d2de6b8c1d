import type { DrawnRow, HistoryWindow, Reach } from './HistoryWindow';
import type { Piece, Place } from './places';

/** Under a zoom the offset never quite reaches the range. */
const EDGE_PX = 1;
/** The engine places a row no more exactly. */
const ROUNDING_PX = 0.5;
/** The height of the anchors at the two ends of the list. */
const ANCHOR_PX = 12;
/** Rows get their views that far beyond the view's edges, as the page finds time for it. */
const DRAW_WITHIN_PX = 1200;
/** About a row. */
const DRAW_STEP_PX = 60;
/** What drawing one takes on a usual machine: in a shorter moment it would hold up the next frame. */
const DRAWING_MS = 5;
const GLIDE_MS = 280;
/** A window that is hidden on the way paints no more frames. */
const GLIDE_LIMIT_MS = 2000;

/** A row and where in the view it shall stand; without a place, the end of the list. */
export interface Goal {
  place?: Place;
  block?: ScrollLogicalPosition;
  /** How far below the top of the view a row stands that shall be at its start. */
  top?: number;
}

/** A row in sight, with its edges counted from the top of the view. */
export interface SeenRow extends DrawnRow {
  top: number;
  bottom: number;
  isFirstOfBlock: boolean;
}

/** Of what is loaded. */
export type End = 'oldest' | 'newest';

interface Glide {
  /** How far the view still is from its goal. */
  distance: number;
  end(hasArrived: boolean): void;
}

interface Surroundings {
  list: HTMLElement;
  content: HTMLElement;
  rows: HistoryWindow;
  endsAtNewest(): boolean;
  /** After every change of what is in sight; `wasScrolled` when the user has made it. */
  onSettled(wasScrolled: boolean): void;
}

const BOTTOM: Goal = {};

const prefersNoMotion = () => document.hidden || matchMedia('(prefers-reduced-motion: reduce)').matches;

/**
 * The only one who sets the list's offset. It holds a goal until the user scrolls or rows are added, and else the
 * row in the middle of the view; at the newest message the goal is the bottom. Whatever changes size is made up for before paint.
 */
export class ScrollPosition {
  seen: SeenRow[] = [];
  viewHeight = 0;
  /** Where the user last turned to. A chat is opened to read on. */
  heading: End = 'newest';
  private goal?: Goal;
  private glide?: Glide;
  /** The row that the user was led to, until they go elsewhere. The end may be in view with it. */
  private lead?: Place;
  /** The offset as it was last seen or set: any other is the user's doing. */
  private offset = 0;
  /** The largest offset, when it last looked. */
  private range = 0;
  /** How far the rows that have views reach beyond the view's edges. Without end where there are no more. */
  private drawn: Reach = { above: 0, below: 0 };
  /** When it last drew. */
  private contentHeight = 0;
  private drawFrame = 0;
  private idleDraw = 0;
  private followFrame = 0;
  /** The user's own scrolling has not come to rest. */
  private isScrolling = false;
  /** How much of the rows lies above the list's beginning, out of reach, until the user's scrolling rests. */
  private slack = 0;
  /** Where in the window the view began when it last looked. */
  private upperEdge = 0;
  private readonly resizes = new ResizeObserver(() => this.handleResize());

  constructor(private readonly around: Surroundings) {
    around.list.addEventListener('scroll', this.handleScroll, { passive: true });
    around.list.addEventListener('scrollend', this.handleRest);
    this.resizes.observe(around.list);
    this.resizes.observe(around.content, { box: 'border-box' });
  }

  /** Also while it is on its way there. */
  get isAtBottom(): boolean {
    return this.goal === BOTTOM || this.distanceToBottom <= EDGE_PX;
  }

  /** When it last looked: a list that has left the page has no offset any more. */
  get wasAtBottom(): boolean {
    return this.goal === BOTTOM;
  }

  /** The ends that lie within so many screens of the view, the nearer one first. */
  endsWithin(screens: number): End[] {
    if (this.viewHeight === 0) return [];
    const distances = { oldest: this.distanceToTop, newest: this.distanceToBottom };
    const reach = Math.max(ANCHOR_PX, screens * this.viewHeight);
    const isNear = (end: End) => distances[end] <= reach;
    const ends: End[] = distances.oldest < distances.newest ? ['oldest', 'newest'] : ['newest', 'oldest'];
    return ends.filter(isNear);
  }

  /** The rows of which a tenth shows, or which fill half the view. */
  piecesInSight(): Piece[] {
    const shows = ({ top, bottom }: SeenRow) =>
      Math.min(bottom, this.viewHeight) - Math.max(top, 0) >= Math.min((bottom - top) / 10, this.viewHeight / 2);
    return this.seen.filter(shows).map(({ piece }) => piece);
  }

  /** A row that begins at the top of the view, or above it, has been reached, however far down it goes. */
  isBelowView(place: Place): boolean {
    const { list, rows } = this.around;
    const box = rows.elementAt(place)?.getBoundingClientRect();
    if (!box) return rows.offsetOf(place) > this.distanceToTop;
    const view = list.getBoundingClientRect();
    return box.bottom > view.bottom && box.top > view.top + EDGE_PX;
  }

  /** Answers whether it got there: the user's own scrolling, or another goal, ends the way. */
  goTo(goal: Goal, behavior: ScrollBehavior = 'instant'): Promise<boolean> {
    this.followUser();
    this.glide?.end(false);
    const distance = behavior === 'smooth' && !prefersNoMotion() ? this.distanceFrom(goal) : 0;
    this.goal = goal.place ? goal : BOTTOM;
    this.lead = goal.place;
    const arrival = Math.abs(distance) > EDGE_PX ? this.startGlide(distance) : Promise.resolve(true);
    this.redraw();
    return arrival;
  }

  /** For a key. The engine's way leads over rows that have no view yet, to where the end was before they had one. */
  goToEnd(end: End): void {
    const { rows, onSettled } = this.around;
    this.heading = end;
    void this.goTo(end === 'oldest' ? { place: rows.beginning, top: ANCHOR_PX } : BOTTOM, 'smooth');
    onSettled(true);
  }

  /** Goes to the end for a new row. Those that come behind it within a frame are drawn together. */
  followNewest(): void {
    if (this.followFrame && !this.glide) {
      this.goal = BOTTOM;
      this.redrawSoon();
    } else {
      this.followFrame ||= requestAnimationFrame(() => {
        this.followFrame = 0;
      });
      void this.goTo(BOTTOM);
    }
  }

  /** Rows are about to be added, and must not pull the view along. */
  letGo(): void {
    if (!this.glide) this.goal = undefined;
  }

  /** Brings the page in line with the history. What isn't about to come into sight waits for a moment without other work. */
  redraw(wasScrolled = false): void {
    const isUsersMove = this.followUser();
    this.draw(this.glide ? DRAW_WITHIN_PX : this.around.list.clientHeight / 2);
    this.around.onSettled(wasScrolled || isUsersMove);
    this.drawOn();
  }

  redrawSoon(): void {
    cancelAnimationFrame(this.drawFrame);
    this.drawFrame = requestAnimationFrame(() => this.redraw());
  }

  stop(): void {
    this.glide?.end(false);
    this.around.list.removeEventListener('scroll', this.handleScroll);
    this.around.list.removeEventListener('scrollend', this.handleRest);
    this.resizes.disconnect();
    cancelAnimationFrame(this.drawFrame);
    cancelIdleCallback(this.idleDraw);
  }

  /** How far beyond the view's edges the rows begin that have no view yet. */
  private get undrawnAt(): number {
    return Math.min(this.drawn.above, this.drawn.below);
  }

  private get distanceToTop(): number {
    return this.offset + this.slack;
  }

  private get distanceToBottom(): number {
    return this.range - this.offset;
  }

  private readonly handleScroll = (): void => {
    const isUsersMove = this.followUser();
    if (this.undrawnAt < this.viewHeight / 2) {
      this.redraw(true);
    } else if (isUsersMove) {
      this.settle(true);
      this.drawOn();
    }
  };

  /** Answers whether any row got a view. */
  private draw(reach: number): boolean {
    const { rows, list, content } = this.around;
    // Its row has been deleted. Without one, the window would be drawn for the beginning of the day.
    if (this.goal?.place?.some((piece) => !piece.collection)) this.goal = undefined;
    cancelAnimationFrame(this.drawFrame);
    let [hasDrawn, isShort] = [false, true];
    while (isShort) {
      rows.measure(content.offsetHeight !== this.contentHeight);
      const isDrawing = rows.draw(this.viewTop(), list.clientHeight, reach);
      this.contentHeight = content.offsetHeight;
      this.place();
      hasDrawn ||= isDrawing;
      // They were taken for higher than they are, and leave a part of the view empty.
      isShort = isDrawing && this.undrawnAt < 0;
    }
    return hasDrawn;
  }

  private drawOn(): void {
    if (this.undrawnAt >= DRAW_WITHIN_PX) return;
    this.idleDraw ||= requestIdleCallback((moment) => {
      this.idleDraw = 0;
      if (moment.timeRemaining() < DRAWING_MS && this.undrawnAt > this.viewHeight) return this.drawOn();
      const isUsersMove = this.followUser();
      const reach = Math.min(this.undrawnAt + DRAW_STEP_PX, DRAW_WITHIN_PX);
      const hasDrawn = this.draw(Math.max(reach, this.viewHeight / 2));
      if (hasDrawn) this.drawOn();
      // What comes beyond the edges changes nothing in sight. Only the last one may have brought an end of the list nearer.
      if (isUsersMove || !this.idleDraw) this.around.onSettled(isUsersMove);
    });
  }

  private readonly handleRest = (): void => {
    // The last step of a scroll by key comes after the event that tells of it.
    const isUsersMove = this.followUser();
    this.isScrolling = false;
    if (this.slack || isUsersMove) this.settle(isUsersMove);
  };

  private handleResize(): void {
    const { list, content } = this.around;
    // What it has drawn itself.
    if (content.offsetHeight === this.contentHeight && list.clientHeight === this.viewHeight) return;
    this.settle(this.followUser());
    // Not from here: an observer that changes the size of what it observes is an error of the page.
    this.redrawSoon();
  }

  private followUser(): boolean {
    const { scrollTop, scrollHeight, clientHeight } = this.around.list;
    const moved = scrollTop - this.offset;
    this.range = scrollHeight - clientHeight;
    const isAtEnd = this.range - scrollTop <= EDGE_PX;
    // A list that has shrunk pulls the offset along by itself.
    if (moved === 0 || (moved < 0 && (isAtEnd || this.wasPulledBy(moved)))) return false;
    this.glide?.end(false);
    this.isScrolling = true;
    this.goal = isAtEnd && this.around.endsAtNewest() ? BOTTOM : undefined;
    this.lead = undefined;
    this.heading = moved < 0 ? 'oldest' : 'newest';
    this.offset = scrollTop;
    this.drawn = { above: this.drawn.above + moved, below: this.drawn.below - moved };
    for (const row of this.seen) [row.top, row.bottom] = [row.top - moved, row.bottom - moved];
    return true;
  }

  /** A view that grows at the bottom pulls the offset along. A row may have grown since, and taken the bottom farther down. */
  private wasPulledBy(moved: number): boolean {
    const grownBy = this.around.list.clientHeight - this.viewHeight;
    return this.goal === BOTTOM && grownBy > 0 && Math.abs(moved + grownBy) <= EDGE_PX;
  }

  private settle(wasScrolled: boolean): void {
    this.place();
    this.around.onSettled(wasScrolled);
  }

  private place(): void {
    const { list, content, endsAtNewest } = this.around;
    this.range = list.scrollHeight - list.clientHeight;
    this.followUpperEdge();
    this.keepLead();
    const wanted = this.wantedOffset() ?? list.scrollTop;
    const slide = this.slideTo(wanted);
    if (slide === undefined) this.moveTo(wanted);
    // Before the rows are moved: whoever reads the page after that has it laid out once more.
    this.look(slide);
    if (slide) content.style.marginTop = `${-this.slack}px`;
    if (!this.glide && this.distanceToBottom <= EDGE_PX && endsAtNewest()) this.goal = BOTTOM;
  }

  /** Any write of the offset, even of the same, would end a wheel's own smooth scrolling: meanwhile it's the rows that move. */
  private slideTo(wanted: number): number | undefined {
    const { scrollTop, clientHeight } = this.around.list;
    const hasRoom = Math.min(wanted, wanted + this.slack, scrollTop) > clientHeight;
    if (!this.isScrolling || this.goal || !hasRoom) return undefined;
    const move = wanted - scrollTop;
    if (Math.abs(move) <= ROUNDING_PX) return 0;
    this.slack += move;
    return move;
  }

  private moveTo(wanted: number): void {
    const { list, content } = this.around;
    const isThere = Math.abs(wanted - list.scrollTop) <= (this.goal === BOTTOM ? EDGE_PX : ROUNDING_PX);
    if (isThere && !this.slack) return;
    const offset = wanted + this.slack;
    if (this.slack) content.style.marginTop = '';
    this.slack = 0;
    if (offset !== list.scrollTop) list.scrollTop = offset;
  }

  /** A bar that comes or goes above the list covers or uncovers rows; it does not push them. */
  private followUpperEdge(): void {
    const { top, height } = this.around.list.getBoundingClientRect();
    const moved = top - this.upperEdge;
    if (!moved || !height || this.seen.length === 0) return;
    if (this.goal?.block === 'center') this.letGo();
    for (const row of this.seen) [row.top, row.bottom] = [row.top - moved, row.bottom - moved];
  }

  /** A preview that comes late may push the first new message out of a view that holds the end: it would be missed. */
  private keepLead(): void {
    const { lead, goal } = this;
    const row = lead && goal === BOTTOM && this.seen.find(({ piece }) => piece === lead.at(-1));
    // A view that has shrunk, as when a long answer is written, shows the end all the same.
    if (!row || row.top < -EDGE_PX || this.around.list.clientHeight < this.viewHeight) return;
    if ((this.offsetAt({ place: lead }) ?? this.range) < this.range) this.goal = { place: lead };
  }

  private wantedOffset(): number | undefined {
    const atGoal = this.goal && this.offsetAt(this.goal);
    if (atGoal !== undefined) return atGoal + (this.glide?.distance ?? 0);
    const row = this.heldRow();
    // Who has leapt out of sight of it stands where the list is.
    if (!row || row.bottom < 0 || row.top > this.viewHeight) return undefined;
    const { list } = this.around;
    const { top, bottom } = row.el.getBoundingClientRect();
    // The first row of a block bears the sender's name. When that comes or goes, it is the text that must stay.
    const shift = row.isFirstOfBlock === !row.el.previousElementSibling ? top - row.top : bottom - row.bottom;
    return list.scrollTop + shift - list.getBoundingClientRect().top;
  }

  /**
   * The row in the middle of the view. Whichever other one gets its preview or goes, it moves no more than the few rows
   * between itself and the nearer edge. The first row in sight would not do: it may have just come, and push all others.
   */
  private heldRow(): SeenRow | undefined {
    const middle = this.viewHeight / 2;
    const distanceOf = ({ top, bottom }: SeenRow) => Math.max(top - middle, middle - bottom, 0);
    const there = this.seen.filter(({ el, piece }) => el.isConnected && piece.collection);
    return there.toSorted((one, other) => distanceOf(one) - distanceOf(other))[0];
  }

  /** Nothing while the goal has no view. */
  private offsetAt({ place, block = 'start', top = 0 }: Goal): number | undefined {
    const { list, rows } = this.around;
    if (!place) return this.range;
    const box = rows.elementAt(place)?.getBoundingClientRect();
    if (!box) return undefined;
    const room = Math.max(0, list.clientHeight - box.height);
    const now = box.top - list.getBoundingClientRect().top;
    const wanted = { start: top, center: room / 2, end: room, nearest: Math.min(Math.max(now, 0), room) }[block];
    return Math.min(Math.max(list.scrollTop + now - wanted, 0), this.range);
  }

  /** The top of the view among the window's offsets, which know of rows that the page does not hold yet. */
  private viewTop(): number {
    const { rows, list } = this.around;
    if (this.goal) return rows.offsetOf(this.goal.place) - list.clientHeight / (this.goal.place ? 2 : 1);
    const row = this.heldRow();
    return row ? rows.offsetOf(row.place) - row.top : this.distanceToTop;
  }

  /** A long way is cut short: only its last stretch is worth showing, and only that has rows. */
  private distanceFrom(goal: Goal): number {
    const { list, rows } = this.around;
    const wanted = this.offsetAt(goal);
    const distance = wanted === undefined ? this.distanceToTop - rows.offsetOf(goal.place) : list.scrollTop - wanted;
    return Math.sign(distance) * Math.min(Math.abs(distance), DRAW_WITHIN_PX * 0.75);
  }

  private startGlide(distance: number): Promise<boolean> {
    return new Promise((resolve) => {
      const start = performance.now();
      const step = () => {
        if (this.followUser()) return this.settle(true);
        const left = 1 - (performance.now() - start) / GLIDE_MS;
        glide.distance = distance * left ** 3;
        if (left > 0) frame = requestAnimationFrame(step);
        else glide.end(true);
        this.settle(false);
      };
      let frame = requestAnimationFrame(step);
      const limit = setTimeout(step, GLIDE_LIMIT_MS);
      const glide: Glide = {
        distance,
        end: (hasArrived) => {
          cancelAnimationFrame(frame);
          clearTimeout(limit);
          this.glide = undefined;
          resolve(hasArrived);
        },
      };
      this.glide = glide;
    });
  }

  /** `slide` is how far all rows are about to go up. */
  private look(slide = 0): void {
    const { list, rows } = this.around;
    const view = list.getBoundingClientRect();
    const before = new Map(this.seen.map((row) => [row.el, row.top]));
    this.viewHeight = list.clientHeight;
    this.offset = list.scrollTop;
    this.range = list.scrollHeight - list.clientHeight - slide;
    this.upperEdge = view.top;
    this.seen = [];
    for (const { piece, place, el } of rows.rows()) {
      const box = el.getBoundingClientRect();
      const now = box.top - view.top - slide;
      if (now >= view.height) break;
      if (now + box.height <= 0) continue;
      // The engine rounds an offset. Keeping the row's former place lets no such errors add up.
      const former = before.get(el) ?? Number.NaN;
      const top = Math.abs(now - former) < 1 ? former : now;
      this.seen.push({ piece, place, el, top, bottom: top + box.height, isFirstOfBlock: !el.previousElementSibling });
    }
    this.drawn = rows.reachBeyond(view.top + slide, view.bottom + slide);
  }
}
