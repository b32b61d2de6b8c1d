/*
 * Checks the date arithmetic behind the calendar's pages: which days and years a page shows, and
 * whether the next page may be opened.
 */
import { expect, test } from 'vitest';
import { canTurnPage, daysOfMonthPage, yearsOfPage } from './calendarPages';
import { CALENDAR_VIEW_MODE } from './constants';

const { DAY, MONTH, YEAR } = CALENDAR_VIEW_MODE;

// 1 September 2024 is a Sunday, so six days lead and the page runs from 26 August to 6 October.
// February 2021 starts on a Monday and has no leading days.
test.each([
  [2024, 0, new Date(2024, 0, 1), 31, new Date(2024, 1, 11)],
  [2021, 1, new Date(2021, 1, 1), 28, new Date(2021, 2, 14)],
  [2024, 8, new Date(2024, 7, 26), 30, new Date(2024, 9, 6)],
  [2100, 11, new Date(2100, 10, 29), 31, new Date(2101, 0, 9)],
])('the page of %i-%i is six weeks from a Monday', (year, month, first, ownDays, last) => {
  const cells = daysOfMonthPage(year, month);
  expect([cells.length, cells[0]?.date, cells.at(-1)?.date]).toEqual([42, first, last]);
  expect(cells.filter((cell) => cell.isCurrentMonth)).toHaveLength(ownDays);
});

// For 2098 the twelve years would end in 2104. The limit cuts that to 2100 and the start moves
// back to 2089. Between 2020 and 2026 there are only seven years to show.
test.each([
  [2024, 1900, 2100, 2019, 2030],
  [2026, 2000, 2026, 2015, 2026],
  [2001, 2000, 2026, 2000, 2011],
  [2024, 2020, 2026, 2020, 2026],
  [2098, 1900, 2100, 2089, 2100],
])('%i within %i to %i shows the years %i to %i', (year, min, max, first, last) => {
  const years = yearsOfPage(year, { minDate: new Date(min, 0, 1), maxDate: new Date(max, 0, 1) });
  expect([years[0], years.at(-1)]).toEqual([first, last]);
});

test.each([
  ['back from April to a March that is only partly allowed', DAY, 2000, 3, -1, true],
  ['back from that March', DAY, 2000, 2, -1, false],
  ['on from May to a June that is only partly allowed', DAY, 2030, 4, 1, true],
  ['on from that June', DAY, 2030, 5, 1, false],
  ['back from the first year', MONTH, 2000, 5, -1, false],
  ['on to the last year', MONTH, 2029, 11, 1, true],
  ['back by twelve years from the eleventh', YEAR, 2011, 0, -1, false],
  ['back by twelve years from the twelfth', YEAR, 2012, 0, -1, true],
] as const)('turning %s', (_, mode, year, month, step, isAllowed) => {
  // Both limits lie in the middle of a month, so March 2000 and June 2030 count as reachable
  // although some of their days cannot be picked.
  const limits = { minDate: new Date(2000, 2, 15), maxDate: new Date(2030, 5, 15) };
  expect(canTurnPage(mode, year, month, step, limits)).toBe(isAllowed);
});
