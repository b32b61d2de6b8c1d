import { maskSecrets } from '../../../shared/logging';
import { dayjs } from '../../core/formats';

/** The tail that the connection's log lines share. */
export function timeStamp(): string {
  return `, time: ${dayjs().format('HH:mm:ss')}`;
}

/** A payload as a log may hold it. The host copies the page's console into its log file. */
export function loggable(payload: unknown): string {
  try {
    return maskSecrets(
      payload instanceof Error ? `${payload.name}: ${payload.message}` : String(JSON.stringify(payload)),
    );
  } catch {
    return '[not printable]';
  }
}
