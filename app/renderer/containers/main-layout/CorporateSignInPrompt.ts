import type { ConfirmModalOptions } from '../../components/popup';
import { wasAborted } from '../../connection/rest';
import { appStateManager } from '../../core/app-state';
import { BROADCAST_CHANNEL_MESSAGE, LocalStorageSignInError } from '../../core/consts';
import { signinByNerloOmbra } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { localStorageManager } from '../../core/storage';
import { DocumentService } from '../../records/documents';

interface ConfirmationSlot {
  open(options: ConfirmModalOptions): void;
  close(): void;
}

/** Asks a signed-in user to sign in to the corporate server again, and follows the window in which that happens. */
export class CorporateSignInPrompt {
  /** Messages of the window channel concern this prompt only once its button was pressed. */
  private isWaiting = false;
  private settingsRequest?: { abort(): void };

  constructor(private readonly slot: ConfirmationSlot) {}

  open(): void {
    const signIn = () => {
      this.isWaiting = true;
      signinByNerloOmbra();
    };
    this.slot.open({
      title: localizationManager.get('session-is-over'),
      message: localizationManager.get('sign-in-by-nerlo-and-try-letter'),
      cancelBtn: localizationManager.get('cancel'),
      submits: [{ title: localizationManager.get('sign-in-by-nerlo'), action: signIn }],
      isCloseAfterSubmit: false,
    });
  }

  handleWindowClose(message: unknown): void {
    if (!this.isWaiting) return;
    if (message === BROADCAST_CHANNEL_MESSAGE.ERROR_SIGN_IN_BY_OMBRA_2024) this.showError();
    if (message === BROADCAST_CHANNEL_MESSAGE.CLOSE_WINDOW) this.slot.close();
    if (message === BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024) {
      this.slot.close();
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
    this.slot.open({
      title: localizationManager.get('error'),
      message: localStorageManager.get(LocalStorageSignInError) ?? localizationManager.get('something-went-wrong'),
      cancelBtn: localizationManager.get('cancel'),
    });
  }
}
