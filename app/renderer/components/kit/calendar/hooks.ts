/*
 * Links the calendar's pure functions to React: it memoizes the page of days and the day tests,
 * and chooses what the arrows do in each view.
 */
import { useMemo } from 'react';
import { useCalendar } from './CalendarProvider';
import { canTurnPage, daysOfMonthPage } from './calendarPages';
import { CALENDAR_SCROLL_DIRECTION, CALENDAR_VIEW_MODE } from './constants';
import { dayPredicates, type Selection } from './selection';

export const useCalendarDays = (year: number, month: number, total?: number) =>
  useMemo(() => daysOfMonthPage(year, month, total), [year, month, total]);

/**
 * Callers may pass the whole calendar. Only these three fields are dependencies, so turning a page
 * keeps the same tests.
 */
export const useDateState = ({ selectedStart, selectedEnd, selectionMode }: Selection) =>
  useMemo(
    () => dayPredicates({ selectedStart, selectedEnd, selectionMode }),
    [selectedStart, selectedEnd, selectionMode],
  );

/**
 * The steps must agree with canTurnPage, which checks a year in the month view, twelve years in
 * the year view and otherwise a month.
 */
function pageTurns(calendar: ReturnType<typeof useCalendar>) {
  switch (calendar.viewMode) {
    case CALENDAR_VIEW_MODE.MONTH:
      return { handlePrev: calendar.handlePrevYear, handleNext: calendar.handleNextYear };
    case CALENDAR_VIEW_MODE.YEAR:
      return {
        handlePrev: () => calendar.handleYearsChange(CALENDAR_SCROLL_DIRECTION.PREV),
        handleNext: () => calendar.handleYearsChange(CALENDAR_SCROLL_DIRECTION.NEXT),
      };
    default:
      return { handlePrev: calendar.handlePrevMonth, handleNext: calendar.handleNextMonth };
  }
}

export function useCalendarNavigation() {
  const calendar = useCalendar();
  const { viewMode, currentYear, currentMonth, handleReset } = calendar;
  return {
    ...pageTurns(calendar),
    handleReset,
    // The calendar itself serves as the limits, since it carries minDate and maxDate.
    isPrevDisabled: () => !canTurnPage(viewMode, currentYear, currentMonth, -1, calendar),
    isNextDisabled: () => !canTurnPage(viewMode, currentYear, currentMonth, 1, calendar),
  };
}
