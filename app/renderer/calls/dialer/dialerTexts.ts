import { createI18nModule } from '../../core/i18n';

export const dialerTexts = createI18nModule({ dialer: { ru: 'Набор номера', en: 'Dial a number' } });
