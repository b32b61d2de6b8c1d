/*
 * Draws the buttons of the message input row. Three of them take the shared button colour through
 * pen on a group, so the shapes inside inherit it, while send names its own colour.
 */
import { centred, contour, disc, group, line, pen, placed, polygon, shape } from '../drawing';
import { SMILE } from '../glyphs';
import { icon } from '../icon';
import type { IconMap } from '../iconTypes';

const BUTTON = 'var(--keyboard-panel-button)';
/**
 * Each arc has half the width it spans as its radius (11 and 5.5, 7.4 and 3.7, 3.7 and 1.85),
 * which keeps the bends round. The attachment icon turns the upright clip by 45 degrees.
 */
const UPRIGHT_CLIP = 'M17.5 7.5V16a5.5 5.5 0 0 1-11 0V6.2a3.7 3.7 0 0 1 7.4 0v9.6a1.85 1.85 0 0 1-3.7 0V7.5';

/**
 * In check the outline is 0.7 wide and the pen adds 0.4 on each side, 1.5 in all. In stickers a
 * drawing for a box of 20 is shifted by 1 to sit in the middle of 22.
 */
export const keyboardPanel = {
  attachment: icon({ box: 24, classes: 'svg-icon__attachment' }, () =>
    group({}, group(pen(BUTTON), shape(placed(UPRIGHT_CLIP, { turn: 45 })))),
  ),
  send: icon({ box: 24, classes: 'svg-icon__send' }, () =>
    line(polygon(1, [3, 2.8], [22.5, 12], [3, 21.2], [6.8, 12]), 'var(--color-service)'),
  ),
  stickers: icon({ box: 22, classes: 'svg-icon__stickers' }, () =>
    group({}, group({ ...pen(BUTTON), transform: 'translate(1 1)' }, disc(20, 9.5), shape(centred(SMILE, 20, 0.9)))),
  ),
  check: icon({ box: 24, classes: 'svg-icon__key-check' }, () =>
    group(
      {},
      group(
        { fill: BUTTON, ...pen(BUTTON, 0.8) },
        shape(contour('M15 4H6a2 2 0 0 0-2 2v12a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2v-7M8.5 11.5 12 15l8.5-10', 0.7)),
      ),
    ),
  ),
} satisfies IconMap;
