/*
 * Asks for a confirmation through an event on the app channel. Nothing is returned: the answer
 * arrives as a call of `action` or `cancel`, and without an answerKey the button has the text of
 * 'ok'.
 */
import type { ConfirmModalOptions } from '../components/popup';
import { APP_EVENTS, channel } from '../core/bus';
import { localizationManager } from '../core/i18n';

export interface Question {
  title: string;
  message: string;
  answerKey?: string;
  isDanger?: boolean;
}

export function askFirst(
  { title, message, answerKey = 'ok', isDanger }: Question,
  action: () => unknown,
  cancel?: () => void,
): void {
  channel('app-channel').trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, {
    title,
    message,
    cancelBtn: localizationManager.get('cancel'),
    submits: [{ title: localizationManager.get(answerKey), action, isDanger }],
    cancel,
  } satisfies ConfirmModalOptions);
}
