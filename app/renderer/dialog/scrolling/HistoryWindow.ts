import { doInSlices } from '../../core/helpers';
import { attempt } from '../../core/logging';
import type { MessagesCollection } from '../../records/messages';
import { daysOf, type Piece, type Place, piecesOf } from './places';

/** Beyond each edge of the view. */
const KEEP_WITHIN_PX = 1800;
/** Until it has been drawn once. */
const GUESSED_ROW_PX = 48;
const GUESSED_FRAME_PX = 8;
/** Of an enciphered text, with some 70 letters on a line. Else a page of very long ones would be drawn at once. */
const DIGITS_PER_PX = 12;

export interface PieceView {
  el: HTMLElement;
  /** Of a day or a sender's block: the element for its pieces, which is the window's to fill and pad. */
  holder?: HTMLElement;
  /** Closes what it has opened over the page. */
  leave?(): void;
  remove(): unknown;
}

export interface DrawnRow {
  piece: Piece;
  place: Place;
  el: HTMLElement;
}

/** Without end where no more rows follow. */
export interface Reach {
  above: number;
  below: number;
}

interface Level {
  place: Place;
  holder?: HTMLElement;
  /** In the order of the page. */
  drawn: Map<Piece, Drawn>;
}

type Drawn = Level & DrawnRow & { view?: PieceView; isMeasured?: boolean };

function guessHeight(piece: Piece): number {
  if (piecesOf(piece)) return GUESSED_FRAME_PX;
  return Math.max(GUESSED_ROW_PX, String(piece.get('message') ?? '').length / DIGITS_PER_PX);
}

/**
 * Gives views only to the stretch of a history near the view. All else is padding of the height that it had, so
 * that scrolling, a new message and closing cost the same however much is loaded.
 *
 * Its offsets are sums of remembered heights: good for choosing what to draw, not for placing a row to the pixel.
 */
export class HistoryWindow {
  private readonly root: Level;
  /** Of a row, all of it; of a day or a block, what it adds to its pieces. */
  private readonly ownHeights = new WeakMap<Piece, number>();
  /** Of the days and blocks without a view. */
  private readonly wholeHeights = new WeakMap<Piece, number>();
  /** On which sides of what it has drawn there are more rows. */
  private lacks = { above: false, below: false };
  private hasDrawn = false;

  constructor(
    holder: HTMLElement,
    private readonly history: MessagesCollection,
    private readonly drawPiece: (piece: Piece) => PieceView,
    private readonly onPieceGone: (piece: Piece) => void,
  ) {
    this.root = { place: [], holder, drawn: new Map() };
  }

  get beginning(): Place {
    return daysOf(this.history).slice(0, 1);
  }

  /** From top to bottom. */
  *rows(level = this.root): Generator<DrawnRow> {
    for (const drawn of level.drawn.values()) {
      if (drawn.holder) yield* this.rows(drawn);
      else if (drawn.el.isConnected) yield drawn;
    }
  }

  elementAt(place: Place): HTMLElement | undefined {
    let level: Drawn | undefined;
    for (const piece of place) {
      level = (level ?? this.root).drawn.get(piece);
      if (!level) return undefined;
    }
    return level?.el.isConnected ? level.el : undefined;
  }

  /** Only reads the page. Call it before the offsets are asked for, and anew for all when something has changed its size. */
  measure(hasChanged: boolean, level = this.root): void {
    for (const drawn of level.drawn.values()) {
      if (!drawn.el.isConnected) continue;
      if (hasChanged || !drawn.isMeasured) {
        const inner = drawn.holder?.getBoundingClientRect().height ?? 0;
        this.ownHeights.set(drawn.piece, drawn.el.getBoundingClientRect().height - inner);
        drawn.isMeasured = true;
      }
      this.measure(hasChanged, drawn);
    }
  }

  /** Without a place, that of the end. */
  offsetOf(place: Place = []): number {
    // What has come or gone in them since they had a view must count, or the row would lie outside its own day.
    for (const piece of place) this.wholeHeights.delete(piece);
    let [offset, pieces, level]: [number, Piece[], Level | undefined] = [0, daysOf(this.history), this.root];
    if (place.length === 0) return this.sum(pieces, level);
    for (const piece of place) {
      offset += this.sum(pieces.slice(0, Math.max(0, pieces.indexOf(piece))), level);
      const inner = piecesOf(piece);
      if (inner) offset += this.ownHeight(piece);
      [pieces, level] = [inner ?? [], level?.drawn.get(piece)];
    }
    return offset;
  }

  /**
   * Only writes to the page. Draws one stretch: what lies within the reach of the view, and what it has drawn next to that
   * before. Answers whether any row got a view.
   */
  draw(viewTop: number, viewHeight: number, reach: number): boolean {
    const viewBottom = viewTop + viewHeight;
    let [from, to] = [viewTop - reach, viewBottom + reach];
    const drawn = [...this.rows()].filter(({ piece }) => piece.collection);
    const [first, last] = [drawn[0], drawn.at(-1)];
    if (first && last) {
      // Within its outer rows, so that their neighbours stay out.
      const [start, end] = [this.offsetOf(first.place) + 1, this.offsetOf(last.place) + this.ownHeight(last.piece) - 1];
      if (start < to && end > from) {
        const keep = this.holdsSelectedText() ? Number.POSITIVE_INFINITY : KEEP_WITHIN_PX;
        from = Math.min(from, Math.max(start, viewTop - keep));
        to = Math.max(to, Math.min(end, viewBottom + keep));
      }
    }
    this.lacks = { above: from > 0, below: to < this.offsetOf() };
    this.hasDrawn = false;
    this.fill(this.root, daysOf(this.history), from, to);
    return this.hasDrawn;
  }

