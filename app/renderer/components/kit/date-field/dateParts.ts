import { compareDays, type DateLimits } from '../dates';

export const DATE_PART = { DAY: 'day', MONTH: 'month', YEAR: 'year' } as const;
export type DatePartKind = (typeof DATE_PART)[keyof typeof DATE_PART];

export enum VALIDATION_RESULT {
  INVALID_DATE = 'invalid-date',
  MIN = 'min',
  MAX = 'max',
}

export type DateParts = Record<DatePartKind, number | null>;

interface FormedDate {
  date: Date | null;
  validationResult: VALIDATION_RESULT | null;
}

export function getDatePartValue(date: Date | null | undefined, part: DatePartKind): number | null {
  if (!date || Number.isNaN(date.getTime())) return null;
  return { day: date.getDate(), month: date.getMonth() + 1, year: date.getFullYear() }[part] ?? null;
}

export const partsOf = (date: Date | null): DateParts => ({
  day: getDatePartValue(date, DATE_PART.DAY),
  month: getDatePartValue(date, DATE_PART.MONTH),
  year: getDatePartValue(date, DATE_PART.YEAR),
});

export function checkDate(date: Date | null, { minDate, maxDate }: DateLimits): VALIDATION_RESULT | null {
  if (!date) return null;
  if (Number.isNaN(date.getTime())) return VALIDATION_RESULT.INVALID_DATE;
  if (compareDays(date, minDate) < 0) return VALIDATION_RESULT.MIN;
  return compareDays(date, maxDate) > 0 ? VALIDATION_RESULT.MAX : null;
}

/** The date that the parts name, at the current time of day. A day past the month's end means its last day. */
export function formDate({ day, month, year }: DateParts, limits: DateLimits): FormedDate {
  if (day === null && month === null && year === null) return { date: null, validationResult: null };
  if (!day || !month || year === null) return { date: null, validationResult: VALIDATION_RESULT.INVALID_DATE };

  // Not the constructor: it reads the years 0 to 99 as 1900 to 1999.
  const date = new Date();
  date.setFullYear(year, month, 0);
  date.setDate(Math.min(day, date.getDate()));
  const validationResult = checkDate(date, limits);
  return { date: validationResult ? null : date, validationResult };
}
