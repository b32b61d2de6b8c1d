import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type InstalledFakeHost, installFakeHost } from '../host/testing';
import { StorageMiddleware } from '.';
import { plainStorage } from './plainStorage';

const { getItem, setItem, removeItem } = Storage.prototype;
const encipher = (text: string) => btoa(`sealed:${text}`);
const refuse = () => {
  throw new Error('Wrong key');
};

let host: InstalledFakeHost;
const resets = () => host.sentOn('ipc-reset-application-data-to-default-and-relaunch').length;
const onDisk = () => Object.fromEntries(Object.keys(localStorage).map((key) => [key, plainStorage.getItem(key)]));

function loseCipher(): void {
  host.answer('os-encryption-is-available', () => false);
  host.answer('os-encryption-decrypt-all', refuse);
}

const writeInAnotherWindow = (key: string, text: string) => plainStorage.setItem(key, encipher(text));

const withoutFiller = () => Object.fromEntries(Object.entries(onDisk()).filter(([key]) => !key.startsWith('filler')));

/** The bulk is written once, in pieces: all pages of the engine wait for one store. */
function fillStorage(leaveFree: number): void {
  const write = (key: string, length: number) => {
    try {
      plainStorage.setItem(key, 'x'.repeat(length));
      return length;
    } catch {
      return 0;
    }
  };
  let length = write('filler', leaveFree);
  for (let size = 2 ** 23; size >= 2 ** 10; size /= 2) write(`filler-${size}`, size);
  for (let step = 2 ** 10; step >= 1; step /= 2) length = write('filler', length + step) || length;
  write('filler', length - leaveFree);
}

