/*
 * Shows the question, starts the sign-in and then reacts to what the other window reports: an
 * error replaces the question with a message, a closed window just closes it, and a success also
 * loads the modules into the app state. One stored close function serves whichever dialog was
 * opened last.
 */
import { wasAborted } from '../../connection/rest';
import { ask, type Ending, tell } from '../../core/alerts';
import { appStateManager } from '../../core/app-state';
import { BROADCAST_CHANNEL_MESSAGE, LocalStorageSignInError } from '../../core/consts';
import { signinByNerloOmbra } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { localStorageManager } from '../../core/storage';
import { DocumentService } from '../../records/documents';

/** Asks a signed-in user to sign in to the corporate server again, and follows the window in which that happens. */
export class CorporateSignInPrompt {
  /** Messages of the window channel concern this prompt only once its button was pressed. */
  private isWaiting = false;
  private settingsRequest?: { abort(): void };
  private close = () => {};
  /**
   * Hands over the dialog's close function when the dialog takes up this ending, which lets later
   * messages close it from outside. The returned cleanup has nothing to undo.
   */
  private readonly ending: Ending = (close) => {
    this.close = close;
    return () => {};
  };

  open(): void {
    // The question stays open until that window answers.
    const signIn = () => {
      this.isWaiting = true;
      signinByNerloOmbra();
      // Returning false keeps the dialog from closing on the button.
      return false;
    };
    void ask({
      title: localizationManager.get('session-is-over'),
      message: localizationManager.get('sign-in-by-nerlo-and-try-letter'),
      cancelBtn: localizationManager.get('cancel'),
      answers: [{ title: localizationManager.get('sign-in-by-nerlo') }],
      beforeSubmit: signIn,
      until: [this.ending],
    });
  }

  handleWindowClose(message: unknown): void {
    if (!this.isWaiting) return;
    if (message === BROADCAST_CHANNEL_MESSAGE.ERROR_SIGN_IN_BY_OMBRA_2024) this.showError();
    if (message === BROADCAST_CHANNEL_MESSAGE.CLOSE_WINDOW) this.close();
    if (message === BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024) {
      this.close();
      // The success message can come twice. The second one gives up the first request, so a single
      // answer is stored.
      this.abort();
      this.settingsRequest = DocumentService.getSettings(
        (settings) => appStateManager.setNerloModules(settings),
        (failure) => wasAborted(failure) || this.showError(),
      );
    }
  }

  abort(): void {
    this.settingsRequest?.abort();
  }

  private showError(): void {
    // The question has to go first, because the new dialog replaces the stored close function.
    this.close();
    void tell({
      title: localizationManager.get('error'),
      message: localStorageManager.get(LocalStorageSignInError) ?? localizationManager.get('something-went-wrong'),
      cancelBtn: localizationManager.get('cancel'),
      until: [this.ending],
    });
  }
}
