// What stands in for a preview that has nothing to show.

import { box, centred, circle, contour, disc, EVEN_ODD, group, pen, plate, shape, WHITE } from '../drawing';
import { BUBBLE, CAMERA } from '../glyphs';
import { icon } from '../icon';
import type { IconMap } from '../iconTypes';
import { chainLink } from './sharedPictures';

const GREY = 'var(--gray-800)';
const MESSAGE_TILE = 'var(--message-preview-bg)';
const MESSAGE_DISC = 'var(--message-preview-color)';
const LINK_GREY = '#DBDCE3';

/**
 * Needs the even-odd rule: the mountain lies inside the front photo's frame, so it becomes a hole
 * there.
 */
const STACKED_PHOTOS =
  'M17.5 20h11a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2h-11a2 2 0 0 1-2-2v-9a2 2 0 0 1 2-2zM17.5 31h9l-5.5-5.5-3.5 3.5zM21.5 17h10a3 3 0 0 1 3 3v8a2 2 0 0 1-2 2H32v-8a3.5 3.5 0 0 0-3.5-3.5h-9a2 2 0 0 1 2-1.5z';

/**
 * The disc of radius 16 reaches from 9 to 41 in the tile of 50, and the pictures are drawn over
 * it.
 */
const tile = (color: string, discColor: string) =>
  shape(box(0, 0, 50, 50, 3), color) + shape(circle(25, 25, 16), discColor);

/**
 * The band is the same stroke moved 1 right and 1 up, in the colour of the disc. It is painted
 * first so that the strike covers their overlap, and what is left of it parts the strike from the
 * picture.
 */
const strike = (color: string, bandColor: string) =>
  shape(contour('m17 15 18 18'), bandColor) + shape(contour('m16 16 18 18'), color);

/**
 * The pictures take the colour of the tile, so they look cut through the disc. In undefined-link
 * the same holds for the chain and the plate.
 */
export const previews = {
  'preview-photo': icon(
    { box: 50, classes: 'svg-icon__preview-photo' },
    () => tile(GREY, WHITE) + shape(STACKED_PHOTOS, GREY, EVEN_ODD) + strike(GREY, WHITE),
  ),
  'preview-video': icon(
    { box: 50, classes: 'svg-icon__preview-video' },
    () => tile(GREY, WHITE) + shape(centred(CAMERA.body, 50, 1), GREY, { ...EVEN_ODD, ...pen(GREY) }),
  ),
  'message-not-valid': icon({ box: 50, classes: 'svg-icon__message-not-valid' }, () =>
    group(
      {},
      tile(MESSAGE_TILE, MESSAGE_DISC),
      shape(centred(BUBBLE, 50, 0.95), MESSAGE_TILE, { ...EVEN_ODD, ...pen(MESSAGE_TILE, 1.27111) }),
      strike(MESSAGE_TILE, MESSAGE_DISC),
    ),
  ),
  'undefined-link': icon(
    { box: 35, size: null, classes: 'svg-icon__undefined-link' },
    () => plate(35, 2, LINK_GREY) + disc(35, 11.5, 'white') + chainLink(LINK_GREY, { x: 17.5, scale: 0.75 }),
  ),
} satisfies IconMap;
