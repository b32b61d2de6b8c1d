/*
 * Holds path data for people, hands and crowns, as thin outlines and as heavier shapes meant to be
 * filled. Strings made here open with an absolute move, so they can be joined without a separator,
 * as head and shoulders are. The filled pair stays a list, so that front and back figure can be
 * painted apart.
 */
import { box, circle, polygon } from '../drawing';

export const PERSON = `${circle(12, 8, 3.75)}M5 20a5.5 5.5 0 0 1 5.5-5h3a5.5 5.5 0 0 1 5.5 5`;
export const PAIR = `${circle(9, 9.5, 3.25)}M3 20a4.8 4.8 0 0 1 4.8-4.2h2.4A4.8 4.8 0 0 1 15 20M13.9 4.9a3 3 0 1 1 1.4 5.3M16.3 13.5a4.8 4.8 0 0 1 4.7 4.2`;

export const HEAD = circle(12, 7.5, 4);
export const SHOULDERS =
  'M4.5 19a5.5 5.5 0 0 1 5.5-5.5h4a5.5 5.5 0 0 1 5.5 5.5 1.5 1.5 0 0 1-1.5 1.5H6A1.5 1.5 0 0 1 4.5 19z';
export const SOLID_PERSON = HEAD + SHOULDERS;

/** Head and body of the one in front, then of the one behind. */
export const SOLID_PAIR = [
  circle(8.5, 9, 3.5),
  'M2 19a5 5 0 0 1 5-5h3a5 5 0 0 1 5 5 1.5 1.5 0 0 1-1.5 1.5h-10A1.5 1.5 0 0 1 2 19z',
  circle(16.5, 6.7, 3.2),
  'M12.8 13.1a5 5 0 0 1 3.6-1.6h.9a5 5 0 0 1 5 5 1.5 1.5 0 0 1-1.5 1.5h-4.4a6.5 6.5 0 0 0-3.6-4.9z',
];

export const HAND =
  'M7.5 13.5v-7a1.5 1.5 0 0 1 3 0V11 4.5a1.5 1.5 0 0 1 3 0V11 5.5a1.5 1.5 0 0 1 3 0v6-3a1.5 1.5 0 0 1 3 0V15a6 6 0 0 1-6 6H12a6 6 0 0 1-4.9-2.5L3.8 14a1.5 1.5 0 0 1 2.3-1.9z';
/**
 * The fingers are 2.6 wide with gaps of 0.8 between them, at 7.2 to 9.8, 10.6 to 13.2 and so on.
 * In `HAND` they touch, and a fill would run them together.
 */
export const SOLID_HAND =
  'M7.2 13.5V5.8a1.3 1.3 0 0 1 2.6 0V11h.8V3.8a1.3 1.3 0 0 1 2.6 0V11h.8V4.8a1.3 1.3 0 0 1 2.6 0v6.7h.8V7.8a1.3 1.3 0 0 1 2.6 0V15a6.5 6.5 0 0 1-6.5 6.5H12a6.5 6.5 0 0 1-5.3-2.7L3.3 14a1.5 1.5 0 0 1 2.3-1.9z';

/** As a line. Where it is filled, it has balls on its points. */
export const OPEN_CROWN = polygon(
  0.8,
  [4, 7.5],
  [8.5, 11],
  [12, 5.2],
  [15.5, 11],
  [20, 7.5],
  [18.3, 17.5],
  [5.7, 17.5],
);
/**
 * The base bar starts at 18, which leaves a gap of 1.5 below the body that ends at 16.5.
 */
export const CROWN =
  polygon(0.5, [4, 7.8], [8.5, 11.5], [12, 5], [15.5, 11.5], [20, 7.8], [18.3, 16.5], [5.7, 16.5]) +
  circle(4.1, 7.9, 1.6) +
  circle(12, 5.3, 1.6) +
  circle(19.9, 7.9, 1.6) +
  box(5.7, 18, 12.6, 2, 1);
