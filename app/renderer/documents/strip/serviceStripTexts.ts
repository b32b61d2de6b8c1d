/*
 * Holds the Russian and English labels that the service strip shows.
 */
import { createI18nModule } from '../../core/i18n';

export const serviceStripTexts = createI18nModule({
  services: { ru: 'Сервисы', en: 'Services' },
  back: { ru: 'Назад', en: 'Back' },
  reload: { ru: 'Обновить', en: 'Reload' },
});
