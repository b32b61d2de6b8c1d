/*
 * Turns a numeric socket error code into a localized modal dialog that also shows the code itself.
 */
import { ConfirmModalView } from '../../components/popup';
import { ErrorCodes } from '../../core/consts';
import { localizationManager } from '../../core/i18n';

/** Shows the socket errors that have a text, one at a time. */
export class SocketErrorAlert {
  private alertDialogView?: ConfirmModalView;

  show(code: number): void {
    const key = Object.hasOwn(ErrorCodes, code) && ErrorCodes[code];
    if (!key) return;
    // A code without a text has returned by now and leaves an open dialog alone; a known one
    // replaces it.
    this.alertDialogView?.remove();
    this.alertDialogView = new ConfirmModalView({
      isAlert: true,
      title: localizationManager.get('API-error'),
      message: localizationManager.get(key),
      infoMessage: String(code),
    });
    document.querySelector('#main-modal')?.append(this.alertDialogView.render().el);
  }
}
