import { ConfirmModalView } from '../components/popup';
import { localizationManager } from '../core/i18n';

const ALERT_MS = 20_000;

/** Tells that a chat takes no forward or no file. The caller removes the alert when it goes itself. */
export function showRefusal(messageKey: string): ConfirmModalView {
  return new ConfirmModalView({
    title: localizationManager.get('error'),
    message: localizationManager.get(messageKey),
    isAlert: true,
    duration: ALERT_MS,
  }).open();
}
