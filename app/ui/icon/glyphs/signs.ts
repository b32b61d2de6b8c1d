/*
 * Holds path data for ticks, arrows, player buttons and other signs. Many are open lines that show
 * only when stroked, while those built with `polygon` and `box` enclose an area and can be filled.
 */
import { box, circle, polygon } from '../drawing';

export const TICK = 'M5.5 12.5l4.2 4.2 8.8-9.4';
export const CROSS = 'M7.5 7.5l9 9m0-9-9 9';
export const PLUS = 'M12 7.5v9M7.5 12h9';
export const CHEVRON = 'M8.5 10.5 12 14l3.5-3.5';
export const RING = circle(12, 12, 8.5);
export const CLOCK = `${RING}M12 7.5V12l3 2`;
export const SMALL_TICK = 'M8.5 12.3l2.4 2.4 4.6-5.1';
export const LETTER_I = 'M12 11.2V16M12 8.1v.1';
export const AT_SIGN = `${circle(12, 12, 3.6)}M15.6 8.4V13a2.45 2.45 0 0 0 4.9 0v-1a8.5 8.5 0 1 0-3.5 6.9`;
export const REPLY_ARROW = 'M9.5 5.5l-5 5 5 5M4.5 10.5H13a6.5 6.5 0 0 1 6.5 6.5v1.5';
export const FORWARD_ARROW = 'm14.5 5.5 5 5-5 5M19.5 10.5H11A6.5 6.5 0 0 0 4.5 17v1.5';
export const DOWN_TO_TRAY = 'M12 4v11m-4-4 4 4 4-4M4.5 15.5V18a2 2 0 0 0 2 2h11a2 2 0 0 0 2-2v-2.5';
export const BLOCK_ARROW = polygon(1, [3.5, 9], [12, 9], [12, 3.6], [21.4, 12], [12, 20.4], [12, 15], [3.5, 15]);
export const PLAY = polygon(1.2, [8.3, 5.6], [19.3, 12], [8.3, 18.4]);
export const PAUSE = box(7.5, 6.5, 3, 11, 1.5) + box(13.5, 6.5, 3, 11, 1.5);

/** One outline, for where the sign is a hole or is itself outlined. */
export const BLOCK_PLUS = 'M11 8a1 1 0 0 1 2 0v3h3a1 1 0 0 1 0 2h-3v3a1 1 0 0 1-2 0v-3H8a1 1 0 0 1 0-2h3z';

/** On a grid of 19 by 10. */
export const SENT_TICK = 'M1 5.3 4.6 9 12 1';
/**
 * The long arm is that of `SENT_TICK` moved 6 to the right, from 4.6 and 12 to 10.6 and 18. The
 * short arm is a stub, so that it does not cross the first tick.
 */
export const READ_TICK = 'M9.6 8l1 1L18 1';
