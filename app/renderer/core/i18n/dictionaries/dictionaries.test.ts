/*
 * Compares the Russian and English dictionaries with each other, and with the templates and server
 * error codes that refer to their keys. The tests collect the offending keys and compare them with
 * a fixed list, so a failure names the entries to look at.
 */
import { expect, test } from 'vitest';
import { ErrorCodes } from '../../consts';
import { countPlaceholders } from '../placeholders';
import { type DictionaryKey, englishDictionary, russianDictionary } from '.';

// The types keep the keys and the number of forms in step; what is inside the texts they cannot see.
const keys = Object.keys(englishDictionary) as DictionaryKey[];

test('a caller can hand the same values to both languages', () => {
  // A list gives one count per form, such as "0,1,1", so the placeholders have to agree form by
  // form.
  const counts = (entry: string | readonly string[]) => [entry].flat().map(countPlaceholders).join();
  const differing = keys.filter((key) => counts(englishDictionary[key]) !== counts(russianDictionary[key]));
  // English says only "Participants" where Russian goes on with "of the group".
  expect(differing).toEqual(['chat-members', 'new-modal-members']);
});

test('no template shows a text that still waits for a value', () => {
  const templates = import.meta.glob<string>('../../../**/*.hbs', { query: '?raw', import: 'default', eager: true });
  const shown = Object.values(templates).flatMap((source) =>
    [...source.matchAll(/l10n "([^"]+)"/g)].map(([, key]) => key),
  );
  // Without this, a glob or pattern that matched nothing would let the last expectation pass on an
  // empty list.
  expect(shown.length).toBeGreaterThan(100);
  const isUnfinished = (key: DictionaryKey) => countPlaceholders(String(russianDictionary[key])) > 0;
  expect(keys.filter((key) => shown.includes(key) && isUnfinished(key))).toEqual([]);
});

test('no English text is Russian, and no Russian sentence was left in English', () => {
  const isRussian = (entry: unknown) => /[а-яё]/i.test(String(entry));
  expect(keys.filter((key) => isRussian(englishDictionary[key]))).toEqual([]);
  // A space before a lowercase Latin letter marks a sentence; a bare name may stay in Latin
  // letters.
  expect(
    keys.filter((key) => !isRussian(russianDictionary[key]) && / [a-z]/.test(String(russianDictionary[key]))),
  ).toEqual([]);
});

test('every error code of the server has a text', () => {
  expect(Object.values(ErrorCodes).filter((key) => key && !(key in englishDictionary))).toEqual([]);
});
