/*
 * Runs the host helpers against a fake host that is installed anew for each test, and once with no
 * host at all. The fake records and answers messages, so a test speaks for the other side by
 * emitting or answering on a channel.
 */
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { getRpcClient, hostIpcHelpers, listenToHost, RpcProvider, useAppRpc } from '.';
import { type InstalledFakeHost, installFakeHost } from './testing';

/**
 * Notes for each render whether the client was there.
 */
function Child({ seen }: { seen: boolean[] }) {
  seen.push(useAppRpc().rpc !== null);
  return null;
}

let host: InstalledFakeHost;
beforeEach(() => {
  host = installFakeHost();
});
afterEach(() => host.uninstall());

test('a setting that was written is read back', () => {
  hostIpcHelpers.setDefaultServer('https://other.example');
  expect(hostIpcHelpers.getDefaultServer()).toBe('https://other.example');
});

// The answer depends on the request, so it shows that an omitted argument still arrives as an
// object without a style.
test('a preview without a style asks for the stored one', async () => {
  host.answer('ipc-get-tray-preview', ({ style }) => [style ? 'given' : 'stored']);
  expect(await hostIpcHelpers.getTrayPreview()).toEqual(['stored']);
});

test('a listener hears the arguments until it is stopped', () => {
  const listener = vi.fn();
  const stop = listenToHost('set-update-settings', listener);
  host.emit('set-update-settings', 'first');
  stop();
  host.emit('set-update-settings', 'second');
  expect(listener.mock.calls).toEqual([['first']]);
});

test('outside the host nothing is answered and nothing hangs', async () => {
  // The hook after the test uninstalls once more, so a second uninstall has to be harmless.
  host.uninstall();
  expect(hostIpcHelpers.getDefaultServer()).toBeUndefined();
  expect(await getRpcClient('default')).toBeNull();
  // A promise that rejects lets a waiting caller go on, while the synchronous read above just
  // gives undefined.
  await expect(hostIpcHelpers.toggleAutoLaunch()).rejects.toThrow('No host answers');
});

test("the messenger page gets one client of its own channel and none of another's", async () => {
  // Compared by identity: two calls must not make two clients.
  expect(await getRpcClient('default')).toBe(await getRpcClient('default'));
  await expect(getRpcClient('external-window')).rejects.toThrow('no link');
});

test('children render at once, and again when the client is there', async () => {
  const seen: boolean[] = [];
  const root = createRoot(document.createElement('div'));
  onTestFinished(() => root.unmount());
  root.render(
    <RpcProvider channel="default">
      <Child seen={seen} />
    </RpcProvider>,
  );
  await expect.poll(() => seen).toEqual([false, true]);
});
