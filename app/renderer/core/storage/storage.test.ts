/*
 * Checks the storage manager, the cookie property and the window channel as the page uses them,
 * reading results back through the same objects that wrote them. Most cases write through the
 * manager and read through its parsing getters. The cookie cases go through `document.cookie`, so
 * they cover both the manager's encoding and the jar behind that property.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { APP_EVENTS, eventBus } from '../bus';
import { broadcastChannelManager, localStorageManager as storage } from '.';

stageEachTest();

test('broken JSON comes back as text, is no record, and stays out of the log', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => logged.mockRestore());
  // `set` stores the bare text without quotes, so `JSON.parse` throws on it. `getFromJson` then
  // hands back the text itself, and `getRecord` turns that down because a string is no object.
  storage.set('ls_user_data', 'a secret');

  expect(storage.getFromJson('ls_user_data')).toBe('a secret');
  expect(storage.getRecord('ls_user_data')).toBeUndefined();
  expect(String(logged.mock.calls)).toContain('by key - ls_user_data');
  expect(String(logged.mock.calls)).not.toContain('secret');
});

test('what others wrote can be drawn when it is read again', () => {
  // The text is stored as it is and bounded on reading. Of the 70,000 accents the first 8 stay and
  // the other 69,992 become spaces, so the length is unchanged.
  storage.setAsJson('user', { name: `e${'\u0301'.repeat(70_000)}` });
  expect(storage.getRecord('user')).toEqual({ name: `e${'\u0301'.repeat(8)}${' '.repeat(69_992)}` });
});

test('a missing or falsy value leaves the stored one', () => {
  storage.setAsJson('flag', true);
  // `setAsJson` skips `false`, and `set` skips `undefined` unless forced, so the text "true" from
  // the first call is still there.
  storage.setAsJson('flag', false);
  storage.set('flag', undefined);
  expect(storage.getFromJson('flag')).toBe(true);
});

describe('deleting the credentials', () => {
  test('leaves nothing that could sign the user in again or make the next one a guest, and keeps the rest', () => {
    const secrets = [
      'ls_token',
      'ls_refresh_token',
      'ls_expires_in',
      'ls_asc_key',
      'ls_password',
      'ls_user_data',
      'ls_login_external_user',
      'k3y',
    ];
    for (const key of [...secrets, 'ls_userid']) storage.set(key, '1');
    // The link names `k3y` as the key of a further record. `deleteCredentials` has to read the
    // link before deleting it, or that record would stay behind.
    storage.setAsJson('ls_link', { _id: 'room', linkUrl: 'k3y' });

    storage.deleteCredentials();

    expect([...secrets, 'ls_link', 'ls_userid'].filter((key) => storage.get(key))).toEqual(['ls_userid']);
  });

  // Here the link names a record of the application itself. `canKeyLinkRecord` has to refuse such
  // names, or signing out would delete the user's own settings.
  test.each(['ls_settings', 'sidebar'])('spares the record "%s" when a link bears its name', (linkUrl) => {
    storage.set(linkUrl, 'mine');
    storage.setAsJson('ls_link', { linkUrl });
    storage.deleteCredentials();
    expect(storage.get(linkUrl)).toBe('mine');
  });
});

describe('cookies', () => {
  // Sets the raw cookie text with its attributes, which `setCookie` would encode or choose itself.
  const write = (text: string) => Reflect.set(document, 'cookie', text);

  test('are found by their exact name and never reach the jar of the engine', () => {
    // Written first, `axb` would be found for `a.b` if the dot were taken as a pattern.
    storage.setCookie('axb', 'other');
    storage.setCookie('a.b', 'x; y=ю');

    expect(storage.getCookie('a.b')).toBe('x; y=ю');
    expect(storage.getCookie('b')).toBeUndefined();
    // The getter of the prototype reads the engine's own jar, past the property that the page sees
    // on `document`.
    expect(Reflect.get(Document.prototype, 'cookie', document)).not.toContain('a.b');
  });

  test('are replaced, expire, and start afresh from a damaged jar', () => {
    localStorage.setItem('ls_cookies', '{"broken');
    expect(document.cookie).toBe('');

    // `a=3` replaces `a=1` in its place, a `Max-Age` of 0 removes `b`, and `deep` belongs to
    // another path, which leaves `a=3; bare`.
    for (const text of ['a=1', 'b=2', 'a=3', 'bare', 'b=; Max-Age=0', 'deep=1; path=/x']) write(text);
    write('old=1; expires=Thu, 01 Jan 2015 00:00:00 GMT');

    expect(document.cookie).toBe('a=3; bare');
  });

  test('are written again only for a new value, or when they would live notably longer', () => {
    const writes = vi.spyOn(Storage.prototype, 'setItem');
    // Four calls, two writes: each repeated value is skipped, although its expiry has moved on by
    // a moment. Below, 60 seconds is written once and 120 once more, which makes four in total.
    for (const text of ['a=1', 'a=1', 'a=2', 'a=2']) storage.setCookie('a', text);
    expect(writes).toHaveBeenCalledTimes(2);
    for (const seconds of [60, 60, 120]) write(`b=1; Max-Age=${seconds}`);
    expect(writes).toHaveBeenCalledTimes(4);
  });
});

test('with the window channel opened twice, the page hears its own message once', async () => {
  const heard: unknown[] = [];
  const [mine, last] = [crypto.randomUUID(), crypto.randomUUID()];
  eventBus.on(APP_EVENTS.BROADCAST_CHANNEL_MESSAGE, (message) => heard.push(message));
  for (const _opening of [1, 2]) {
    broadcastChannelManager.init();
    onTestFinished(() => broadcastChannelManager.closeContext());
  }

  broadcastChannelManager.sendContextMessage(mine);
  // A marker. Once it is heard, a second copy of the first message would have come too, so the
  // count below is not taken too early.
  broadcastChannelManager.sendContextMessage(last);

  await expect.poll(() => heard).toContain(last);
  expect(heard.filter((message) => message === mine)).toHaveLength(1);
});
