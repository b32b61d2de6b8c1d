/*
 * Holds a calendar's view mode, shown date and selection, and returns them with the handlers that
 * change them. The selection comes from `value` if the caller gives one and from the hook's own
 * state otherwise. Presses go through selectDay and are reported to the caller, while paging only
 * moves the shown date.
 */
import { useMemo, useState } from 'react';
import { type DateLimits, isSameDay, isWithinLimits, nearestWithinLimits } from '../dates';
import {
  CALENDAR_SCROLL_DIRECTION,
  type CALENDAR_SELECTION_MODE,
  type CALENDAR_VIEW_MODE,
  YEARS_SCROLL_OFFSET,
} from './constants';
import { type DateRange, selectDay } from './selection';

export interface CalendarOptions extends DateLimits {
  /** Left out, the calendar keeps the selection itself. */
  value?: DateRange;
  /**
   * Called for each accepted press, so in range mode the first press already reports a start with
   * a null end.
   */
  onSelectDate?: (selection: DateRange) => void;
  selectionMode: CALENDAR_SELECTION_MODE;
  initialViewMode: CALENDAR_VIEW_MODE;
}

export type CalendarState = ReturnType<typeof useCalendarState>;

const NOTHING: DateRange = { start: null, end: null };

/**
 * Compares whole days, so a changed time on a known day does not count as new.
 */
const isNewDay = (day: Date | null, known: DateRange) =>
  !!day && !isSameDay(day, known.start) && !isSameDay(day, known.end);

export function useCalendarState({
  value,
  onSelectDate,
  selectionMode,
  initialViewMode,
  minDate,
  maxDate,
}: CalendarOptions) {
  const [viewMode, changeViewMode] = useState(initialViewMode);
  // The last selection pressed here or received. It is kept even when `value` is in charge, to
  // recognise a press that comes back from the caller.
  const [known, setKnown] = useState(value ?? NOTHING);
  const [shownDate, setShownDate] = useState(() => value?.start ?? value?.end ?? new Date());
  const [lastValue, setLastValue] = useState(value);
  const { start, end } = value ?? known;

  // A day set from outside is brought into view; one pressed here never moves the page under the pointer.
  if (
    value &&
    (value.start?.getTime() !== lastValue?.start?.getTime() || value.end?.getTime() !== lastValue?.end?.getTime())
  ) {
    // If the 5th is pressed and the caller passes it back, `known` already holds it and the page
    // stays. A day typed elsewhere is not known and is shown.
    const newDay = [value.start, value.end].find((day) => isNewDay(day, known));
    if (newDay) setShownDate(newDay);
    // Setting state while rendering makes React render again at once. Storing the value makes the
    // condition false then, which ends the loop.
    setLastValue(value);
    setKnown(value);
  }

  // An onSelectDate that is new on each render defeats this memo and gives the context's readers a
  // new object each time.
  return useMemo(() => {
    const limits = { minDate, maxDate };
    const currentDate = nearestWithinLimits(shownDate, limits);
    const currentYear = currentDate.getFullYear();
    const currentMonth = currentDate.getMonth();
    // Date carries months over, so month -1 of 2024 is December 2023. Using the first avoids
    // skipping a month: 31 January plus one month would land in March.
    const show = (year: number, month = currentMonth) => setShownDate(new Date(year, month, 1));
    return {
      viewMode,
      changeViewMode,
      currentDate,
      currentYear,
      currentMonth,
      ...limits,
      selectedStart: start,
      selectedEnd: end,
      selectedYear: (start ?? currentDate).getFullYear(),
      selectedMonth: (start ?? currentDate).getMonth(),
      hasSelectedYear: !!start,
      hasSelectedMonth: !!start,
      isDateInRange: (day: Date) => isWithinLimits(day, limits),
      handleDateClick(day: Date) {
        // The day buttons are disabled outside the limits, but the handler may be called from
        // elsewhere.
        if (!isWithinLimits(day, limits)) return;
        const selection = selectDay({ start, end }, day, selectionMode);
        setKnown(selection);
        onSelectDate?.(selection);
      },
      handleMonthSelect: (month: number) => show(currentYear, month),
      handleYearSelect: (year: number) => show(year),
      handlePrevMonth: () => show(currentYear, currentMonth - 1),
      handleNextMonth: () => show(currentYear, currentMonth + 1),
      handlePrevYear: () => show(currentYear - 1),
      handleNextYear: () => show(currentYear + 1),
      handleYearsChange: (direction: CALENDAR_SCROLL_DIRECTION) =>
        show(currentYear + YEARS_SCROLL_OFFSET[direction === CALENDAR_SCROLL_DIRECTION.PREV ? 'PREV' : 'NEXT']),
      handleReset: () => setShownDate(new Date()),
    };
  }, [viewMode, shownDate, start, end, minDate, maxDate, selectionMode, onSelectDate]);
}
