import { type Point, readPath, writePath } from './outline';
import { GRID } from './pen';

export interface Placement {
  /** Where the middle of the glyph's grid comes to lie. Without `y`, it lies on the diagonal. */
  x?: number;
  y?: number;
  scale?: number;
  /** Clockwise, in degrees. */
  turn?: number;
  /** Left and right change places before the turn. */
  isMirrored?: boolean;
  /** The edge of the square that the glyph was drawn on. */
  grid?: number;
}

/** Moves the points themselves, where a transform would make the lines thicker or thinner too. */
export function placed(path: string, placement: Placement): string {
  const { grid = GRID, x = grid / 2, y = x, scale = 1, turn = 0, isMirrored = false } = placement;
  const cos = Math.cos((turn * Math.PI) / 180) * scale;
  const sin = Math.sin((turn * Math.PI) / 180) * scale;
  const move = (point: Point): Point => {
    const across = (point.x - grid / 2) * (isMirrored ? -1 : 1);
    const down = point.y - grid / 2;
    return { x: x + across * cos - down * sin, y: y + across * sin + down * cos };
  };
  return writePath(
    readPath(path).map(({ segments, isClosed }) => ({
      isClosed,
      segments: segments.map(({ from, to, arc }) => ({
        from: move(from),
        to: move(to),
        arc: arc && { ...arc, radius: arc.radius * scale, isClockwise: arc.isClockwise !== isMirrored },
      })),
    })),
  );
}

/** The glyph in the middle of a square view box, which its grid fills unless a scale is given. */
export function centred(path: string, box: number, scale = box / GRID): string {
  return placed(path, { x: box / 2, scale });
}

/** The glyph and its copies, evenly turned about the middle of the grid. */
export function around(path: string, count: number, grid = GRID): string {
  return Array.from({ length: count }, (_, index) => placed(path, { turn: (360 / count) * index, grid })).join('');
}

/** The glyph and its mirror image. */
export function symmetric(path: string, grid = GRID): string {
  return path + placed(path, { isMirrored: true, grid });
}
