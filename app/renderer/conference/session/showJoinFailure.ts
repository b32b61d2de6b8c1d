/*
 * Tells the user in one alert that a call failed, with code and reason drawn from an HTTP answer
 * or a plain error.
 */
import { tell } from '../../core/alerts';
import { localizationManager } from '../../core/i18n';

interface JoinFailure {
  status?: number;
  statusText?: string;
  responseJSON?: { errCode?: number; message?: string };
  code?: number | string;
  message?: string;
}

export function showJoinFailure(failure: JoinFailure): void {
  // A null failure is accepted too and leaves code and reason blank.
  const { status, statusText, responseJSON, code, message } = failure ?? {};
  const text = (key: string) => localizationManager.get(key);
  // A status of 0 counts as absent: { status: 0, code: 7 } shows 7.
  const shownCode = status || responseJSON?.errCode || code || '';
  const reason = responseJSON?.message || statusText || message || '';
  void tell({
    title: text('server-call-unavailable'),
    message: text('unexpected-error-call-vesko'),
    infoMessage: `${text('create-call-warning-message')} ${shownCode}, Media conference creation failed: ${reason}`,
    cancelBtn: text('close'),
  });
}
