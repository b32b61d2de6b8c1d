import type { englishDictionary } from './english';

export { englishDictionary } from './english';
export type { Dictionary, DictionaryEntry } from './entry';
export { russianDictionary } from './russian';

type Entries = typeof englishDictionary;

export type DictionaryKey = keyof Entries;

/** The keys whose entry is a list of forms or lines. */
export type ListKey = { [Key in DictionaryKey]: Entries[Key] extends string ? never : Key }[DictionaryKey];
