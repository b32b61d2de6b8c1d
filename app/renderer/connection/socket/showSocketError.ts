import { tell } from '../../core/alerts';
import { ErrorCodes } from '../../core/consts';
import { localizationManager } from '../../core/i18n';

/** Shows a socket error that has a text. */
export function showSocketError(code: number): void {
  const key = Object.hasOwn(ErrorCodes, code) && ErrorCodes[code];
  if (!key) return;
  void tell({
    isAlert: true,
    title: localizationManager.get('API-error'),
    message: localizationManager.get(key),
    infoMessage: String(code),
  });
}