beforeEach(() => {
  host = installFakeHost();
  host.answer('os-encryption-is-available', () => true);
  host.answer('os-encryption-encrypt', encipher);
  const decipher = (text: string) => atob(text).slice('sealed:'.length);
  host.answer('os-encryption-decrypt', decipher);
  host.answer('os-encryption-decrypt-all', (texts) => texts.map(decipher));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

afterEach(() => {
  Object.assign(Storage.prototype, { getItem, setItem, removeItem });
  localStorage.clear();
  sessionStorage.clear();
  host.uninstall();
  vi.restoreAllMocks();
});

test('what the page writes lies enciphered and listed; older plain values and session storage stay plain', () => {
  localStorage.setItem('old', 'plain');
  StorageMiddleware.initialize();
  localStorage.setItem('ls_settings', 'dark');
  StorageMiddleware.setItem('count', 5);
  sessionStorage.setItem('tab', 'chats');

  expect(onDisk()).toEqual({
    old: 'plain',
    ls_settings: encipher('dark'),
    count: encipher('5'),
    _enc: '["ls_settings","count"]',
  });
  expect(['old', 'ls_settings', 'count', 'absent'].map((key) => localStorage.getItem(key))).toEqual([
    'plain',
    'dark',
    '5',
    null,
  ]);
  expect(getItem.call(sessionStorage, 'tab')).toBe('chats');

  for (const key of ['old', 'count', '_enc']) localStorage.removeItem(key);
  expect(onDisk()).toEqual({ ls_settings: encipher('dark'), _enc: '["ls_settings"]' });
});

test('a start deciphers all that is stored in one call', () => {
  localStorage.setItem('_enc', '["draft","gone","theme"]');
  localStorage.setItem('draft', encipher('Hello'));
  localStorage.setItem('theme', encipher('dark'));
  StorageMiddleware.initialize();

  expect(['draft', 'gone', 'theme'].map((key) => localStorage.getItem(key))).toEqual(['Hello', null, 'dark']);
  expect([host.sentOn('os-encryption-decrypt-all').length, host.sentOn('os-encryption-decrypt')]).toEqual([1, []]);
});

test("the host is asked once for each text, and another window's write is still seen", () => {
  StorageMiddleware.initialize();
  localStorage.setItem('draft', 'Hello');
  localStorage.setItem('draft', 'Hello');
  expect(localStorage.getItem('draft')).toBe('Hello');
  expect([host.sentOn('os-encryption-encrypt'), host.sentOn('os-encryption-decrypt')]).toEqual([[['Hello']], []]);

  writeInAnotherWindow('draft', 'Hi');
  localStorage.setItem('draft', 'Hello');
  expect(onDisk().draft).toBe(encipher('Hello'));

  writeInAnotherWindow('draft', 'Hi');
  expect(localStorage.getItem('draft')).toBe('Hi');
});

test('without encryption the page runs on plain storage', () => {
  host.answer('os-encryption-is-available', () => false);
  expect(StorageMiddleware.initialize()).toBe(true);
  localStorage.setItem('draft', 'Hello');
  expect([onDisk(), resets()]).toEqual([{ draft: 'Hello' }, 0]);
});

test.each([
  ['Encrypted data found but encryption unavailable.', 0, loseCipher],
  ['Corrupted data, resetting: Wrong key', 1, () => host.answer('os-encryption-decrypt-all', refuse)],
])('a start on unreadable data installs nothing: %s', (message, resetCount, spoil) => {
  localStorage.setItem('_enc', '["gone","draft"]');
  localStorage.setItem('draft', encipher('Hello'));
  spoil();
  expect(StorageMiddleware.initialize()).toBe(false);
  expect([resets(), Storage.prototype.getItem]).toEqual([resetCount, getItem]);
  expect(console.error).toHaveBeenLastCalledWith(message);
});

test('a cipher that fails later resets the application and stores nothing plain', () => {
  StorageMiddleware.initialize();
  localStorage.setItem('draft', 'Hello');
  writeInAnotherWindow('draft', 'Hi');
  const before = onDisk();
  host.answer('os-encryption-encrypt', refuse);
  host.answer('os-encryption-decrypt', refuse);

  localStorage.setItem('ls_token', 'secret');
  expect(localStorage.getItem('draft')).toBeNull();

  expect([onDisk(), resets()]).toEqual([before, 2]);
});

test('a host that cannot be reached, as while the page is being left, is no reason to reset', () => {
  StorageMiddleware.initialize();
  localStorage.setItem('draft', 'Hello');
  writeInAnotherWindow('draft', 'Hi');
  vi.spyOn(host.transport, 'sendSync').mockImplementation(() => {
    throw Object.assign(new Error('No way through'), { name: 'HostUnreachableError' });
  });
  expect(() => localStorage.setItem('draft', 'Hello again')).toThrow();
  expect(() => localStorage.getItem('draft')).toThrow();
  expect(resets()).toBe(0);
});

test.each([
  ['the value does not fit', 'draft', 'x'.repeat(100)],
  ['the value fits but its entry in the list does not', 'another-draft', 'x'],
  ['a plain value would be replaced but its entry does not fit', 'an-older-plain-value-with-a-long-name', 'x'],
  ['the value is more than the host takes', 'draft', 'x'.repeat(33 * 1024 * 1024)],
])('a full storage throws and changes nothing: %s', (_case, key, value) => {
  localStorage.setItem('an-older-plain-value-with-a-long-name', 'plain');
  StorageMiddleware.initialize();
  localStorage.setItem('draft', 'Hello');
  fillStorage(30);
  const before = withoutFiller();

  expect(() => localStorage.setItem(key, value)).toThrow(expect.objectContaining({ name: 'QuotaExceededError' }));

  expect([withoutFiller(), resets()]).toEqual([before, 0]);
});

test('a full storage has room for what is small, such as typed text, until its reserve is used up', () => {
  StorageMiddleware.initialize();
  fillStorage(2 ** 18 + '_reserve'.length);
  plainStorage.fillReserve();
  const isStored = (key: string, length: number) => {
    try {
      localStorage.setItem(key, 'x'.repeat(length));
    } catch {
      return false;
    }
    return localStorage.getItem(key)?.length === length;
  };

  expect([isStored('log', 150_000), isStored('token', 500)]).toEqual([false, true]);
  const lengths = Array.from({ length: 200 }, (_, index) => 90_000 + index);
  expect(lengths.every((length) => isStored('draft', length))).toBe(true);
  expect([isStored('other draft', 60_000), isStored('third draft', 50_000)]).toEqual([true, false]);
  expect(localStorage.getItem('draft')).toHaveLength(90_199);
});
