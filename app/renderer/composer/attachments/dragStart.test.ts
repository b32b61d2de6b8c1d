/*
 * Pins down when two boxes intersect: one starting at x 100 still touches the right edge, one
 * starting at 101 does not.
 */
import { expect, test } from 'vitest';
import { isElementsIntersect } from './dragStart';

test.each([
  [[10, 10, 10, 10], true],
  [[100, 20, 10, 10], true],
  [[40, -10, 10, 200], false],
  [[101, 0, 10, 10], false],
])('a box at %j intersects one of 100 x 50: %s', (place, isIntersecting) => {
  const boxAt = (...box: number[]) => ({ getBoundingClientRect: () => new DOMRect(...box) }) as Element;
  expect(isElementsIntersect(boxAt(0, 0, 100, 50), boxAt(...place))).toBe(isIntersecting);
});
