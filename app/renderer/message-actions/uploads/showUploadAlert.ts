import { ConfirmModalView } from '../../components/popup';
import { localizationManager } from '../../core/i18n';

const MESSAGE_KEYS = {
  offline: 'upload-file-warning-offline',
  tooLarge: 'upload-file-warning-file-size-exceed-message',
  unreadable: 'upload-file-warning-not-supported-type',
  empty: 'upload-file-warning-upload-empty-file-message',
};

const shown = new Map<string, ConfirmModalView>();

/** Many files with the same trouble give one alert. */
export function showUploadAlert(reason: keyof typeof MESSAGE_KEYS): void {
  shown.get(reason)?.remove();
  const alert = new ConfirmModalView({
    title: localizationManager.get('upload-file-warning-title'),
    message: localizationManager.get(MESSAGE_KEYS[reason]),
    isAlert: true,
  });
  shown.set(reason, alert);
  document.getElementById('main-modal')?.append(alert.render().el);
}
