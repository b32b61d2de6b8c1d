/*
 * Draws the icons that report a state, such as waiting, sent, failed or succeeded, in the kit's
 * pen.
 */
import { CLOCK, LETTER_I, RING, SMALL_TICK, TICK } from '../../../../ui/icon/glyphs';
import { drawIcon, line, solid } from './drawIcon';

export const ClockIcon = drawIcon('ui-kit-icon__clock-icon', line(CLOCK));
export const SingleCheckMarkIcon = drawIcon('ui-kit-icon__single-check-mark', line(TICK));
/**
 * The second tick is the first one moved 6 to the right. Its short arm is cut to a stub so that it
 * doesn't cross the first tick.
 */
export const DoubleCheckmarkIcon = drawIcon(
  'ui-kit-icon__double-check-mark',
  line('m2.5 12.5 4.2 4.2 8.8-9.4M12 16l.7.7 8.8-9.4'),
);
/**
 * The stroke of `v.1` is the dot of the exclamation mark, made round by the pen's line ends.
 */
export const ErrorTriangleIcon = drawIcon(
  'ui-kit-icon__error-triangle',
  line('M10.3 5.2a2 2 0 0 1 3.4 0l6.9 11.8a2 2 0 0 1-1.7 3H5.1a2 2 0 0 1-1.7-3zM12 9.5v4M12 16.5v.1'),
);
export const InfoIcon = drawIcon('ui-kit-icon__info', line(RING + LETTER_I));
export const SuccessIcon = drawIcon('ui-kit-icon__success', line(RING + SMALL_TICK));
export const HeartIcon = drawIcon(
  'ui-kit-icon__heart-icon',
  solid('M12 19.5C7.5 16.5 4 13.5 4 9.7a4.2 4.2 0 0 1 8-1.8 4.2 4.2 0 0 1 8 1.8c0 3.8-3.5 6.8-8 9.8z'),
);
/** Keeps an icon's place in a menu entry whose option is off. */
export const EmptyIcon = drawIcon(undefined, null, { viewBox: '0 0 24 24', fill: 'none' });
