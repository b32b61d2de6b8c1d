/*
 * Drives the routers end to end: a real client in a window's page talks over the link to a started
 * host whose runtime lives in memory. The tests cover the document settings exchange, the
 * navigation bars of external windows, the streams of services and the limits on what a page may
 * reach. Host work goes on in the background, so tests poll or settle where they would otherwise
 * look too early.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { MemoryWindow } from '../../../runtime/memory';
import { createRpcLink, HostLine } from '../../../shared/bridge';
import { createDeferred } from '../../../shared/createDeferred';
import type { DocumentSettingsDto } from '../../../shared/records';
import { contracts, createRpcClient, type RpcChannel } from '../../../shared/rpc';
import { sentTo, settle, startHost, type TestHost } from '../../testing/startHost';
import { TYPES } from '../container';

const settings: DocumentSettingsDto = {
  AppType: 'suite',
  AuthType: 'key',
  IsCrypt: false,
  UserId: 7,
  DocumentServer: { Url: 'https://docs.example' },
  ModuleSettings: { ModuleUrls: [], ModulesAccess: ['Cordo'] },
  ProfileUrl: { Url: 'https://docs.example/me' },
  WebSite: { Url: 'https://docs.example' },
};

/** The page's real client and link, speaking as the window's page. */
function clientIn<Channel extends RpcChannel>(window: MemoryWindow, channel: Channel) {
  return createRpcClient(contracts[channel], createRpcLink(new HostLine('index.html', window.contents.page), channel));
}

/**
 * Opens the window as the messenger page would, then takes the runtime's last window and view as
 * the new ones, so two calls must not overlap. The bar client speaks from the window's own page;
 * content is the document shown in its view.
 */
async function openDocument(host: TestHost, url: string) {
  await clientIn(host.main, 'default').windowManagement.createDocumentWindow.query({
    token: 'external-window',
    options: { url },
  });
  await settle();
  const [window, view] = [host.runtime.windows.all().at(-1), host.runtime.views.at(-1)];
  if (!window || !view) throw new Error('No external window was opened');
  return { window, content: view.contents, bar: clientIn(window, 'external-window') };
}

// The timeout test installs a fake clock, which would otherwise stay for the tests after it.
afterEach(() => vi.useRealTimers());

test("one submission answers all who wait, with only the schema's fields", async () => {
  const host = await startHost();
  const { documentSettings } = clientIn(host.main, 'default');
  const onData = vi.fn();
  documentSettings.onRequest.subscribe(undefined, { onData });
  // One request comes from the host itself and one from the page, and both must reach the
  // subscriber before anything is submitted.
  const requests = [host.container.get(TYPES.DocumentSettingsCaller).request(), documentSettings.request.query()];
  await expect.poll(() => onData).toHaveBeenCalledTimes(2);

  // A fractional UserId is turned down and settles neither request: both later resolve with UserId
  // 7.
  await expect(documentSettings.submit.mutate({ ...settings, UserId: 1.5 })).rejects.toMatchObject({
    code: 'BAD_REQUEST',
  });
  // Extra is not in the schema, so it must be missing from the values compared below.
  expect(await documentSettings.submit.mutate({ ...settings, Extra: 1 } as DocumentSettingsDto)).toEqual({
    success: true,
  });

  expect(await Promise.all(requests)).toEqual([settings, settings]);
});

test('a request to a silent page fails after the limit', async () => {
  const host = await startHost();
  clientIn(host.main, 'default').documentSettings.onRequest.subscribe(undefined, {});
  // Installed before the request is made, so that its limit runs on the fake clock. The request
  // must still be pending at 9,999 ms and fail one millisecond later, at 10,000.
  vi.useFakeTimers();
  const onFailure = vi.fn();
  host.container.get(TYPES.DocumentSettingsCaller).request().catch(onFailure);

  await vi.advanceTimersByTimeAsync(9_999);
  expect(onFailure).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(onFailure).toHaveBeenCalledWith(expect.objectContaining({ code: 'TIMEOUT' }));
});

test.each<[string, (window: MemoryWindow, unsubscribe: () => void) => void]>([
  ['unsubscribed', (_window, unsubscribe) => unsubscribe()],
  ['reloaded', (window) => window.contents.reload()],
  ['crashed', (window) => window.contents.emit('crashed')],
])('a request fails at once when the only subscriber has %s', async (_case, leave) => {
  const host = await startHost();
  const { documentSettings } = clientIn(host.main, 'default');
  leave(host.main, documentSettings.onRequest.subscribe(undefined, {}).unsubscribe);
  await settle();
  // PRECONDITION_FAILED, not TIMEOUT, shows that the host forgot the subscriber rather than
  // waiting for it.
  await expect(documentSettings.request.query()).rejects.toMatchObject({
    code: 'PRECONDITION_FAILED',
    message: 'No active subcribers for documentSettings',
  });
});

