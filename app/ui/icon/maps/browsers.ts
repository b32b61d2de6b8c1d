// Plain signs of our own that stand for the browsers; none is a maker's artwork.

import { circle, contour, disc, EVEN_ODD, placed, polygon, shape } from '../drawing';
import { icon } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';

/**
 * The three colours come from the page's styles, so a theme can repaint the signs without a change
 * to any path.
 */
const PRIMARY = 'var(--browser-icon-primary)';
const SECOND = 'var(--browser-icon-secondary)';
const THIRD = 'var(--browser-icon-additional)';

/**
 * `name` only ends up in the class. The paths in this table are written for a box of 50 with its
 * middle at 25 25.
 */
function browser(name: string, draw: () => string): IconTemplate {
  return icon({ box: 50, classes: `svg-icon__browser-${name}` }, draw);
}

/**
 * `grid` gives the canvas width, so that the turn goes about 25 25 and the copies stay on one
 * circle.
 */
const turned = (path: string, turn: number) => placed(path, { grid: 50, turn });

export const browsers = {
  chrome: browser('chrome', () => {
    // The arc has a radius of 16 about the middle and spans roughly 78 degrees. Three copies 120
    // degrees apart therefore leave gaps between the colours.
    const segment = contour('M14.9 12.6a16 16 0 0 1 20.2 0', 6);
    return (
      shape(segment, PRIMARY) +
      shape(turned(segment, 240), SECOND) +
      shape(turned(segment, 120), THIRD) +
      shape(circle(25, 25, 7), THIRD)
    );
  }),
  yandex: browser(
    'yandex',
    () =>
      shape(circle(25, 25, 19) + circle(25, 25, 17.5), THIRD, EVEN_ODD) +
      shape(circle(25, 25, 16), THIRD, EVEN_ODD) +
      shape(contour('M19 17.5l6 8 6-8M25 25.5V33', 3.5), PRIMARY),
  ),
  firefox: browser('firefox', () => {
    const flame = 'M21.5 11A9 9 0 0 1 28 4.5a9 9 0 0 0 2.5 7.2 14.5 14.5 0 0 0-9-.7z';
    // Steps of 45 degrees, with 330 and 15 left out: that gap at the top is where the head goes.
    const flames = [60, 105, 150, 195, 240, 285].map((turn) => shape(turned(flame, turn), PRIMARY)).join('');
    const body = contour('M33.5 18a11 11 0 1 1-17 0', 3.5);
    // Drawn with the eyes in one path under the even-odd rule, which turns the two circles into
    // holes.
    const head = polygon(1, [17.5, 6], [22, 10], [28, 10], [32.5, 6], [32.5, 15], [25, 22], [17.5, 15]);
    return (
      flames +
      shape(circle(25, 25, 8), SECOND) +
      shape(body, THIRD) +
      shape(head + circle(22, 14, 1.1) + circle(28, 14, 1.1), THIRD, EVEN_ODD)
    );
  }),
  'ms-edge': browser(
    'ms-edge',
    () =>
      shape(contour('M27 30.5a6 6 0 0 0 6 8h9', 5), THIRD) +
      shape(contour('M7.5 38.5a12 12 0 0 0 11-12 8 8 0 0 1 5-6.5', 5), SECOND) +
      shape(contour('M10 27a16 16 0 0 1 30-8.5 5 5 0 0 1-7.5 5.5', 5), PRIMARY),
  ),
  safari: browser('safari', () => {
    // Half a needle, with its base on the middle line at y 25. The copies at 45 and 225 meet there
    // and form a whole one. Its tip is 18 from the middle, so it reaches 3 beyond the disc.
    const needle = 'M21.5 25 25 7l3.5 18z';
    return disc(50, 15, THIRD) + shape(turned(needle, 45), PRIMARY) + shape(turned(needle, 225), SECOND, EVEN_ODD);
  }),
} satisfies IconMap;
