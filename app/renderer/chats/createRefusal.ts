import { ConfirmModalView } from '../components/popup';
import { localizationManager } from '../core/i18n';

const ALERT_MS = 20_000;

/** The alert that a chat takes no forward, or no file. */
export function createRefusal(messageKey: string): ConfirmModalView {
  return new ConfirmModalView({
    title: localizationManager.get('error'),
    message: localizationManager.get(messageKey),
    isAlert: true,
    duration: ALERT_MS,
  });
}
