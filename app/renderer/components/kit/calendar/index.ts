export { Calendar } from './Calendar';
export { CalendarDayView } from './CalendarDayView';
export { CalendarHeader } from './CalendarHeader';
export { CalendarProvider, useCalendar } from './CalendarProvider';
export { CALENDAR_SELECTION_MODE, CALENDAR_VIEW_MODE } from './constants';
export { useDateState } from './hooks';
export { CalendarMonthView, CalendarYearView } from './periodViews';
export type { DateRange } from './selection';
export { useCalendarState } from './useCalendarState';
