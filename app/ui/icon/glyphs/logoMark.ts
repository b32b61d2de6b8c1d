import { placed } from '../drawing';

const MARK_GRID = 44;

/** Three speech bubbles whose corners meet in the middle: lower right, lower left, upper. */
const PARTS = [
  'M26.5 23.5h7.25a10.25 10.25 0 1 1-10.25 10.25V26.5a3 3 0 0 1 3-3Z',
  'M17.5 23.5h-7.25A10.25 10.25 0 1 0 20.5 33.75V26.5a3 3 0 0 0-3-3Z',
  'M22 0a10.25 10.25 0 0 1 0 20.5h-7.25a3 3 0 0 1-3-3v-7.25A10.25 10.25 0 0 1 22 0Z',
];

/** The parts of the product's mark, `size` across, around a point. */
export function logoParts(size: number, x = size / 2, y = x): string[] {
  return PARTS.map((part) => placed(part, { grid: MARK_GRID, scale: size / MARK_GRID, x, y }));
}

export function logoMark(size: number, x?: number, y?: number): string {
  return logoParts(size, x, y).join('');
}
