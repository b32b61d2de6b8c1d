import { createSelectorsModule, createStoreModule } from '../../../shared/stores';
import { getSupportedLanguage, type Language } from './language';

export interface I18nState {
  language: Language;
  setLanguage(language: Language): void;
}

/** The language of the feature dictionaries: the browser's, until the localization manager has heard the host's. */
export const I18nStore = createSelectorsModule(
  createStoreModule<I18nState>(
    (set) => ({
      language: getSupportedLanguage(navigator.language),
      setLanguage: (language) => set({ language }),
    }),
    { name: 'I18nStore' },
  ),
);
