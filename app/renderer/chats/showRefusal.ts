import { tell } from '../core/alerts';
import { localizationManager } from '../core/i18n';

const ALERT_MS = 20_000;

/** The chat takes no forward or no file, or has gone. Long enough for whoever comes back from another window. */
export function showRefusal(messageKey: string): void {
  void tell({
    title: localizationManager.get('error'),
    message: localizationManager.get(messageKey),
    isAlert: true,
    duration: ALERT_MS,
  });
}
