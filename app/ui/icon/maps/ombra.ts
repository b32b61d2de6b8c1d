/*
 * Draws a menu button as a plate with three rows of three dots.
 */
import { element, group, pen, plate } from '../drawing';
import { icon } from '../icon';
import type { IconMap } from '../iconTypes';

/**
 * Serves as both rows and columns: 14 is the middle of the box of 28, and the others lie 6.4 to
 * either side. A radius of 0.92 under a pen of 1.83333 closes the centre, so each ring looks like
 * a solid dot.
 */
const PLACES = [7.6, 14, 20.4];

export const ombra = {
  menu: icon({ box: 28, classes: 'svg-icon__ombra-menu' }, () =>
    group(
      {},
      plate(28, 4, undefined, { class: 'ombra-menu-background' }),
      group(
        pen('var(--nerlo-menu)', 1.83333),
        ...PLACES.flatMap((cy) => PLACES.map((cx) => element('circle', { cx, cy, r: 0.92 }))),
      ),
    ),
  ),
} satisfies IconMap;
