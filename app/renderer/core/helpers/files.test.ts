import { expect, test } from 'vitest';
import { stageEachTest } from '../../testing';
import { MESSAGE_TYPE } from '../consts';
import { localizationManager } from '../i18n';
import {
  bytesToSize,
  formatFileSize,
  getColorForFile,
  getCssPropertyValue,
  getDocFormatForNerloDocument,
  getDocumentLocalizationKeyByType,
  getMessageMediaType,
  getMimeType,
  hasFolder,
  parseFileName,
} from '.';

stageEachTest({ language: 'ru' });

test.each([
  [0, undefined, '0 bytes', '0 байт'],
  [1, undefined, '1 byte', '1 байт'],
  [2, undefined, '2 bytes', '2 байта'],
  [1023, undefined, '1023 bytes', '1023 байта'],
  [1024, undefined, '1 KB', '1 КБ'],
  [1536, undefined, '1.5 KB', '1,5 КБ'],
  [1300, 0, '1.27 KB', '1,27 КБ'],
  [1300, 1, '1.3 KB', '1,3 КБ'],
  [1024 ** 5, undefined, '1 PB', '1 PB'],
])('%d bytes with %s decimals are "%s" and "%s"', (bytes, decimals, ...shown) => {
  const inRussian = formatFileSize(bytes, decimals);
  localizationManager.resetDictionary();
  localizationManager.init({ code: 'en' });
  expect([formatFileSize(bytes, decimals), inRussian]).toEqual(shown);
});

test('statistics show sizes in the language of the page, and nothing for no value', () => {
  expect([512, 160_000, 0, Number.NaN].map(bytesToSize)).toEqual(['512 Б', '156,3 КБ', '', '']);
});

test.each([
  ['Application/MSWord', 'TEXT_DOCUMENT', 'text'],
  ['text/csv', 'SPREADSHEET_DOCUMENT', 'table'],
  ['application/vnd.oasis.opendocument.presentation', 'PRESENTATION_DOCUMENT', 'presentation'],
  ['application/vnd.sun.xml.draw', 'PINTEL_DOCUMENT', 'other'],
  ['APPLICATION/PDF', null, 'pdf'],
  [undefined, null, 'other'],
])('a file of type %s is the document %s in the colour "%s"', (mimeType, kind, color) => {
  expect(getDocFormatForNerloDocument(mimeType)).toBe(kind);
  expect(getColorForFile(mimeType)).toBe(getCssPropertyValue(`--color-${color}-file`));
  expect(getColorForFile(mimeType)).not.toBe('');
});

test('a document kind has its name in two cases', () => {
  expect(getDocumentLocalizationKeyByType('SPREADSHEET_DOCUMENT')).toEqual({
    nominative: 'Таблица',
    genitive: 'Таблицы',
  });
});

test.each([
  ['image/png', undefined, 'image', 1],
  ['audio/ogg', MESSAGE_TYPE.FILE, 'audio', 3],
  ['video/mp4', MESSAGE_TYPE.FILE, 'video', 4],
  [undefined, MESSAGE_TYPE.FILE, 'file', 2],
  ['image/png', MESSAGE_TYPE.NERLODOCUMENT, 'nerloDocument', 5],
  ['image/png', MESSAGE_TYPE.TEXT, null, 2],
])('%s in a message of type %s is the attachment %s', (mimeType, messageType, kind, mediaType) => {
  expect(getMimeType(mimeType, messageType)).toBe(kind);
  expect(getMessageMediaType(kind)).toBe(mediaType);
});

test('names and folders are told from what was dropped', () => {
  expect(['C:\\a\\b.txt', '/a/b.txt', 'b.txt', null].map(parseFileName)).toEqual(['b.txt', 'b.txt', 'b.txt', '']);
  expect(
    [
      { type: '', size: 8192 },
      { type: '', size: 10 },
      { type: 'text/plain', size: 4096 },
    ].map(hasFolder),
  ).toEqual([true, false, false]);
});