  /** How far the drawn rows reach beyond the edges of the view. */
  reachBeyond(viewTop: number, viewBottom: number): Reach {
    const drawn = [...this.rows()];
    const [first, last] = [drawn[0], drawn.at(-1)].map((row) => row?.el.getBoundingClientRect());
    return {
      above: this.lacks.above ? viewTop - (first?.top ?? viewTop) : Number.POSITIVE_INFINITY,
      below: this.lacks.below ? (last?.bottom ?? viewBottom) - viewBottom : Number.POSITIVE_INFINITY,
    };
  }

  /** All leaves the page at once. Its views end when there is time: at this very moment the next chat is being opened. */
  clear(): void {
    const views = [...this.root.drawn.values()].flatMap((drawn) => this.takeOut(drawn));
    this.root.drawn.clear();
    for (const view of views) view.leave?.();
    doInSlices(() => {
      views.pop()?.remove();
      return views.length > 0;
    });
  }

  /** Over several rows: were the first or last of them to leave the page, nothing would be selected any more. */
  private holdsSelectedText(): boolean {
    const { anchorNode, focusNode } = getSelection() ?? {};
    const ends = [anchorNode, focusNode].map((node) => node?.parentElement?.closest('.message'));
    return ends[0] !== ends[1] && ends.some((row) => row && this.root.holder?.contains(row));
  }

  private ownHeight(piece: Piece): number {
    return this.ownHeights.get(piece) ?? guessHeight(piece);
  }

  private heightOf(piece: Piece, drawn: Level | undefined): number {
    const known = drawn ? undefined : this.wholeHeights.get(piece);
    if (known !== undefined) return known;
    const height = this.ownHeight(piece) + this.sum(piecesOf(piece) ?? [], drawn);
    if (!drawn) this.wholeHeights.set(piece, height);
    return height;
  }

  private sum(pieces: Piece[], level: Level | undefined): number {
    let height = 0;
    for (const piece of pieces) height += this.heightOf(piece, level?.drawn.get(piece));
    return height;
  }

  /** Draws what lies between two offsets, which are counted from the first of the pieces. */
  private fill(level: Level, pieces: Piece[], top: number, bottom: number): void {
    const offsets = [0];
    let [from, to, offset] = [pieces.length, 0, 0];
    pieces.forEach((piece, index) => {
      const end = offset + this.heightOf(piece, level.drawn.get(piece));
      if (offset < bottom && end > top) [from, to] = [Math.min(from, index), index + 1];
      offset = end;
      offsets.push(end);
    });
    to = Math.max(from, to);

    this.showOnly(level, pieces.slice(from, to));
    const [above = 0, until = 0] = [offsets[from], offsets[to]];
    level.holder?.style.setProperty('padding-block', `${above}px ${offset - until}px`);
    for (const drawn of level.drawn.values()) {
      const start = (offsets[from++] ?? 0) + this.ownHeight(drawn.piece);
      if (drawn.holder) this.fill(drawn, piecesOf(drawn.piece) ?? [], top - start, bottom - start);
    }
  }

  private showOnly(level: Level, pieces: Piece[]): void {
    const wanted = new Set(pieces);
    for (const drawn of level.drawn.values()) if (!wanted.has(drawn.piece)) this.erase(drawn);
    let next = level.holder?.firstElementChild ?? null;
    const all = pieces.map((piece) => {
      const drawn = level.drawn.get(piece) ?? this.create(piece, level);
      if (drawn.el === next) next = next.nextElementSibling;
      else level.holder?.insertBefore(drawn.el, next);
      return drawn;
    });
    // Who comes may take the sender's name from a neighbour.
    const changed = all.filter((_, index) =>
      all.slice(Math.max(0, index - 1), index + 2).some((one) => !one.isMeasured),
    );
    for (const drawn of changed) drawn.isMeasured = false;
    level.drawn = new Map(all.map((drawn) => [drawn.piece, drawn]));
  }

  /** A row that cannot be drawn leaves an empty element, and costs no other row. */
  private create(piece: Piece, parent: Level): Drawn {
    let view = undefined as PieceView | undefined;
    // Before the view's own listener, which takes the row out of the page.
    piece.on('destroy', this.onPieceGone, this);
    attempt('A row of the history could not be drawn', () => {
      view = this.drawPiece(piece);
    });
    this.wholeHeights.delete(piece);
    this.hasDrawn = true;
    const el = view?.el ?? document.createElement('div');
    return { piece, place: [...parent.place, piece], view, el, holder: view?.holder, drawn: new Map() };
  }

  private erase(drawn: Drawn): void {
    for (const view of this.takeOut(drawn)) view.remove();
  }

  /** Out of the page. Answers the views, which still have to be removed. */
  private takeOut({ piece, view, el, drawn }: Drawn): PieceView[] {
    piece.off('destroy', this.onPieceGone, this);
    el.remove();
    const inner = [...drawn.values()].flatMap((one) => this.takeOut(one));
    return view ? [...inner, view] : inner;
  }
}
