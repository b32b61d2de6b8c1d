import type { RequestFailure } from '../../connection/rest';
import { localizationManager } from '../../core/i18n';

/** Why the call could not be placed, or the running one of the room not be joined. */
export function callFailureTexts(failure: RequestFailure & { message?: string }, isRunning: boolean) {
  const { status, statusText, responseJSON, code: ownCode, message } = failure;
  const code = status || responseJSON?.errCode || ownCode || '';
  const reason = responseJSON?.message || statusText || message || '';
  const text = (key: string) => localizationManager.get(key);
  return {
    title: text(isRunning ? 'connected-conference-error' : 'created-conference-error'),
    message: text(isRunning ? 'unexpected-error-call-connected-server' : 'unexpected-error-call-created-server'),
    infoMessage: `${text('create-call-warning-message')} ${code}, Conference creation failed: ${reason} `,
  };
}
