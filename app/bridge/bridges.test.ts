/*
 * Starts page bridges on a fake host and checks what each page can see and send. The start helper
 * answers the settings questions, runs one bridge and returns its members beside the host, so a
 * test can act as the page on one side and as the host on the other. Document and global bridge
 * are shared by the tests, and each start puts a new bridge in place of the last.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { findHostBridge, type HostBridge } from '../shared/HostBridge';
import { type Page, Theme } from '../shared/records';
import * as bridges from './smallPageBridges';
import { startMainBridge } from './startMainBridge';
import { createFakePageRuntime } from './testing/FakePageRuntime';

function start(page: Page, startBridge: typeof startMainBridge) {
  const { host, runtime } = createFakePageRuntime(page);
  host.answer('persistent-storage-get-value', (key) => (key === 'APP_THEME' ? 'dark' : undefined));
  startBridge(runtime);
  // Drops the questions asked during the start, such as the one for the theme, so that a test
  // finds only its own messages in the list.
  host.sent.length = 0;
  return { host, ...(findHostBridge() as HostBridge) };
}

afterEach(() => {
  // The document outlives a test: a theme left by the browser panel would make the call request
  // page, which sets none, look dark.
  delete document.documentElement.dataset.theme;
  vi.restoreAllMocks();
});

// Member names stand in sorted order, as the check sorts the keys. Undefined marks the two pages
// whose bridges do not ask for a theme.
test.each<[Page, typeof startMainBridge, string[], string | undefined]>([
  ['browser-panel.html', bridges.startBrowserPanelBridge, ['process'], 'dark'],
  ['call-request.html', bridges.startCallRequestBridge, ['ipc'], undefined],
  [
    'desktop-capture.html',
    bridges.startDesktopCaptureBridge,
    ['captureSources', 'ipc', 'process', 'screen'],
    undefined,
  ],
  ['dialog.html', bridges.startDialogBridge, [], 'dark'],
  ['media-troubleshooting.html', bridges.startMediaTroubleshootingBridge, ['ipc', 'mediaAccess', 'process'], 'dark'],
  ['splash.html', bridges.startSplashBridge, ['ipc'], 'dark'],
  ['super-app-loading.html', bridges.startSuperAppLoadingBridge, ['process'], 'dark'],
])('%s gets no more than it uses', (page, startBridge, members, theme) => {
  start(page, startBridge);
  expect(Object.keys(findHostBridge() ?? {}).sort()).toEqual(members);
  expect(document.documentElement.dataset.theme).toBe(theme);
});

test('the messenger knows theme, language and server before any script of its own runs, by one question', () => {
  const { host, runtime } = createFakePageRuntime('index.html');
  let server = 'https://first.example';
  host.answer('get-start-facts', () => ({ theme: Theme.Dark, language: 'en', server }));
  // The first getServer is answered from the start facts and uses them up, so the count of
  // synchronous questions stays at one. The second call comes here and sees the changed address.
  host.answer('persistent-storage-get-value', () => server);
  startMainBridge(runtime);

  const { dataset, lang } = document.documentElement;
  const { persistentStorage } = findHostBridge() as HostBridge;
  expect([dataset.theme, lang, persistentStorage.getServer()]).toEqual(['dark', 'en', 'https://first.example']);
  expect(host.sent.filter(({ mode }) => mode === 'sendSync')).toHaveLength(1);

  server = 'https://second.example';
  expect(persistentStorage.getServer()).toBe('https://second.example');
});

// Each way of calling is refused differently: send and on do nothing, sendSync gives undefined,
// and invoke rejects.
test("a channel that is not on the page's list goes nowhere", async () => {
  const { host, ipc } = start('splash.html', bridges.startSplashBridge);
  const listener = vi.fn();

  ipc.send('ipc-user-logged-out');
  ipc.on('ipc-logout', listener);
  host.emit('ipc-logout');

  expect(ipc.sendSync('os-encryption-decrypt', 'AAAA')).toBeUndefined();
  await expect(ipc.invoke('ipc-toggle-auto-launch')).rejects.toThrow('may not use');
  expect([host.sent, listener.mock.calls]).toEqual([[], []]);
});

test("the bridge's own channels are reached through its operations only", () => {
  const { host, ipc, persistentStorage } = start('index.html', startMainBridge);
  ipc.send('change-server-message', 'https://first.example');
  persistentStorage.setServer('https://second.example');
  // The direct send of the first address is missing here, while setServer got through on the very
  // same channel.
  expect(host.sentOn('change-server-message')).toEqual([['https://second.example']]);
});

// The same handler fails on both channels. Undefined would hide a failed decryption from the
// caller, so that one throws.
test('a failed synchronous request answers nothing, but failed encryption raises', () => {
  const { host, ipc } = start('index.html', startMainBridge);
  const fail = () => {
    throw new Error('Broken');
  };
  host.answer('i18n-event-get-language', fail);
  host.answer('os-encryption-decrypt', fail);
  expect(ipc.sendSync('i18n-event-get-language')).toBeUndefined();
  expect(() => ipc.sendSync('os-encryption-decrypt', 'AAAA')).toThrow('Broken');
});

test('listeners hear valid messages, with a plain record as the event, until they are removed', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { host, ipc } = start('index.html', startMainBridge);
  const [always, once, removed] = [vi.fn(), vi.fn(), vi.fn()];
  ipc.on('set-update-settings', always);
  ipc.once('set-update-settings', once);
  ipc.on('set-update-settings', removed);
  ipc.removeListener('set-update-settings', removed);

  // Not a text, so it must reach no listener, nor use up the one that listens once.
  host.emit('set-update-settings', 42 as never);
  host.emit('set-update-settings', 'first');
  host.emit('set-update-settings', 'second');
  ipc.removeAllListeners('set-update-settings');
  host.emit('set-update-settings', 'third');

  expect(always.mock.calls.map(([, address]) => address)).toEqual(['first', 'second']);
  // The strict comparison also looks at the type of the event, so an instance of a class would not
  // pass for the plain record.
  expect(once.mock.calls).toStrictEqual([[{ channel: 'set-update-settings' }, 'first']]);
  expect(removed).not.toHaveBeenCalled();
});
