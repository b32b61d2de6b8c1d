import { type RequestFailure, wasAborted } from '../../../connection/rest';
import { tell } from '../../../core/alerts';
import { createI18nModule } from '../../../core/i18n';

const HTTP_UNAUTHORIZED = 401;

const deletionTexts = createI18nModule({
  title: { ru: 'Ошибка API', en: 'API error' },
  message: { ru: 'Попробуйте позже', en: 'Try again later' },
  close: { ru: 'Закрыть', en: 'Close' },
});

/** A group that the server did not delete stays in its list, and the user is told why. */
export function showDeletionFailure(failure: RequestFailure): void {
  if (wasAborted(failure) || failure.status === HTTP_UNAUTHORIZED) return;
  const { t } = deletionTexts();
  void tell({
    title: t('title'),
    message: t('message'),
    cancelBtn: t('close'),
  });
}
