/*
 * Checks that paths and names chosen by other people end up as addresses on the configured server,
 * inside the file folder and with a single download marker. The cases go through the exported
 * functions and are then read back with `URL`, because its parser decides where a request really
 * goes.
 */
import { expect, test } from 'vitest';
import { stageEachTest } from '../../../testing';
import { addressOnServer, downloadLink, fileAddress, filePath, getFieldFromFile, soundPath } from '..';

const SERVER = 'http://127.0.0.1:9';
stageEachTest({ server: SERVER });

// Each path would change the host or the scheme if it were used as it stands or glued to the
// server's address: `@` turns what precedes it into user info, and a leading dot lengthens the
// host name.
test.each([
  '@evil.example/x',
  '//evil.example/x',
  '\\\\evil.example/x',
  '.evil.example/x',
  'https://evil.example/x',
  `${SERVER}@evil.example/x`,
  'javascript:alert(1)',
  'data:text/html,<script>',
  'data:image/svg+xml,<svg/>',
])('the path %s stays on the server', (path) => {
  for (const address of [addressOnServer(path), soundPath(path), fileAddress(path), downloadLink(path, 'a')]) {
    expect(new URL(address).origin).toBe(SERVER);
  }
});

// The URL parser reads `%2e` as a dot and `\` as a slash, and it drops tabs. So `.\t./logout`
// would climb like `../logout`, had the tab not become `%09`.
test.each(['../../logout', '%2e%2E/logout', '..\\logout', '.\t./logout', '..?x', 'a##isfile##run.exe'])(
  'the stored name %j stays among the files',
  (name) => {
    const { pathname, search, hash } = new URL(fileAddress(name));
    expect(pathname).toMatch(/^\/api\/v2\/file\/./);
    expect(search + hash).toBe('');
  },
);

// Completing twice changes nothing: the root is cut off before the path is confined, and `%20`
// stays because `%` is not among the replaced characters.
test('an address is completed once, and a local one never', () => {
  const address = `${SERVER}/api/v2/file/webdav/files/a%20b`;
  expect(fileAddress('/webdav/files/a b')).toBe(address);
  expect(addressOnServer(address)).toBe(address);
  expect(addressOnServer('/stickers/cat.svg?v=2')).toBe(`${SERVER}/stickers/cat.svg?v=2`);
  expect(soundPath('webdav/files/a')).toBe(`${SERVER}/webdav/files/a`);
  expect(fileAddress('blob:http://app/1')).toBe('blob:http://app/1');
});

test.each([
  ['Отчёт 100% #1.pdf', 'Отчёт 100% #1.pdf'],
  ['cut \ud83d.txt', 'cut _.txt'],
])('the download link carries the name %j behind one marker', (name, saved) => {
  // An empty `more` proves that a `#` in the name was encoded and cannot form a second marker.
  const [address, encoded = '', ...more] = downloadLink(filePath('webdav/files/a'), name).split('##isfile##');
  expect([address, decodeURIComponent(encoded), more]).toEqual([`${SERVER}/api/v2/file/webdav/files/a`, saved, []]);
});

test('a field comes from the thumbnail, else from the file', () => {
  const attachment = { file: { name: 'f', size: 3 }, thumb: { name: 't' } };
  expect([getFieldFromFile(attachment, 'name'), getFieldFromFile(attachment, 'size')]).toEqual(['t', 3]);
  expect([getFieldFromFile({ thumb: { name: 't' } }, 'name'), getFieldFromFile(null, 'name')]).toEqual([null, null]);
});
