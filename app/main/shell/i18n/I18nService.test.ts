/*
 * Checks the dictionaries against each other, then follows a language change from the page's
 * message through the dialog to the stored setting and the next start.
 */
import { expect, test } from 'vitest';
import en from '../../../features/i18n/resource/en.translation.json';
import ru from '../../../features/i18n/resource/ru.translation.json';
import { LANGUAGES } from '../../../shared/records';
import { settle, startHost } from '../../testing/startHost';
import { TYPES } from '../container';

/**
 * Relies on the order of LANGUAGES, whose first entry is also the service's fallback.
 */
const [russian, english] = LANGUAGES;

test('both dictionaries have a text for the same keys, in the same order', () => {
  expect(Object.keys(en)).toEqual(Object.keys(ru));
  expect([...Object.values(en), ...Object.values(ru)]).not.toContain('');
});

test('a new language is stored at once and runs from the next start', async () => {
  const first = await startHost();
  first.page.send('i18n-event-change-translation', 'en', 'i18n-message-language-changed');
  await settle();
  // The question is still in Russian although English has just been stored, since the translator
  // was built at the start.
  expect(first.runtime.dialogs.messages).toMatchObject([{ title: 'Язык', buttons: ['Да', 'Нет'] }]);
  expect(first.runtime.dialogs.messages[0]?.parent).toBe(first.main);
  expect(first.runtime.app.hasQuit).toBe(false);
  expect(first.page.sendSync('i18n-event-get-language')).toEqual(russian);

  const host = await first.restart();
  expect(host.page.sendSync('i18n-event-get-language')).toEqual(english);
  // "constructor" is no key, but a lookup in a plain object would find the inherited member
  // instead of returning the key.
  expect(['No', 'constructor'].map(host.container.get(TYPES.I18n).i18n.t)).toEqual(['No', 'constructor']);
});

// In turn: null leaves the stored English alone, a whole record is stored as given, and the
// unknown code "de" falls back to Russian while its unknown message type leaves the title empty.
test.each([
  [null, 'i18n-message-date-changed', english, 'Date and time'],
  [russian, 'i18n-message-localization-changed', russian, 'Localization'],
  ['de', 'something else', russian, ''],
])('a change to %j (%s) relaunches on "Yes"', async (language, type, stored, title) => {
  const host = await startHost({ settings: { APP_LANGUAGE: english } });
  host.runtime.dialogs.script.message = () => 0;
  host.page.send('i18n-event-change-translation', language, type);
  await settle();
  expect(host.runtime.dialogs.messages).toMatchObject([{ title, detail: 'Restart application now?' }]);
  expect(host.savedSettings().APP_LANGUAGE).toEqual(stored);
  expect(host.runtime.app).toMatchObject({ hasQuit: true, willRelaunch: true });
});
