import { formatClock } from './formatClock';

/** For how long something has run: "05:03", from an hour on "01:02:03". The user's clock setting is for times of day. */
export function clockDuration(durationMs: number): string {
  const seconds = Math.max(0, Math.floor(durationMs / 1000)) || 0;
  const withinTheHour = [Math.floor(seconds / 60) % 60, seconds % 60];
  return seconds < 3600 ? formatClock(...withinTheHour) : formatClock(Math.floor(seconds / 3600), ...withinTheHour);
}
