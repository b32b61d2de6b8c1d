/** A text, or its forms: three by count, two by a condition, six by grammatical case, or lines shown together. */
export type DictionaryEntry = string | readonly string[];

export type Dictionary = Readonly<Record<string, DictionaryEntry>>;

type WithAnyTexts<Entry> = Entry extends string ? string : { readonly [Form in keyof Entry]: string };

/** A table with exactly the keys of another one, and as many forms under each key. */
export type TranslationOf<Table> = { readonly [Key in keyof Table]: WithAnyTexts<Table[Key]> };
