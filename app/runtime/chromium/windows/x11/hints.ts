import type { Rect, WindowOptions } from '../../../api';
import { words } from './XConnection';

const SIZE = { userPlace: 1, userSize: 2, minimum: 16, maximum: 32, gravity: 512 };
const ALLOWED = { resize: 2, move: 4, minimize: 8, maximize: 16, close: 32 };
const ALL_DECORATIONS = 1;
const TITLE_AND_BORDER = 2 | 8 | 16;
/** A place then means that of the page, whether or not a frame lies around it. */
const STATIC_GRAVITY = 10;

export function sizeHints({ x, y, width, height }: Rect, { resizable, minSize }: WindowOptions, scale: number): Buffer {
  const isFixed = resizable === false;
  const flags = SIZE.userPlace | SIZE.userSize | SIZE.minimum | SIZE.gravity | (isFixed ? SIZE.maximum : 0);
  const least = isFixed ? [width, height] : [(minSize?.width ?? 200) * scale, (minSize?.height ?? 100) * scale];
  return words(flags, x, y, width, height, ...least, width, height, 0, 0, 0, 0, 0, 0, 0, 0, STATIC_GRAVITY);
}

export function frameHints({ frame, resizable, minimizable, maximizable }: WindowOptions): Buffer {
  const FUNCTIONS_AND_DECORATIONS = 3;
  // Moving is always allowed: a manager that forbids it also refuses the host's own moves.
  const allowed =
    ALLOWED.close |
    ALLOWED.move |
    (resizable === false ? 0 : ALLOWED.resize) |
    (minimizable === false ? 0 : ALLOWED.minimize) |
    (maximizable === false || resizable === false ? 0 : ALLOWED.maximize);
  const decorations = resizable === false ? TITLE_AND_BORDER : ALL_DECORATIONS;
  return words(FUNCTIONS_AND_DECORATIONS, allowed, frame === false ? 0 : decorations, 0, 0);
}
