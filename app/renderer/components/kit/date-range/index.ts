export { CalendarDateRangeModal, type DateRangeOptions, type DateRangeResult } from './CalendarDateRangeModal';
