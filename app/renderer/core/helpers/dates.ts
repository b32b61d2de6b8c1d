import { dayjs, formatDay } from '../formats';
import { localizationManager } from '../i18n';

/** Milliseconds since 1970, also as a text of digits, or whatever else the date library reads as a moment. */
export type Time = dayjs.ConfigType;

function toDate(time: Time): dayjs.Dayjs {
  return dayjs(typeof time === 'string' && /^\d+$/.test(time) ? Number(time) : time);
}

const isToday = (date: dayjs.Dayjs) => date.toDate().toDateString() === new Date().toDateString();

export function now(): number {
  return Date.now();
}

export function formatChatDate(time: Time): string {
  const date = toDate(time);
  return date.format(isToday(date) ? 'LT' : 'LL');
}

export function formatFullDate(time: Time, format = 'LL LT'): string {
  return toDate(time).format(format);
}

export function formatMediaDate(time: Time): string {
  const date = toDate(time);
  return date.format(dayjs().diff(date, 'year') < 1 ? 'MMMM' : 'MMMM YYYY');
}

export function formatMessageDate(time: Time): string {
  const date = toDate(time ?? null);
  return date.isValid() ? date.format('LT') : '';
}

/** Of messages and of calls. Takes a moment, or a day written in the user's date format. */
export function formatChatBlockDay(day: Time): string {
  const isWrittenDay = typeof day === 'string' && /^\d+\D\d+\D\d+$/.test(day);
  return formatDay(isWrittenDay ? dayjs(day, 'LL') : toDate(day), 'LLLL');
}

export const formatCallBlockDay = formatChatBlockDay;

export function formatDate(time: Time, format?: string | false): string | null {
  return time ? toDate(time).format(format || undefined) : null;
}

export function formatLastSeenDate(time: Time): string {
  const date = toDate(time);
  const clock = date.format('LT');
  if (isToday(date)) return `${localizationManager.get('last-seen-at')}  ${clock}`;
  if (date.isSame(dayjs().subtract(1, 'day'), 'day'))
    return `${localizationManager.get('last-seen-yesterday-at')} ${clock}`;
  return `${date.format('LL')} ${localizationManager.get('last-seen-at')} ${clock}`;
}
