import { drawIcon, line, solid } from './drawIcon';

const RING = 'M3.5 12a8.5 8.5 0 1 0 17 0 8.5 8.5 0 1 0-17 0';

export const ClockIcon = drawIcon('ui-kit-icon__clock-icon', line(`${RING}M12 7.5V12l3 2`));
export const SingleCheckMarkIcon = drawIcon('ui-kit-icon__single-check-mark', line('m5.5 12.5 4.2 4.2 8.8-9.4'));
export const DoubleCheckmarkIcon = drawIcon(
  'ui-kit-icon__double-check-mark',
  line('m2.5 12.5 4.2 4.2 8.8-9.4M12 16l.7.7 8.8-9.4'),
);
export const ErrorTriangleIcon = drawIcon(
  'ui-kit-icon__error-triangle',
  line('M10.3 5.2a2 2 0 0 1 3.4 0l6.9 11.8a2 2 0 0 1-1.7 3H5.1a2 2 0 0 1-1.7-3zM12 9.5v4M12 16.5v.1'),
);
export const InfoIcon = drawIcon('ui-kit-icon__info', line(`${RING}M12 11.2V16M12 8.1v.1`));
export const SuccessIcon = drawIcon('ui-kit-icon__success', line(`${RING}M8.5 12.3l2.4 2.4 4.6-5.1`));
export const HeartIcon = drawIcon(
  'ui-kit-icon__heart-icon',
  solid('M12 19.5C7.5 16.5 4 13.5 4 9.7a4.2 4.2 0 0 1 8-1.8 4.2 4.2 0 0 1 8 1.8c0 3.8-3.5 6.8-8 9.8z'),
);
/** Keeps an icon's place in a menu entry whose option is off. */
export const EmptyIcon = drawIcon(undefined, null, { viewBox: '0 0 24 24', fill: 'none' });
