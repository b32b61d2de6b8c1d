export { createI18nModule, type FeatureDictionary } from './createI18nModule';
export type { DictionaryKey } from './dictionaries';
export { I18nStore } from './I18nStore';
export { getSupportedLanguage, type Language } from './language';
export { LocalizationManager, localizationManager } from './localizationManager';
export { useDateTimeFormat } from './useDateTimeFormat';
export { useRegionalDateField } from './useRegionalDateField';
