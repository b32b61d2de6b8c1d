// The namespaces of one to three icons that serve a single control each.

import {
  ACCENT,
  centred,
  circle,
  contour,
  disc,
  edged,
  FINE_PEN_WIDTH,
  group,
  INK,
  line,
  PAPER,
  PEN_WIDTH,
  placed,
  plate,
  shape,
} from '../drawing';
import { CHAT_BUBBLE, CHEVRON, LETTER_I, SMALL_TICK, TICK } from '../glyphs';
import { icon, printName, variants } from '../icon';
import type { IconMap, IconTemplate } from '../iconTypes';
import { pauseButton, playButton } from './sharedPictures';

/**
 * The glyph points down, and the turn is clockwise in degrees: 90 gives left, 180 up and 270
 * right. The 8 is the middle of the box of 16.
 */
function chevron(turn: number): IconTemplate {
  return icon({ box: 16 }, () => group({}, line(placed(CHEVRON, { x: 8, turn }), INK, FINE_PEN_WIDTH)));
}

/**
 * `status` only builds the class; the colour is passed separately and does not follow from it. The
 * sign is painted after the disc, in the page's colour, and would vanish beneath it in the reverse
 * order.
 */
function statusDisc(status: string, color: string, sign: string): IconTemplate {
  return icon(
    { box: 24, classes: `svg-icon__toast-${status}`, isSizable: true },
    () => disc(24, 10, color) + shape(contour(centred(sign, 24, 1.1), 1.8), PAPER),
  );
}

/**
 * `check` has a box of 15 by 11, so its tick is placed at 7.5 5.5 by hand; `centred` takes a
 * single measure, for square boxes.
 */
export const select = {
  check: icon({ box: [15, 11] }, () => edged(contour(placed(TICK, { x: 7.5, y: 5.5, scale: 0.98 }), 0.4), INK, 1.1)),
  'arrow-down': icon({ box: 16, classes: 'svg-icon__more' }, () =>
    group({}, shape('M0 0h16v16H0z'), line(centred(CHEVRON, 16, 1), INK, FINE_PEN_WIDTH)),
  ),
} satisfies IconMap;

/**
 * `check-small` is drawn in the page's colour, so it needs a contrasting ground behind it to be
 * seen.
 */
export const check = {
  check: icon({ box: [18, 19], size: 19, classes: 'svg-icon__check' }, () =>
    shape(contour(placed(TICK, { x: 9, y: 9.5 }), 1.8), INK),
  ),
  'check-small': icon({ box: 18, size: 16 }, () => group({}, edged(contour(centred(TICK, 18, 0.8), 0.6), PAPER))),
} satisfies IconMap;

/**
 * Holds the checked state only. The radius of 8 in a box of 17 leaves half a unit around the
 * circle for its edge.
 */
export const radio = {
  checked: icon(
    { box: 17 },
    () => edged(circle(8.5, 8.5, 8), INK) + edged(contour(centred(SMALL_TICK, 17, 1), 0.5), PAPER),
  ),
} satisfies IconMap;

/**
 * `stop` shows the pause picture, the same one as `ui.pause`.
 */
export const audioPlayer = {
  play: icon({ box: 35, classes: 'svg-icon__play' }, playButton),
  stop: icon({ box: 35 }, pauseButton),
} satisfies IconMap;

/**
 * `play` and `pause` share their pictures with `audioPlayer` but add `printName` as the root. The
 * default chevron already points down, so the directions name only the other three.
 */
export const ui = {
  pause: icon({ box: 35, root: printName }, pauseButton),
  play: icon({ box: 35, root: printName }, playButton),
  chevron: variants(chevron(0), { left: chevron(90), top: chevron(180), right: chevron(270) }, 'direction'),
  'chat-filled': icon({ box: 32 }, () => group({ fill: 'none' }, edged(CHAT_BUBBLE, ACCENT, PEN_WIDTH))),
} satisfies IconMap;

/**
 * The key and the status passed to `statusDisc` are the same word, which keeps key and class in
 * step.
 */
export const toast = {
  info: statusDisc('info', ACCENT, LETTER_I),
  success: statusDisc('success', 'var(--green-900)', SMALL_TICK),
} satisfies IconMap;

/**
 * The arc is dashed, 8 on and 8 off, and ends at 4 35. The head is a separate solid shape with its
 * tip at 2 35, since dashes would break up such short lines.
 */
export const hintArrow = {
  arrow: icon({ box: [79, 43] }, () =>
    group(
      { fill: 'none' },
      line('M77.5 1.5A76 76 0 0 1 4 35', INK, PEN_WIDTH, { 'stroke-dasharray': 8 }),
      shape(contour('M10 28.5 2 35l7 7'), INK),
    ),
  ),
} satisfies IconMap;

export const moreInfo = {
  more: icon({ box: 24, classes: 'svg-icon__more-info' }, () =>
    group({}, plate(24, 6, 'transparent'), line(CHEVRON, 'var(--info-panel-switch-arrow)')),
  ),
} satisfies IconMap;
