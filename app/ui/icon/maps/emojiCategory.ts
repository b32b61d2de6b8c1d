/*
 * Draws the pictures that stand for the emoji categories. An entry joins its pieces into one
 * string of path data, and category hands that string to shape with a single colour variable, so a
 * picture has one colour throughout. Lines go through contour first while dots are plain circles,
 * which lets both sit in the same filled path.
 */
import { around, circle, contour, FINE_PEN_WIDTH, polygon, shape, symmetric } from '../drawing';
import { type IconForm, icon } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';

const FACE = circle(10, 10, 9);

/**
 * Takes a function instead of a finished path, so the path is put together inside the icon's own
 * callback.
 */
function category(form: IconForm['box'], draw: () => string): IconTemplate {
  return icon({ box: form }, () => shape(draw(), 'var(--stickers-category-icon)'));
}

/**
 * The radius comes first, then the centres: dots(1.2, [7, 7.5], [13, 7.5]) gives two eyes, each 3
 * units from x = 10, the middle of a box of 20.
 */
const dots = (radius: number, ...places: [number, number][]) => places.map(([x, y]) => circle(x, y, radius)).join('');
const fine = (path: string) => contour(path, FINE_PEN_WIDTH);

/**
 * The smile stays outside contour and so is solid: its top edge is 9 long and its arc has radius
 * 4.5, an exact half circle.
 */
export const emojiCategory = {
  recent: category(20, () => contour(`${FACE}M10 5v5H6`)),
  'smileys-emotion': category(
    20,
    () => `${contour(FACE)}${dots(1.2, [7, 7.5], [13, 7.5])}M5.5 11.2h9a4.5 4.5 0 0 1-9 0z`,
  ),
  'animals-nature': category(
    20,
    () =>
      contour(circle(10, 11.2, 7.8) + symmetric('M3.1 7.5A3.1 3.1 0 1 1 7.3 3.8', 20)) +
      dots(1, [6.8, 9.6], [13.2, 9.6]) +
      dots(1.3, [10, 12]) +
      fine(symmetric('M10 12.5v1.3a1.5 1.5 0 0 1-2.2 1', 20)),
  ),
  'food-drink': category(20, () =>
    contour(
      'M1 5.5h11M2 5.5 3.2 19h2.3M11 5.5l-.2 2M6.5 5.5l1-4.5H11M8 13.5a3.5 3.5 0 0 1 3.5-3.5h4a3.5 3.5 0 0 1 3.5 3.5zM8 16.2h11v.8a2 2 0 0 1-2 2h-7a2 2 0 0 1-2-2z',
    ),
  ),
  'travel-places': category(
    [20, 21],
    () =>
      contour('M1 15V7.5h5m0 1V1h8v7.5m0-3h5V15M4 18.5V15l1.8-3.5h8.4L16 15v3.5zM4 15h12M5.5 18.5V20m9-1.5V20') +
      dots(0.75, [8.7, 4], [11.3, 4], [8.7, 7], [11.3, 7], [3.4, 10], [16.5, 8.3]),
  ),
  activities: category(
    20,
    () =>
      contour(FACE) +
      polygon(0.3, [10, 6.2], [13.6, 8.8], [12.2, 13.1], [7.8, 13.1], [6.4, 8.8]) +
      fine(around('M10 6.6V4M7 1.7 10 4l3-2.3', 5, 20)),
  ),
  objects: category(
    [14, 20],
    () => contour('M4.3 14v-1.6a6 6 0 1 1 5.4 0V14zM4.5 16.6h5M5.7 19h2.6') + fine('M7 14V9M5.3 7.2 7 9l1.7-1.8'),
  ),
  symbols: category(
    [18, 20],
    () =>
      fine(
        'M1 1.5h6M1 4.2h6m-3 0v4.3M13.5 7V1.2l3.2 1.5M7.3 19l-4.6-5.1a1.6 1.6 0 1 1 2.2.1L2 16a1.7 1.7 0 0 0 1 3 4.5 4.5 0 0 0 4.2-3.3M11 19l6-7.5',
      ) +
      dots(1.8, [12.3, 7.2]) +
      dots(1.4, [11.7, 12.6], [16.3, 17.9]),
  ),
  flags: category([14, 18], () =>
    contour('M1 17V1.8a5.5 5.5 0 0 1 6 .2 5.5 5.5 0 0 0 6 .2v8a5.5 5.5 0 0 1-6-.2 5.5 5.5 0 0 0-6-.2'),
  ),
} satisfies IconMap;
