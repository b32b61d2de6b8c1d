import { dayjs } from './dayjs';

/** A day in the pattern for chats. Its year is named unless it is that of `reference`. */
export function formatDay(date: dayjs.Dayjs, pattern: string, reference = dayjs()): string {
  return date.format(date.year() === reference.year() ? pattern : `${pattern}, YYYY`);
}
