/*
 * Tells the user why a file cannot be attached or sent. Four of the reasons are looked up in the
 * shared localization by key, while `changed` has its text in this module.
 */
import { tell } from '../../core/alerts';
import { createI18nModule, localizationManager } from '../../core/i18n';

const MESSAGE_KEYS = {
  offline: 'upload-file-warning-offline',
  tooLarge: 'upload-file-warning-file-size-exceed-message',
  unreadable: 'upload-file-warning-not-supported-type',
  empty: 'upload-file-warning-upload-empty-file-message',
};

const texts = createI18nModule({
  changed: {
    ru: 'Файл изменился после того, как вы его прикрепили. Прикрепите его еще раз',
    en: 'The file has changed since you attached it. Attach it again',
  },
});

/** Many files with the same trouble give one alert. */
export function showUploadAlert(reason: keyof typeof MESSAGE_KEYS | 'changed'): void {
  // The reason is part of the topic, so files with different troubles do not share one. Nobody
  // waits for the alert to be closed.
  void tell({
    title: localizationManager.get('upload-file-warning-title'),
    message: reason === 'changed' ? texts().t(reason) : localizationManager.get(MESSAGE_KEYS[reason]),
    isAlert: true,
    topic: `upload ${reason}`,
  });
}
