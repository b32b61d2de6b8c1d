/*
 * Runs the localization manager against the real dictionaries, date library and stores, once
 * staged in Russian and once in English. The manager is one shared object, so the order of calls
 * inside a test matters: a loaded dictionary stays until resetDictionary, and init brings in the
 * language, the date locale and the stored regional record. A test that needs a different record
 * writes it to localStorage before it calls init again.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { appStateManager } from '../app-state';
import { APP_EVENTS, channel } from '../bus';
import { CASES } from '../consts';
import { dayjs, RegionalSettingsStore } from '../formats';
import { getSupportedLanguage, I18nStore, localizationManager as texts } from '.';

/**
 * Months count from zero, so 4 is May. The afternoon hour tells 12-hour from 24-hour time, and the
 * single digits show the zero padding.
 */
const MAY_FIFTH = new Date(2025, 4, 5, 14, 7, 9);

afterEach(() => void vi.restoreAllMocks());

test.each([
  ['ru-RU', 'ru'],
  ['RU', 'ru'],
  ['en-GB', 'en'],
  ['uk-UA', 'en'],
  ['', 'en'],
])('the browser language "%s" gives %s', (tag, code) => {
  expect(getSupportedLanguage(tag)).toBe(code);
});

describe('in Russian', () => {
  stageEachTest({ language: 'ru' });

  // The last two digits decide: 21 and 101 go with 1, and 22 goes with 2, but 11, 12, 14 and 111
  // take the form for many. The sign is ignored, so -3 counts like 3, and 1.7 goes with 1.
  test.each([
    ['файл', [1, 21, 101, 1.7]],
    ['файла', [2, 3, 4, 22, -3]],
    ['файлов', [0, 5, 11, 12, 14, 111]],
  ])('"%s" goes with %j', (form, counts) => {
    expect(counts.map((count) => texts.getPluralisation('file-plural', count))).toEqual(counts.map(() => form));
  });

  // The third argument turns the value into a condition: true takes the first form and 0 the
  // second. Without it 5 is a count, which asks for a third form that this entry lacks, and the
  // answer is an empty string.
  test('a condition chooses between two forms', () => {
    expect(texts.getPluralisation('owner-room-plural', true, true)).toBe('Вы создатель');
    expect(texts.getPluralisation('owner-room-plural', 0, true)).toBe('Вы администратор');
    expect(texts.getPluralisation('owner-room-plural', 5)).toBe('');
  });

  test('a plural form is filled only when there is one value for each placeholder', () => {
    expect(texts.getPluralisationAndFormatting('will-be-forwarded', 3, [3])).toBe('Будет переслано 3 сообщения');
    expect(texts.getPluralisationAndFormatting('will-be-forwarded', 3, [3, 4])).toBe('Будет переслано %n сообщения');
  });

  test('a noun comes in the case asked for, and as its key when there is no such form', () => {
    expect(texts.getCase('channel-case', CASES.DATIVE)).toBe('каналу');
    // The entry has six forms, so 7 matches none of them.
    expect(texts.getCase('channel-case', 7)).toBe('channel-case');
    expect(texts.getCaseAndFormatting('document-new', 1, ['таблица'])).toBe('Новая таблица');
  });

  test('dates speak Russian', () => {
    // L keeps the dashes of our own locale table, while LLL and LLLL show the user's patterns,
    // which are laid over it.
    expect(dayjs(MAY_FIFTH).format('L | LLL | LLLL | D MMMM')).toBe('05-05-2025 | 05.05.2025 14:07 | 05 мая | 5 мая');
    expect(dayjs().calendar()).toBe('Сегодня');
    expect([1, 5].map((hours) => dayjs.duration(hours, 'hours').humanize())).toEqual(['1 час', '5 часов']);
  });
});

