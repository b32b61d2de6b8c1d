/*
 * Checks where a window's earlier place ends up when the displays have changed.
 */
import { expect, test } from 'vitest';
import { fitted } from './geometry';

const display = (x: number, width: number, height: number) => {
  const bounds = { x, y: 0, width, height };
  return { id: x, bounds, workArea: bounds, scaleFactor: 1 };
};
const laptop = display(0, 1920, 1080);

test.each([
  ['stays across two displays', [laptop, display(1920, 1920, 1080)], 1000],
  ['comes into reach when the second is unplugged', [laptop], 920],
  ['comes into reach when the second now shows what the first does', [laptop, laptop], 920],
  ['comes into reach when it shows a part of that', [display(0, 1280, 720), laptop], 920],
])('a window %s', (_title, displays, x) => {
  // Across two displays, 920 of its columns lie on the first and 80 on the second. On the laptop
  // alone, x falls back to 1920 - 1000 = 920.
  const window = { x: 1000, y: 100, width: 1000, height: 500 };
  expect(fitted(window, undefined, displays)).toEqual({ ...window, x });
});
