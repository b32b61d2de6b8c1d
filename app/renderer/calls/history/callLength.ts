import { toHMS } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';

/** "1 h 12 min 5 sec", "2 min 5 sec" or "42 sec": no less than the list of the chats tells of the same call. */
export function callLength(lengthMs: number): string {
  if (!Number.isFinite(lengthMs)) return '';
  const { hours, minutes, seconds } = toHMS(Math.max(0, lengthMs) / 1000);
  const parts = [
    [hours, 'hour-short'],
    [minutes, 'minute-short'],
    [seconds, 'second-short'],
  ] as const;
  const first = parts.findIndex(([count], index) => count > 0 || index === parts.length - 1);
  return parts
    .slice(first)
    .map(([count, unit]) => `${count} ${localizationManager.get(unit)}`)
    .join(' ');
}