describe('in English', () => {
  stageEachTest({ language: 'en' });

  test('only 1 takes the singular', () => {
    expect([1, 21, 101, 0, 2, 1.5].map((count) => texts.getPluralisation('file-plural', count)).join()).toBe(
      'file,files,files,files,files,files',
    );
    // A single value may come bare, without an array around it.
    expect(texts.getPluralisationAndFormatting('will-be-forwarded', 21, 21)).toBe('21 messages will be forwarded');
  });

  // A missing value leaves its %n standing, a spare one is dropped, and 0 counts as a value. In
  // the last row the %n inside a value is not filled by the next one, and $& and $' are not taken
  // for the special patterns of String.replace.
  test.each([
    [['a', 'b'], 'a b %n'],
    [['a', 'b', 0, 'spare'], 'a b 0'],
    ['only', 'only %n %n'],
    [['100%n', '$&', "$'"], "100%n $& $'"],
  ])('the values %j fill from the left, to the letter', (values, expected) => {
    expect(texts.dictionaryFormatting('%n %n %n', values)).toBe(expected);
  });

  // A plain object would find "constructor" on its prototype; the joined dictionaries have none.
  // The three lookups share one warning, so a key that was already reported stays quiet.
  test.each(['no-such-key', 'constructor'])('the unknown key "%s" shows itself and warns once', (key) => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    expect([texts.get(key), texts.getPluralisation(key, 2), texts.getCase(key, 1)]).toEqual([key, key, key]);
    expect(warn).toHaveBeenCalledExactlyOnceWith(expect.stringContaining(key));
  });

  test('an empty text is a text, and a list comes whole', () => {
    // Testing the entry for truthiness would break this case, because an empty string would then
    // be shown as its key.
    expect(texts.get('document-created-title')).toBe('');
    expect(texts.get('version-changes')).toHaveLength(5);
  });

  test('the dictionary stays for the run, until it is reset; any code but "en" is Russian', () => {
    // A dictionary is already in place, so this call leaves the English one alone.
    texts.fetchDictionary({ code: 'ru' });
    expect(texts.get('yes')).toBe('Yes');

    // With no dictionary loaded, a lookup falls back to the key.
    texts.resetDictionary();
    expect(texts.get('yes')).toBe('yes');
    texts.init({ code: 'de' });
    // The texts, the store and the date library settle on Russian, while getLanguage still reports
    // the code that was handed in.
    expect([texts.get('yes'), I18nStore.getState().language, dayjs.locale(), texts.getLanguage()]).toEqual([
      'Да',
      'ru',
      'ru',
      'de',
    ]);
  });

  test('the channel answers from the first route on, until it is stopped', () => {
    const requests = channel('localization-channel');
    texts.stopListening();
    expect(requests.request(APP_EVENTS.LOCALIZATION_GET_TEXT, 'close')).toBeUndefined();

    const answers: unknown[] = [];
    // The requests are made inside the callback, so they get answers only if init starts listening
    // before it calls back.
    texts.init({ code: 'en' }, () => {
      answers.push(
        requests.request(APP_EVENTS.LOCALIZATION_GET_TEXT, 'close'),
        requests.request(APP_EVENTS.LOCALIZATION_GET_FORMATING, { text: 'leave-chat', formatting: 'group' }),
        requests.request(APP_EVENTS.LOCALIZATION_GET_PLURAL, { text: 'call-plural', count: 3 }),
      );
    });
    expect(answers).toEqual(['Close', 'Leave group', 'calls']);
  });

  test('a stored regional record reaches views, components and settings at the start', () => {
    // Written before init, which reads the record. Here 9 selects DD.MM.YYYY, timeFormatID 2 the
    // 12-hour clock, and dateFormatChatDialogID 2 the month before the day.
    localStorage.setItem('localTimeAndDateFormat', '{"dateFormatID":9,"timeFormatID":2,"dateFormatChatDialogID":2}');
    texts.resetDictionary();
    texts.init({ code: 'en' });

    expect(dayjs(MAY_FIFTH).format('LLL | LTS | LLLL')).toBe('05.05.2025 02:07 pm | 02:07:09 pm | May 05');
    expect(RegionalSettingsStore.getState().timeFormat.format).toBe('hh:mm a');
    const settings = texts.formatDateService.createModelFormatDate();
    expect(settings.get('dateFormatText')?.text).toBe('DD.MM.YYYY');
    expect(settings.get('timeFormatText')?.text).toBe('12 hours');
    expect(settings.get('TIME_FORMAT_LIST')?.map(({ text }) => text)).toEqual(['24 hours', '12 hours']);
  });

  test('a broken stored record gives the default formats', () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    // The text breaks off after the colon and cannot be parsed as JSON.
    localStorage.setItem('localTimeAndDateFormat', '{"dateFormatID":');
    texts.init({ code: 'en' });
    expect(dayjs(MAY_FIFTH).format('LLL')).toBe('05.05.2025 14:07');
  });

  test('a second save in the same settings dialog is applied like the first', () => {
    const dialogRecord = texts.formatDateService.localTimeAndDateFormat;
    texts.handleDateFormat(Object.assign(dialogRecord, { dateFormatID: 2 }));
    texts.setLocale({ code: 'en' });
    // Both saves pass the same object, changed in place, so comparing references would find no
    // difference and skip the second one.
    texts.handleDateFormat(Object.assign(dialogRecord, { dateFormatID: 5 }));

    expect(dayjs(MAY_FIFTH).format('LL')).toBe('2025-05-05');
    expect(RegionalSettingsStore.getState().dateFormat).toBe('YYYY-MM-DD');
    expect(appStateManager.getLocalTimeAndDateFormat().get('dateFormatID')).toBe(5);
    expect(localStorage.getItem('localTimeAndDateFormat')).toBe(
      '{"dateFormatID":5,"timeFormatID":1,"dateFormatChatDialogID":1}',
    );
  });

  test('views that are rebuilt on a change of formats already see the new ones', () => {
    const shown: string[] = [];
    // The listener formats a date while the change is being announced, so it sees the new pattern
    // only if the date locale is updated before the state.
    appStateManager.state.on('change:localTimeAndDateFormat', () => shown.push(dayjs(MAY_FIFTH).format('LL')));
    texts.handleDateFormat({ dateFormatID: 4, timeFormatID: 1, dateFormatChatDialogID: 1 });
    expect(shown).toEqual(['2025/05/05']);
  });
});
