/**
 * Lists the supported languages and gives date and time formats a number each. Each format has two
 * tables, one from name to number and one from number to pattern, which must be changed together.
 */
export const SUPPORTED_LANGUAGE_LIST = {
  RUSSIAN: 'ru',
  ENGLISH: 'en',
  SPANISH: 'es',
  PORTUGUESE_BRAZIL: 'pt-BR',
  INDONESIAN: 'id',
} as const;

/** Index into a dictionary entry's six case forms. */
export const CASES = {
  NOMINATIVE: 0,
  GENITIVE: 1,
  DATIVE: 2,
  ACCUSATIVE: 3,
  INSTRUMENTAL: 4,
  PREPOSITIONAL: 5,
} as const;

export const DATE_FORMAT_IDS = {
  'DD.MM.YYYY': 1,
  'MM/DD/YYYY': 2,
  'DD/MM/YYYY': 3,
  'YYYY/MM/DD': 4,
  'YYYY-MM-DD': 5,
} as const;

/**
 * The reverse of `DATE_FORMAT_IDS`. A number outside 1 to 5 gives undefined, although the type
 * promises a string.
 */
export const DATE_FORMAT: Readonly<Record<number, string>> = {
  1: 'DD.MM.YYYY',
  2: 'MM/DD/YYYY',
  3: 'DD/MM/YYYY',
  4: 'YYYY/MM/DD',
  5: 'YYYY-MM-DD',
};

export const TIME_FORMAT_IDS = { TIME_24: 1, TIME_12: 2 } as const;

/**
 * Keyed by `TIME_FORMAT_IDS`.
 */
export const TIME_FORMAT: Readonly<Record<number, string>> = { 1: 'H:mm', 2: 'hh:mm a' };

export const DATE_FORMAT_CHAT_DIALOG_IDS = { 'DD MMM': 1, 'MMMM DD': 2, 'MMM DD': 3 } as const;

export const DATE_FORMAT_CHAT_DIALOG: Readonly<Record<number, string>> = { 1: 'DD MMM', 2: 'MMMM DD', 3: 'MMM DD' };

export const BYTE = 8;
export const COUNT_HOURS_IN_DAY = 24;
export const COUNT_MINUTE_IN_HOUR = 60;
export const TIME_EQUAL_ZERO = 0;
