/*
 * Opens a notice from two dictionary keys: the localization manager turns them into texts, and the
 * caller gets the view already open.
 */
import type { ServiceSet } from '../../core/injector';
import { ConfirmModalView } from './ConfirmModalView';

export class DialogService {
  constructor(private readonly localizationManager: { get(key: string): string }) {}

  /** Title and message are dictionary keys. */
  info({ title, message }: { title: string; message: string }): ConfirmModalView {
    // It has no submit buttons, so Enter closes it. It is opened directly, not through the dialog
    // host.
    return new ConfirmModalView({
      title: this.localizationManager.get(title),
      message: this.localizationManager.get(message),
    }).open();
  }
}

export const dialogServices: ServiceSet = {
  register(container) {
    container.set('dialog.service', () => new DialogService(container.get('localization.manager')));
  },
};

declare module '../../core/injector' {
  interface PageServices {
    'dialog.service': DialogService;
  }
}
