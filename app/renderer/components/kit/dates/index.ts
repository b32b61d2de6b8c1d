/** Local calendar days: nothing here looks at the time of day. */

export interface DateLimits {
  minDate: Date;
  maxDate: Date;
}

export const DEFAULT_MIN_DATE = new Date(1900, 0, 1);
export const DEFAULT_MAX_DATE = new Date(2100, 11, 31);

const dayNumber = (date: Date) => date.getFullYear() * 10_000 + date.getMonth() * 100 + date.getDate();

/** Negative when `a` is an earlier day than `b`, 0 on the same day. */
export const compareDays = (a: Date, b: Date) => dayNumber(a) - dayNumber(b);

export const isSameDay = (a: Date, b: Date | null | undefined) => !!b && compareDays(a, b) === 0;

export const isWithinLimits = (date: Date, { minDate, maxDate }: DateLimits) =>
  compareDays(date, minDate) >= 0 && compareDays(date, maxDate) <= 0;

export function nearestWithinLimits(date: Date, { minDate, maxDate }: DateLimits): Date {
  if (compareDays(date, minDate) < 0) return minDate;
  return compareDays(date, maxDate) > 0 ? maxDate : date;
}
