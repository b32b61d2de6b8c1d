/*
 * Draws the icons for kinds of message content and gathers the whole media map. Its own entries
 * come first, then those of fileKinds and previews are spread in, so a key repeated there would
 * replace the one written here. Several drawings sit in a group with no fill, and the shapes
 * inside then name their own fill or pen.
 */
import {
  box,
  CORNER_RADIUS,
  centred,
  circle,
  contour,
  disc,
  element,
  FINE_PEN_WIDTH,
  group,
  INK,
  line,
  PANEL_INK,
  PEN_WIDTH,
  pen,
  SECONDARY,
  shape,
} from '../drawing';
import { LOUDSPEAKER, MAP_PIN, MAP_PIN_EYE, PERSON, SHEET, SMILE } from '../glyphs';
import { icon } from '../icon';
import type { IconMap } from '../iconTypes';
import { fileKinds } from './fileKinds';
import { previews } from './previews';
import { chainLink } from './sharedPictures';

/**
 * Fill is inherited in SVG, so a shape in such a group stays hollow unless it or a nearer group
 * sets a fill.
 */
const UNFILLED = { fill: 'none' };

/**
 * The link is a box of 18 shown at 21, which turns its pen width of 1.3 into about 1.5. The photo
 * sets its fill on the group, and its shapes, which name none, inherit it.
 */
export const media = {
  audio: icon({ box: 24, classes: 'svg-icon__audio' }, () =>
    group(UNFILLED, group({ fill: PANEL_INK }, shape(contour(LOUDSPEAKER.body + LOUDSPEAKER.lines)))),
  ),
  contact: icon({ box: 16, classes: 'svg-icon__contact' }, () =>
    group(UNFILLED, line(centred(PERSON, 16, 0.7), SECONDARY, FINE_PEN_WIDTH)),
  ),
  'ext-number': icon({ box: 24, classes: 'svg-icon__ext-number' }, () => {
    // Two of these bars make the plus: both are 5 long and cross at (17, 17.5). Square caps
    // lengthen each end by half the pen width. The outline of the phone stops at (16.5, 11.5) and
    // at (11.5, 20.5), which leaves that corner free for the plus.
    const bar = (d: string) => line(d, PANEL_INK, PEN_WIDTH, { 'stroke-linecap': 'square' });
    return (
      shape(contour('M11.5 20.5h-4a2 2 0 0 1-2-2v-13a2 2 0 0 1 2-2h7a2 2 0 0 1 2 2v6'), PANEL_INK) +
      line('M9.5 6.5h3', PANEL_INK) +
      bar('M17 15v5') +
      bar('M14.5 17.5h5')
    );
  }),
  file: icon({ box: 24, classes: 'svg-icon__file' }, () => group(UNFILLED, shape(contour(SHEET), PANEL_INK))),
  link: icon({ box: 18, size: 21, classes: 'svg-icon__link' }, () => chainLink(PANEL_INK, { x: 9, scale: 0.84 }, 1.3)),
  location: icon(
    { box: 24, classes: 'svg-icon__location', root: () => ({ 'xmlns:xlink': 'http://www.w3.org/1999/xlink' }) },
    () =>
      group(UNFILLED, group({ fill: INK, ...pen(INK, 0.05) }, shape(contour(MAP_PIN_EYE)), shape(contour(MAP_PIN)))),
  ),
  photo: icon({ box: 24, classes: 'svg-icon__image' }, () =>
    group(
      { class: 'svg-icon__element--fill', fill: PANEL_INK },
      shape(contour(circle(12.7, 11.8, 1.2), FINE_PEN_WIDTH)),
      shape(
        contour(
          `${box(2.5, 8, 14.5, 12.5)}M2.5 17.5 7 13.5l7.5 7M7.5 5.2a2 2 0 0 1 2.3-1.6L20 5.4a2 2 0 0 1 1.6 2.3l-1.3 7.6a2 2 0 0 1-.7 1.2`,
        ),
      ),
    ),
  ),
  stickers: icon({ box: 16, classes: 'svg-icon__sticker' }, () =>
    group(UNFILLED, group(pen(INK, FINE_PEN_WIDTH), disc(16, 6.8), shape(centred(SMILE, 16, 0.64)))),
  ),
  video: icon({ box: 24, classes: 'svg-icon__video' }, () =>
    group(
      UNFILLED,
      group(
        {},
        element('rect', { x: 3, y: 5, width: 18, height: 14, rx: CORNER_RADIUS, ...pen(PANEL_INK) }),
        shape(contour('M10 9l5 3-5 3z'), PANEL_INK),
      ),
    ),
  ),
  ...fileKinds,
  ...previews,
} satisfies IconMap;
