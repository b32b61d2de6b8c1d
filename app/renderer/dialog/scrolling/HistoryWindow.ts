import { attempt } from '../../core/logging';
import type { MessagesCollection } from '../../records/messages';
import { daysOf, type Piece, type Place, piecesOf } from './places';

/** Beyond each edge of the view: rows are drawn within the first distance, and keep their views within the second. */
export const DRAW_WITHIN_PX = 1200;
const KEEP_WITHIN_PX = 3600;
/** Until it has been drawn once. */
const GUESSED_ROW_PX = 48;
const GUESSED_FRAME_PX = 8;
/** Of an enciphered text, with some 70 letters on a line. Else a page of very long ones would be drawn at once. */
const DIGITS_PER_PX = 12;

export interface PieceView {
  el: HTMLElement;
  /** Of a day or a sender's block: the element for its pieces, which is the window's to fill and pad. */
  holder?: HTMLElement;
  remove(): unknown;
}

export interface DrawnRow {
  piece: Piece;
  place: Place;
  el: HTMLElement;
}

interface Level {
  place: Place;
  holder?: HTMLElement;
  /** In the order of the page. */
  drawn: Map<Piece, Drawn>;
}

type Drawn = Level & DrawnRow & { view?: PieceView };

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
  private reach = { draw: 0, keep: 0 };

  constructor(
    holder: HTMLElement,
    private readonly history: MessagesCollection,
    private readonly drawPiece: (piece: Piece) => PieceView,
    private readonly onPieceGone: (piece: Piece) => void,
  ) {
    this.root = { place: [], holder, drawn: new Map() };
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

  /** Only reads the page. Call it before the offsets are asked for. */
  measure(level = this.root): void {
    for (const drawn of level.drawn.values()) {
      if (!drawn.el.isConnected) continue;
      const inner = drawn.holder?.getBoundingClientRect().height ?? 0;
      this.ownHeights.set(drawn.piece, drawn.el.getBoundingClientRect().height - inner);
      this.measure(drawn);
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

  /** Only writes to the page. The first time it draws little more than the view, which then shows sooner. */
  draw(viewTop: number, viewHeight: number): void {
    const isFirst = this.root.drawn.size === 0;
    this.reach = isFirst ? { draw: viewHeight / 3, keep: 0 } : { draw: DRAW_WITHIN_PX, keep: KEEP_WITHIN_PX };
    this.fill(this.root, daysOf(this.history), viewTop, viewTop + viewHeight);
  }

  clear(): void {
    for (const drawn of this.root.drawn.values()) this.erase(drawn);
    this.root.drawn.clear();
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

  /** `top` and `bottom` are the view's edges, counted from the first of the pieces. */
  private fill(level: Level, pieces: Piece[], top: number, bottom: number): void {
    const { draw, keep } = this.reach;
    const offsets = [0];
    let [from, to, offset] = [pieces.length, 0, 0];
    pieces.forEach((piece, index) => {
      const drawn = level.drawn.get(piece);
      const end = offset + this.heightOf(piece, drawn);
      const distance = Math.max(offset - bottom, top - end);
      // A page is drawn when it comes: a guess that is corrected later would interrupt the user's scrolling.
      const isNear = distance < draw || (distance < keep && (drawn || !this.ownHeights.has(piece)));
      if (isNear) [from, to] = [Math.min(from, index), index + 1];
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
    const entries = pieces.map((piece) => {
      const drawn = level.drawn.get(piece) ?? this.create(piece, level);
      if (drawn.el === next) next = next.nextElementSibling;
      else level.holder?.insertBefore(drawn.el, next);
      return [piece, drawn] as const;
    });
    level.drawn = new Map(entries);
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
    const el = view?.el ?? document.createElement('div');
    return { piece, place: [...parent.place, piece], view, el, holder: view?.holder, drawn: new Map() };
  }

  private erase({ piece, view, el, drawn }: Drawn): void {
    piece.off('destroy', this.onPieceGone, this);
    el.remove();
    for (const inner of drawn.values()) this.erase(inner);
    view?.remove();
  }
}
