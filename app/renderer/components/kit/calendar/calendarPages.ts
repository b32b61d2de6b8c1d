import { compareDays, type DateLimits } from '../dates';
import { CALENDAR_VIEW_MODE, YEARS_SCROLL_OFFSET } from './constants';

interface DayCell {
  date: Date;
  isCurrentMonth: boolean;
}

/** Whole weeks from the Monday on or before the first of the month (0 to 11). */
export function daysOfMonthPage(year: number, month: number, total = 42): DayCell[] {
  const leadingDays = (new Date(year, month, 1).getDay() + 6) % 7;
  return Array.from({ length: total }, (_, index) => {
    const date = new Date(year, month, index + 1 - leadingDays);
    return { date, isCurrentMonth: date.getMonth() === month };
  });
}

/** Twelve years with the shown one sixth, pushed back inside the limits. */
export function yearsOfPage(year: number, { minDate, maxDate }: DateLimits): number[] {
  const minYear = minDate.getFullYear();
  const last = Math.min(maxDate.getFullYear(), Math.max(minYear, year - 5) + 11);
  const first = Math.max(minYear, last - 11);
  return Array.from({ length: last - first + 1 }, (_, index) => first + index);
}

/** Whether any day of the month can be picked. The month may run over into a neighbouring year. */
export function isMonthWithinLimits(year: number, month: number, { minDate, maxDate }: DateLimits): boolean {
  return compareDays(new Date(year, month + 1, 0), minDate) >= 0 && compareDays(new Date(year, month, 1), maxDate) <= 0;
}

export function canTurnPage(
  viewMode: CALENDAR_VIEW_MODE,
  year: number,
  month: number,
  step: -1 | 1,
  limits: DateLimits,
): boolean {
  const hasYear = (target: number) => target >= limits.minDate.getFullYear() && target <= limits.maxDate.getFullYear();
  switch (viewMode) {
    case CALENDAR_VIEW_MODE.MONTH:
      return hasYear(year + step);
    case CALENDAR_VIEW_MODE.YEAR:
      return hasYear(year + step * YEARS_SCROLL_OFFSET.NEXT);
    default:
      return isMonthWithinLimits(year, month + step, limits);
  }
}
