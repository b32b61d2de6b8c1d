export { apiErrorTranslations, useTranslation } from './apiErrorTranslations';
export {
  createI18nModule,
  type FeatureDictionary,
  type MessageValues,
  type Translate,
  type Translation,
} from './createI18nModule';
export { type DictionaryKey, englishDictionary, russianDictionary } from './dictionaries';
export { I18nStore } from './I18nStore';
export { getSupportedLanguage, LANGUAGE, type Language, type PageLanguage } from './language';
export { LocalizationManager, localizationManager } from './localizationManager';
export type { PlaceholderValues } from './placeholders';
export { useDateTimeFormat } from './useDateTimeFormat';
export { type RegionalDateField, useRegionalDateField } from './useRegionalDateField';