test("each navigation bar sees and steers only its own window's page", async () => {
  const host = await startHost();
  const first = await openDocument(host, 'https://docs.example/1');
  const second = await openDocument(host, 'https://docs.example/2');
  const onData = vi.fn();
  const stream = first.bar.onNavigationStateChanged.subscribe(undefined, { onData });
  await first.content.load('https://docs.example/1/page');
  await second.content.load('https://docs.example/2/page');

  await first.bar.invokeHistoryGoBack.mutate();

  // Back from /1/page leads to /1, the first address in the history, hence no way back and one
  // forward.
  await expect
    .poll(() => onData.mock.lastCall)
    .toEqual([{ url: 'https://docs.example/1', canGoBack: false, canGoForward: true, isLoading: false }]);
  expect(await second.bar.getNavigationState.mutate()).toMatchObject({ url: 'https://docs.example/2/page' });

  stream.unsubscribe();
  // Counted after unsubscribing; the next load would raise the number if the host still followed
  // the page for this stream.
  const noticesSoFar = sentTo(first.window, 'rpc-notice').length;
  await first.content.load('https://docs.example/1/later');
  expect(sentTo(first.window, 'rpc-notice')).toHaveLength(noticesSoFar);
});

test("a navigation bar cannot reach the messenger's router, nor a query be run as something else", async () => {
  const host = await startHost();
  const { window } = await openDocument(host, 'https://docs.example/1');
  const stranger = clientIn(window, 'default');
  const onError = vi.fn();
  stranger.documentSettings.onRequest.subscribe(undefined, { onError });

  await expect(stranger.documentSettings.submit.mutate(settings)).rejects.toMatchObject({ code: 'NOT_FOUND' });
  expect(onError).toHaveBeenCalledWith(expect.objectContaining({ code: 'NOT_FOUND' }));
  // The first path exists but is a subscription, the second is a property that ordinary objects
  // inherit. The raw message names kind and path itself, so the refusal has to come from the host.
  for (const path of ['documentSettings.onRequest', 'constructor']) {
    expect(await host.page.invoke('rpc-call', { channel: 'default', kind: 'query', path })).toMatchObject({
      error: { code: 'NOT_FOUND' },
    });
  }
});

test('a page cannot choose the options of a window, and hears why one was not opened', async () => {
  const host = await startHost();
  const { createExternalWindow } = clientIn(host.main, 'default').windowManagement;
  // The cast slips in a field that would ask for the 'main' bridge; the window must come up with
  // 'browser-panel' all the same.
  const options = { url: 'https://docs.example/1', parentWindowExtraOptions: { bridge: 'main' } as never };

  await expect(createExternalWindow.query({ token: 'other', options })).rejects.toThrow(
    'No external window wrapper found for token "other"',
  );
  await createExternalWindow.query({ token: 'external-window', options });

  expect(host.runtime.windows.all().at(-1)?.contents.bridge).toBe('browser-panel');
});

test('a link in a document window is routed instead of replacing the document', async () => {
  const host = await startHost();
  const { content } = await openDocument(host, 'https://docs.example/1');
  expect(content.allows('https://elsewhere.example/', 'navigate')).toBe(false);
});

test("a service's state streams once it is ready, but not to a page that gave up waiting", async () => {
  const host = await startHost();
  const services = host.container.get(TYPES.SuperAppService);
  const gate = createDeferred();
  vi.spyOn(services, 'getServiceGate').mockReturnValue(gate);
  const { superApp } = clientIn(host.main, 'default');
  const onData = vi.fn();
  superApp.onNavigationStateChanged.subscribe({ name: 'Mail' }, {}).unsubscribe();
  superApp.onNavigationStateChanged.subscribe({ name: 'Mail' }, { onData });
  expect(await superApp.getNavigationState.query({ name: 'Mail' })).toBeUndefined();

  services.activeServices.set('Mail', { instance: await host.runtime.windows.createView({}) });
  gate.resolve();

  await expect.poll(() => onData.mock.calls).toEqual([[{ canGoBack: false, isLoading: false }]]);
  // followNavigation reports as soon as it starts, so an abandoned subscription that was still
  // served would add a second notice.
  expect(sentTo(host.main, 'rpc-notice')).toHaveLength(1);
});
