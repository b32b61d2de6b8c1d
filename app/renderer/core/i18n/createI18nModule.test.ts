/*
 * Checks the translators that createI18nModule makes, using one dictionary of three messages.
 * translationIn switches the shared I18nStore first and reads the translation second, because the
 * getter takes the language at the moment of the call. The store keeps its language from test to
 * test, so each test sets the one it needs.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createI18nModule, I18nStore, type Language } from '.';

const getTranslation = createI18nModule({
  members: {
    ru: '{count, plural, =0 {никого} one {# участник} few {# участника} many {# участников} other {# участника}}',
    en: '{count, plural, =0 {nobody} one {# member} other {# members}}',
  },
  seen: { ru: 'Видели {date} в { time }', en: 'Seen {date} at { time }' },
  code: { ru: 'Не получили код, {name}?', en: "Didn't get <the> code, {name}?" },
});

function translationIn(language: Language) {
  I18nStore.getState().setLanguage(language);
  return getTranslation();
}

afterEach(() => void vi.restoreAllMocks());

// Russian puts 21 with 1 and 3 in the form for a few, English keeps the singular for 1 alone, and
// 0 is caught by the exact =0 branch.
test.each([
  ['ru', 0, 'никого'],
  ['ru', 21, '21 участник'],
  ['ru', 3, '3 участника'],
  ['en', 21, '21 members'],
] as const)('%s counts %i by its own plural rules', (language, count, expected) => {
  expect(translationIn(language).t('members', { count })).toBe(expected);
});

test('apostrophes and angle brackets are ordinary characters', () => {
  expect(translationIn('en').t('code', { name: '{Anna}' })).toBe("Didn't get <the> code, {Anna}?");
});

test.each([
  [{ date: 'today', time: 0 }, 'Seen today at 0'],
  [{ date: null, time: '{date}' }, 'Seen  at {date}'],
])('%j stand in the text as they are', (values, text) => {
  expect(translationIn('en').t('seen', values)).toBe(text);
});

test('`t` is a stable dependency for as long as the language stays', () => {
  expect(translationIn('en').t).toBe(getTranslation().t);
});

test('a language without the message gives the key and a warning, not another language', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(translationIn('es').t('code')).toBe('code');
  expect(warn).toHaveBeenCalledExactlyOnceWith('[i18n] No template found for key "code"');
});

test('a missing value gives the key and an error', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  // Both messages reach the ICU formatter, "code" because of its apostrophe and "seen" because
  // date is absent, and the formatter throws for the value it lacks.
  expect([translationIn('en').t('code'), translationIn('en').t('seen', { time: 1 })]).toEqual(['code', 'seen']);
  expect(error).toHaveBeenCalledTimes(2);
  expect(error).toHaveBeenCalledWith('[i18n] Formatting error for key "code":', expect.any(Error));
});
