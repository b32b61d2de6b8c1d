/** A text, or its forms: three by count, two by a condition, six by grammatical case, or lines shown together. */
export type DictionaryEntry = string | readonly string[];

export type Dictionary = Readonly<Record<string, DictionaryEntry>>;

type WithAnyTexts<Entry> = Entry extends string ? string : { readonly [Form in keyof Entry]: string };

/** A table with exactly the keys of another one, and as many forms under each key. */
export type TranslationOf<Table> = { readonly [Key in keyof Table]: WithAnyTexts<Table[Key]> };

/**
 * One table of several. It has no prototype, because the engine then takes a thousand entries at once. Spread into a plain
 * object they came one by one, and held up each start for some milliseconds.
 */
export function joinParts<A extends object, B extends object, C extends object, D extends object>(
  ...parts: [A, B, C, D]
): A & B & C & D {
  return Object.assign(Object.create(null), ...parts);
}
