/**
 * Names the modes, page steps and text keys that the calendar's state, header and views share.
 */
export enum CALENDAR_SELECTION_MODE {
  SINGLE = 'single',
  RANGE = 'range',
}

export enum CALENDAR_VIEW_MODE {
  DAY = 'day',
  MONTH = 'month',
  YEAR = 'year',
}

export enum CALENDAR_SCROLL_DIRECTION {
  PREV = 'prev',
  NEXT = 'next',
}

/**
 * Twelve is also the length of a full page in yearsOfPage.
 */
export const YEARS_SCROLL_OFFSET = { PREV: -12, NEXT: 12 } as const;

/**
 * Monday comes first, as in daysOfMonthPage, and the length is the column count for the arrow
 * keys.
 */
export const CALENDAR_WEEKDAY = [
  'calendar.day.monday',
  'calendar.day.tuesday',
  'calendar.day.wednesday',
  'calendar.day.thursday',
  'calendar.day.friday',
  'calendar.day.saturday',
  'calendar.day.sunday',
] as const;

/**
 * The index equals Date's month number, 0 to 11.
 */
export const CALENDAR_MONTH = [
  'calendar.month.january',
  'calendar.month.february',
  'calendar.month.march',
  'calendar.month.april',
  'calendar.month.may',
  'calendar.month.june',
  'calendar.month.july',
  'calendar.month.august',
  'calendar.month.september',
  'calendar.month.october',
  'calendar.month.november',
  'calendar.month.december',
] as const;
