import { IntlMessageFormat } from 'intl-messageformat';
import { type I18nState, I18nStore } from './I18nStore';
import type { Language, PageLanguage } from './language';

type Messages = Record<PageLanguage, string> & Partial<Record<Language, string>>;

/** ICU messages by key and language. */
export type FeatureDictionary<Key extends string = string> = Readonly<Record<Key, Messages>>;

type MessageValues = Record<string, string | number | boolean | null | undefined>;

type Translate<Key extends string = string> = (key: Key, values?: MessageValues) => string;

interface Translation<Key extends string = string> extends I18nState {
  t: Translate<Key>;
}

const ARGUMENT = /\{\s*(\w+)\s*\}/g;

/** "{name}, {time}", whose values stand there as they are. Nothing for a message that quotes, counts or chooses. */
function putValuesIn(message: string, values: MessageValues): string | undefined {
  if (/['{}]/.test(message.replace(ARGUMENT, (_all, name) => (name in values ? '' : '{')))) return undefined;
  return message.replace(ARGUMENT, (_all, name) => String(values[name] || values[name] === 0 ? values[name] : ''));
}

function createTranslate<Key extends string>(dictionary: FeatureDictionary<Key>, language: Language): Translate<Key> {
  const parsedMessages = new Map<Key, IntlMessageFormat>();

  return (key, values) => {
    const message = dictionary[key]?.[language];
    if (message === undefined) {
      console.warn(`[i18n] No template found for key "${key}"`);
      return key;
    }
    // Measured: the formatter's first use takes most of a frame, and most texts have little to format.
    const plain = /[{}']/.test(message) ? putValuesIn(message, values ?? {}) : message;
    if (plain !== undefined) return plain;
    try {
      const parsed =
        parsedMessages.get(key) ?? new IntlMessageFormat(message, language, undefined, { ignoreTag: true });
      parsedMessages.set(key, parsed);
      return [parsed.format(values)].flat().join('');
    } catch (error) {
      console.error(`[i18n] Formatting error for key "${key}":`, error);
      return key;
    }
  };
}

/**
 * Makes a feature's table of texts. It reads a snapshot of the language instead of subscribing, so that views may call
 * it outside a component; `t` stays the same function for as long as the language does.
 */
export function createI18nModule<Key extends string>(dictionary: FeatureDictionary<Key>): () => Translation<Key> {
  const translators: Partial<Record<Language, Translate<Key>>> = {};

  return () => {
    const { language, setLanguage } = I18nStore.getState();
    translators[language] ??= createTranslate(dictionary, language);
    return { t: translators[language], language, setLanguage };
  };
}
