import { compareDays, isSameDay } from '../dates';
import { CALENDAR_SELECTION_MODE } from './constants';

/** In single mode the chosen day is the start and there is no end. */
export interface DateRange {
  start: Date | null;
  end: Date | null;
}

/** The first press starts a range and the second ends it, in whichever order the days lie. */
export function selectDay({ start, end }: DateRange, day: Date, mode: CALENDAR_SELECTION_MODE): DateRange {
  if (mode === CALENDAR_SELECTION_MODE.SINGLE || !start || end) return { start: day, end: null };
  // A typed start carries a time of day and would lie after this day's midnight.
  if (isSameDay(day, start)) return { start: day, end: day };
  return compareDays(day, start) < 0 ? { start: day, end: start } : { start, end: day };
}

export interface Selection {
  selectedStart: Date | null;
  selectedEnd: Date | null;
  selectionMode: CALENDAR_SELECTION_MODE;
}

export function dayPredicates({ selectedStart: start, selectedEnd: end, selectionMode }: Selection) {
  const isRangeMode = selectionMode === CALENDAR_SELECTION_MODE.RANGE;
  const spansDays = !!start && !!end && !isSameDay(start, end);
  return {
    isToday: (day: Date) => isSameDay(day, new Date()),
    isSelected: (day: Date) => !!start && (isSameDay(day, start) || (isRangeMode && isSameDay(day, end))),
    isRangeStart: (day: Date) => spansDays && isSameDay(day, start),
    isRangeEnd: (day: Date) => spansDays && isSameDay(day, end),
    isInRange: (day: Date) => spansDays && compareDays(day, start) > 0 && compareDays(day, end) < 0,
  };
}
