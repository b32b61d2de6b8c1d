import { toHMS } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';

/** "1 h", "2 min 5 sec" or "42 sec": in a list, what has lasted for hours needs no minutes. */
export function callLength(lengthMs: number): string {
  if (!Number.isFinite(lengthMs)) return '';
  const { hours, minutes, seconds } = toHMS(Math.max(0, lengthMs) / 1000);
  const text = (key: 'hour-short' | 'minute-short' | 'second-short') => localizationManager.get(key);
  if (hours > 0) return `${hours} ${text('hour-short')}`;
  const rest = `${seconds} ${text('second-short')}`;
  return minutes > 0 ? `${minutes} ${text('minute-short')} ${rest}` : rest;
}
