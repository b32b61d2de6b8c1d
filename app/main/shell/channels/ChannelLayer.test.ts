/*
 * Sends messages from the pages of a started test host and checks which get through, what the page
 * is told when they don't, and what the log keeps. The channels in use are real ones that
 * mediators of the host already serve. A test that wants its own handler there therefore
 * terminates the mediator first, while extra listeners to one-way messages can simply be added.
 */
import { expect, test, vi } from 'vitest';
import { settle, startHost } from '../../testing/startHost';
import { TYPES } from '../container';

test('a page reaches nothing outside its own list, and the log names the channel but not the content', async () => {
  const host = await startHost();
  const { page } = (await host.runtime.windows.create({ bridge: 'splash' })).contents;
  page.send('persistent-storage-set-value', 'APP_SERVER_ADDRESS', 'https://private.example');
  expect(page.sendSync('i18n-event-get-language')).toBeUndefined();
  await expect(page.invoke('capture-sources-get', { types: ['screen'] })).rejects.toThrow('Refused');

  expect(host.log()).toContain(`[warn] Refused "persistent-storage-set-value" from splash: not on the page's list`);
  expect(host.log()).not.toContain('private.example');
  expect(page.sendSync('persistent-storage-get-value', 'APP_THEME')).toBe('classic');
});

// Every row must be refused before any listener is looked up. The last name is one that a plain
// object inherits, so a lookup that doesn't stop at declared channels would find something for it.
test.each<[string, string, unknown[]]>([
  ['a wrong argument', 'change-server-message', [{ length: 1 }]],
  ['a huge argument', 'change-server-message', ['x'.repeat(1_000_000)]],
  ['the wrong mode', 'temporary-storage-set-value', ['key', 1]],
  ["an event of the host's own", 'user-logged-in', []],
  ['a name that every object has', 'constructor', []],
])('a message with %s reaches no listener', async (_name, channel, args) => {
  const host = await startHost();
  const listener = vi.fn();
  // The cast only satisfies the types; at run time the listener is registered under the row's own
  // name. Its silence thus proves the refusal, not a lack of listeners.
  host.container.get(TYPES.Channels).on(channel as 'online', listener);
  host.page.send(channel, ...args);
  expect(listener).not.toHaveBeenCalled();
  expect(host.log()).toContain(`Refused "${channel}" from main`);
});

test('a failing handler still answers: nothing, or a failure where the page must know', async () => {
  const host = await startHost();
  const channels = host.container.get(TYPES.Channels);
  const fail = () => {
    throw new Error('out of order');
  };
  // The mediators have to let go first: a synchronous request is answered by its earliest
  // listener, and a second request handler for a name is an error.
  host.container.get(TYPES.BadgeIpcMainMediator).terminate();
  channels.on('ipc-get-badge-info-type', fail);
  host.container.get(TYPES.AutoLaunchIpcMainInvokeMediator).terminate();
  channels.handle('ipc-toggle-auto-launch', fail);

  expect(host.page.sendSync('ipc-get-badge-info-type')).toBeUndefined();
  await expect(host.page.invoke('ipc-toggle-auto-launch')).rejects.toThrow('out of order');
  // Terminating the mediator took away all its handlers, and only one of them has been replaced.
  await expect(host.page.invoke('ipc-is-auto-launch-enabled')).rejects.toThrow('No handler');
  expect(() => host.page.sendSync('os-encryption-decrypt', 'bm8=')).toThrow();
  expect(host.log()).toContain('[error] Failed to handle "ipc-get-badge-info-type": Error: out of order');
});

test('a listener that fails, now or later, is logged and does not keep the next from its message', async () => {
  const host = await startHost();
  const channels = host.container.get(TYPES.Channels);
  const last = vi.fn();
  // This one throws while it is called, the next rejects afterwards. Both are logged from a
  // promise, so the log is read only after `settle`.
  channels.on('online', () => JSON.parse('now'));
  channels.on('online', () => Promise.reject(new Error('later')));
  channels.on('online', last);
  host.page.send('online');
  await settle();
  expect(last).toHaveBeenCalledOnce();
  expect(host.log().match(/Failed to handle "online"/g)).toHaveLength(2);
});

test('mediators answer from the moment they are built until they are terminated', async () => {
  const host = await startHost();
  const { page } = (await host.runtime.windows.create({ bridge: 'splash' })).contents;
  const config = host.container.get(TYPES.ConfigIpcMainHandleMediator);
  expect(host.log()).toContain('ConfigIpcMainInvokeMediator mediator has been initialized');
  expect(await page.invoke('ipc-config-get-application-version')).toContain('1.11.0');
  // The constructor has already registered the table, so registering it again meets its own
  // handlers.
  expect(() => config.initialize()).toThrow('already has a handler');

  config.terminate();
  host.container.get(TYPES.I18nMediator).terminate();
  host.container.get(TYPES.WindowManagementIpcMainMediator).terminate();
  await expect(page.invoke('ipc-config-get-application-version')).rejects.toThrow('No handler');
  expect(page.sendSync('i18n-event-get-translation', 'Yes')).toBeUndefined();
  // The message is one the main page may send, so it passes the check and then finds no listener:
  // no failure, but no window either.
  host.page.send('ipc-create-and-show-window', { token: 'media-troubleshooting.html' });
  await settle();
  expect(host.runtime.windowShowing('media-troubleshooting.html')).toBeUndefined();
});
