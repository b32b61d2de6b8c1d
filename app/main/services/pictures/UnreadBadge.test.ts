import { expect, test } from 'vitest';
import { BadgePosition } from '../../../shared/records';
import { badgeGeometry } from './UnreadBadge';

test.each([
  [0.75, BadgePosition.RightTop, [11, 0, 33, 20.35, 17.2975]],
  [0.8, BadgePosition.RightBottom, [8.8, 22.44, 35.2, 21.56, 18.326]],
  [0.4, BadgePosition.LeftBottom, [0, 32.12, 17.6, 11.88, 9.68]],
  [0.5, BadgePosition.Center, [11, 14.85, 22, 14.3, 12.1]],
  [1, BadgePosition.LeftTop, [0, 0, 44, 44, 24.2]],
  [0.75, 'elsewhere' as BadgePosition, [11, 0, 33, 20.35, 17.2975]],
])('a badge of the scale %d at %s', (badgeScale, position, expected) => {
  const { x, y, width, height, fontSize } = badgeGeometry({ badgeScale, position, iconSize: 44 });
  expect([x, y, width, height, fontSize]).toEqual(expected.map((value) => expect.closeTo(value, 4)));
});
