// The namespaces of one or two icons that serve the call screens.

import {
  box,
  centred,
  contour,
  DANGER,
  FINE_PEN_WIDTH,
  group,
  INK,
  line,
  MUTE,
  PAPER,
  pen,
  placed,
  polygon,
  shape,
} from '../drawing';
import { CROSS, HANDSET, HUNG_UP, keypad, PAIR } from '../glyphs';
import { icon, variants } from '../icon';
import type { IconMap } from '../iconTypes';

/**
 * The plain and `gray` handsets differ in colour alone. They use a box of 11, while the variants
 * with an arrow use 16.
 */
const historyHandset = (color: string) => icon({ box: 11 }, () => shape(centred(HANDSET, 11, 0.66), color));

/** In the upper right of a box of 16: towards the picture, or away from it. */
const CALL_ARROWS = {
  incoming: 'M14.3 1.7 9.9 6.1M9.9 2.8v3.3h3.3',
  outgoing: 'M9.9 6.1l4.4-4.4M11 1.7h3.3V5',
};

/** Who called shows by the arrow beside the picture. */
const directed = (picture: () => string) =>
  Object.fromEntries(
    Object.entries(CALL_ARROWS).map(([direction, arrow]) => [
      direction,
      icon({ box: 16 }, () => shape(picture(), INK) + shape(contour(arrow, 1.3), INK)),
    ]),
  );

/**
 * The keys of `directed` become variant names beside the default, so `incoming` and `outgoing`
 * work for both kinds of call. A picture passed to `directed` must keep clear of the upper right
 * corner, where the arrows reach down to about y 6. The camera for those variants therefore starts
 * at y 7.5, lower than in the default icon.
 */
export const callsHistoryTypes = {
  'audio-call': variants(historyHandset(INK), {
    gray: historyHandset(MUTE),
    ...directed(() => placed(HANDSET, { x: 7, y: 9, scale: 0.7 })),
  }),
  'video-call': variants(
    icon({ box: 16 }, () =>
      shape(box(2, 4, 8, 8) + polygon(0.5, [10.7, 6.8], [14.3, 4.5], [14.3, 11.5], [10.7, 9.2]), INK),
    ),
    directed(() => box(1, 7.5, 8, 7) + polygon(0.5, [9.7, 10], [13, 8.2], [13, 13.8], [9.7, 12])),
  ),
} satisfies IconMap;

/**
 * Both handsets get their angle from `HUNG_UP`, so they tilt alike.
 */
export const callDropMenu = {
  'leave-conference': icon({ box: [21, 10] }, () =>
    shape(contour(placed(HANDSET, { x: 10.5, y: 5.4, scale: 0.88, turn: HUNG_UP })), DANGER),
  ),
  'close-conference': icon({ box: [26, 18] }, () => {
    // Kept as a bare path because it is used twice below, once as an area and once as an outline.
    const handset = placed(HANDSET, { x: 18.5, y: 14.2, scale: 0.62, turn: HUNG_UP });
    // The order makes the gap: the pair first, then the handset in the page's colour with a pen of
    // 2, which clears one unit around it, then its outline. Without the middle step the lines of
    // the pair would run into the handset.
    return (
      shape(contour(placed(PAIR, { x: 10, y: 8, scale: 0.9 })), DANGER) +
      shape(handset, PAPER, pen(PAPER, 2)) +
      shape(contour(handset, FINE_PEN_WIDTH), DANGER)
    );
  }),
} satisfies IconMap;

/**
 * The key of `delete` has its tip at 0 12 and its body from x 10 to 32, so the cross stands at
 * 19.5 instead of the box's middle, 16.5.
 */
export const dialer = {
  dialer: icon({ box: 24, size: 34, classes: 'svg-icon__dialer' }, () => shape(keypad(12, 4.4, 3, 1))),
  delete: icon({ box: [33, 24] }, () =>
    group(
      {},
      shape(polygon(3, [0, 12], [10, 1], [32, 1], [32, 23], [10, 23]), 'var(--main-color-btn-call-panel)'),
      shape(contour(placed(CROSS, { x: 19.5, y: 12, scale: 0.9 }), 1.8), INK),
    ),
  ),
} satisfies IconMap;

export const connectionQuality = {
  'connection-quality': icon({ box: 30, classes: 'svg-icon__quality' }, () =>
    ['junior', 'middle', 'senior']
      .map((level, index) => {
        // Gives heights of 8, 14 and 20.
        const height = 8 + index * 6;
        // Subtracting the height from 25 puts the bars on one base line, with their tops at 17, 11
        // and 5. They start at x 6, 13 and 20, so bars 4 wide stand 3 apart.
        const bar = box(6 + index * 7, 25 - height, 4, height);
        // The fill is the same for all three; the level class is what lets styles address a single
        // bar.
        return shape(bar, 'var(--conference-connection-icon)', { class: `${level}-level` });
      })
      .join(''),
  ),
} satisfies IconMap;

/**
 * `audio-call` is also a key of `callsHistoryTypes` with a different picture, so the two tables
 * cannot be merged.
 */
export const headingTools = {
  'audio-call': icon({ box: 24, classes: 'svg-icon__heading-call' }, () => line(HANDSET, INK)),
} satisfies IconMap;
