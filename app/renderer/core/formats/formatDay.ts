import { dayjs } from './dayjs';

/** The day of messages or calls, in the pattern for chats: "Today", "Thursday, 13 Mar.", "11 Mar.", "20 Mar., 2024". */
export function formatDay(date: dayjs.Dayjs, pattern: string): string {
  const [today, yesterday] = [dayjs(), dayjs().subtract(1, 'day')];
  if (date.isSame(today, 'day') || date.isSame(yesterday, 'day')) return date.calendar();
  if (yesterday.diff(date, 'day') < 7) return date.format(`dddd, ${pattern}`);
  return date.format(date.year() === today.year() ? pattern : `${pattern}, YYYY`);
}
