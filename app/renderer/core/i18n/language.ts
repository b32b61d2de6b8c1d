import { SUPPORTED_LANGUAGE_LIST } from '../consts';

/** The page only ever selects Russian or English; the others are columns of some feature dictionaries. */
export const LANGUAGE = SUPPORTED_LANGUAGE_LIST;

export type Language = (typeof LANGUAGE)[keyof typeof LANGUAGE];

export type PageLanguage = typeof LANGUAGE.RUSSIAN | typeof LANGUAGE.ENGLISH;

/** The page's language for a browser language tag such as "ru-RU". */
export function getSupportedLanguage(tag: string): PageLanguage {
  return tag.slice(0, 2).toLowerCase() === LANGUAGE.RUSSIAN ? LANGUAGE.RUSSIAN : LANGUAGE.ENGLISH;
}
