import { tell } from '../../core/alerts';
import { localizationManager } from '../../core/i18n';

const MESSAGE_KEYS = {
  offline: 'upload-file-warning-offline',
  tooLarge: 'upload-file-warning-file-size-exceed-message',
  unreadable: 'upload-file-warning-not-supported-type',
  empty: 'upload-file-warning-upload-empty-file-message',
};

/** Many files with the same trouble give one alert. */
export function showUploadAlert(reason: keyof typeof MESSAGE_KEYS): void {
  void tell({
    title: localizationManager.get('upload-file-warning-title'),
    message: localizationManager.get(MESSAGE_KEYS[reason]),
    isAlert: true,
    topic: `upload ${reason}`,
  });
}
