/*
 * Builds the lookup from text keys to texts for one language.
 */
import en from '../../../features/i18n/resource/en.translation.json';
import ru from '../../../features/i18n/resource/ru.translation.json';
import type { LanguageShortName } from '../../../shared/records';

export interface Translator {
  readonly language: LanguageShortName;
  /** A key that no dictionary holds is its own text. */
  t(key: string): string;
}

const dictionaries: Record<`${LanguageShortName}`, Record<keyof typeof ru, string>> = { ru, en };

export function createTranslator(language: LanguageShortName): Translator {
  // Later spreads win: for "en" the order is en, ru, en, so English prevails and a key found only
  // in the Russian file still gets its Russian text.
  const texts = new Map(Object.entries({ ...en, ...ru, ...dictionaries[language] }));
  return { language, t: (key) => texts.get(key) ?? key };
}
