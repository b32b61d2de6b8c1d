import { APP_EVENTS, channel } from '../bus';
import { ErrorCodes, responsecodeAcsessToken, socketUnauthorized } from '../consts';
import { localizationManager } from '../i18n';

const HTTP_UNAUTHORIZED = 401;

/** A token refresh or a logout answers these, and the user sees that. */
const SILENT_CODES = [HTTP_UNAUTHORIZED, responsecodeAcsessToken, socketUnauthorized];

/** Asks the main layout for a popup that only tells something. Both texts are dictionary keys. */
export function showAlert(titleKey: string, messageKey?: string): void {
  channel('app-channel').trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, {
    title: localizationManager.get(titleKey),
    ...(messageKey && { message: localizationManager.get(messageKey) }),
    cancelBtn: localizationManager.get('close'),
  });
}

/** Shows the text of a server's failure code or an HTTP status; the general text for any it doesn't know. */
export function handleAPIErrors(code?: number | string): void {
  if (SILENT_CODES.includes(Number(code))) return;
  showAlert(ErrorCodes[Number(code)] || 'something-went-wrong');
}
