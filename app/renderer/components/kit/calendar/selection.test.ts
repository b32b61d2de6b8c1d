/*
 * Checks which days a selection marks and what a press on a day makes of it, above all when the
 * dates carry a time of day.
 */
import { expect, test } from 'vitest';
import { CALENDAR_SELECTION_MODE } from './constants';
import { dayPredicates, selectDay } from './selection';

const { RANGE, SINGLE } = CALENDAR_SELECTION_MODE;
/**
 * A day of March 2024, at midnight unless an hour is given.
 */
const day = (date: number, hour = 0) => new Date(2024, 2, date, hour);

test.each([
  ['a range', day(2, 15), day(4, 9), { isSelected: [2, 4], isRangeStart: [2], isInRange: [3], isRangeEnd: [4] }],
  ['a start alone', day(2), null, { isSelected: [2], isRangeStart: [], isInRange: [], isRangeEnd: [] }],
  ['a single day', day(2), day(2, 9), { isSelected: [2], isRangeStart: [], isInRange: [], isRangeEnd: [] }],
])('%s marks whole days, whatever the time', (_, selectedStart, selectedEnd, marked) => {
  // The tested cells lie at midnight, so a start at 15:00 on the 2nd must still mark the 2nd.
  const predicates = dayPredicates({ selectedStart, selectedEnd, selectionMode: RANGE });
  for (const name of Object.keys(marked) as (keyof typeof marked)[]) {
    expect(
      [1, 2, 3, 4, 5].filter((date) => predicates[name](day(date))),
      name,
    ).toEqual(marked[name]);
  }
});

test.each([
  [RANGE, { start: day(2), end: day(2) }],
  [SINGLE, { start: day(2), end: null }],
])('in %s mode, pressing the day of a typed start never puts the end before it', (mode, selection) => {
  // The pressed day replaces the typed start, so 15:00 gives way to midnight and both ends are
  // equal.
  expect(selectDay({ start: day(2, 15), end: null }, day(2), mode)).toEqual(selection);
});
