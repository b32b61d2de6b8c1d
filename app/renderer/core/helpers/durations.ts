import { dayjs, formatClock } from '../formats';
import { localizationManager } from '../i18n';

/** Such as "1 min  5 sec". Runs of blanks stay: the text is shown in markup, where they count as one. */
export function formatDuration(durationMs: number): string {
  const duration = dayjs.duration(durationMs);
  const withUnit = (count: number, unitKey: string) =>
    count > 0 ? `${count} ${localizationManager.get(unitKey)} ` : '';
  return [
    withUnit(duration.days(), 'day-short'),
    withUnit(duration.hours(), 'hour-short'),
    withUnit(duration.minutes(), 'minute-short'),
    withUnit(duration.seconds(), 'second-short'),
  ]
    .join(' ')
    .trim();
}

export function toHMS(totalSeconds: number | string): { hours: number; minutes: number; seconds: number } {
  const whole = Math.trunc(Number(totalSeconds)) || 0;
  return { hours: Math.floor(whole / 3600), minutes: Math.floor(whole / 60) % 60, seconds: whole % 60 };
}

/** Minutes and seconds within the hour. */
export function prettifyTime(totalSeconds: number): string {
  const { minutes, seconds } = toHMS(totalSeconds);
  return formatClock(minutes, seconds);
}

export function formatTimeDigits(totalSeconds: number): { minutes: string; seconds: string } {
  const { hours, minutes, seconds } = toHMS(totalSeconds);
  return { minutes: formatClock(hours * 60 + minutes), seconds: formatClock(seconds) };
}
