/*
 * Pairs a small table of API status texts in Russian and English with its translator.
 */
import { createI18nModule } from './createI18nModule';

export const apiErrorTranslations = {
  ok: { ru: 'OK', en: 'OK' },
  'api-error': { ru: 'Ошибка API', en: 'API error' },
  'try-later': { ru: 'Попробуйте позже', en: 'Try again later' },
};

export const useTranslation = createI18nModule(apiErrorTranslations);
