/*
 * Exercises the border between the host process and its pages from both sides. Page code calls
 * hostBridge and hostRpcLink inside evaluate, while inHost reaches the services in the host's
 * container. The stories check which calls are refused, what page storage keeps, how a request
 * from the host is answered by a page, and how windows and shared stores follow. Refused arguments
 * show up in the program's log by channel name, without their contents.
 */
import type { HostBridge } from '../../app/shared/HostBridge';
import type { RpcLink } from '../../app/shared/rpc';
import { expect, test } from '../support';

test.scoped({ reusesPrograms: true });

/**
 * Types alone: both objects exist in the page, so they can be used just inside functions that run
 * there.
 */
declare const hostBridge: HostBridge;
declare const hostRpcLink: RpcLink;

test('the splash page reaches nothing that is not on its list', async ({ launch }) => {
  const app = await launch();
  await app.inHost(
    ({ container, TYPES }) => void container.get(TYPES.WindowManagementService).createWindow('splash.html'),
  );
  const splash = await app.window('splash.html');
  await splash.getByText(/^1\.\d+\.\d+ from /).waitFor();

  const outcome = await splash.evaluate(async () => {
    // The name is not among the typed channels, hence the cast, and it must not even turn up in
    // the log.
    hostBridge.ipc.send('ipc-logout' as 'ipc-user-logged-out');
    hostBridge.ipc.send('persistent-storage-set-value', 'APP_THEME', 'dark');
    const request = await hostBridge.ipc.invoke('ipc-toggle-auto-launch').catch(() => 'failed');
    // Sent last and synchronously, it reads the theme after the attempted write has been dealt
    // with; "classic" shows that the write did nothing.
    return { request, theme: hostBridge.ipc.sendSync('persistent-storage-get-value', 'APP_THEME') };
  });

  expect(outcome).toEqual({ request: 'failed', theme: 'classic' });
  expect(app.log()).not.toContain('ipc-logout');
});

test('wrong and huge arguments are refused by name, and an inner frame has no bridge', async ({ launch }) => {
  const app = await launch();

  const seen = await app.page.evaluate(() => {
    // 800,000 characters for one setting, made of a word that can be searched for in the log
    // afterwards.
    hostBridge.ipc.send('persistent-storage-set-value', 'APP_SERVER_ADDRESS', 'unwanted'.repeat(100_000));
    hostBridge.ipc.send('conference-start-call', 'unwanted' as never);
    const frame = document.body.appendChild(document.createElement('iframe')).contentWindow ?? window;
    return { server: hostBridge.persistentStorage.getServer(), hasFrameBridge: 'hostBridge' in frame };
  });

  expect(seen).toEqual({ server: expect.stringMatching(/^http:/), hasFrameBridge: false });
  // The s flag lets the pattern run over line ends, so the two refusals must come in the order
  // they were sent.
  await expect
    .poll(() => app.log())
    .toMatch(/Refused "persistent-storage-set-value".*\n.*Refused "conference-start-call"/s);
  expect(app.log()).not.toContain('unwanted');
});

test('page storage lies enciphered, and survives a draft that is too large and a restart', async ({ launch }) => {
  const app = await launch();

  const written = await app.page.evaluate(() => {
    localStorage.setItem('draft', 'See you at ten');
    try {
      localStorage.setItem('draft', 'x'.repeat(6_000_000));
    } catch (error) {
      // Read as a property, the entry comes as it is stored, whereas getItem gives the readable
      // text. The failed write has to leave the earlier draft in place.
      return { failure: (error as Error).name, onDisk: String(localStorage.draft) };
    }
    return undefined;
  });
  expect(written).toEqual({ failure: 'QuotaExceededError', onDisk: expect.not.stringContaining('See you') });

  await app.restart();
  await app.page.waitForURL(/#login/);
  expect(await app.page.evaluate(() => localStorage.getItem('draft'))).toBe('See you at ten');
});

test('a write while the page is being left never costs what was stored', async ({ launch }) => {
  const app = await launch();
  await app.page.evaluate(() => {
    localStorage.setItem('draft', 'See you at ten');
    // This write falls into the moment when the page is going away; the draft stored before it
    // must still be readable afterwards.
    addEventListener('pagehide', () => localStorage.setItem('position', '120'));
  });

  await app.page.reload();
  await app.page.waitForURL(/#login/);

  expect(await app.page.evaluate(() => localStorage.getItem('draft'))).toBe('See you at ten');
  expect(app.log()).not.toMatch(/Encryption error|handleResetApplicationData/);
});

test("the host's request for document settings fails without a subscriber, also after a reload", async ({ launch }) => {
  const app = await launch();
  const request = () => app.inHost(({ container, TYPES }) => container.get(TYPES.DocumentSettingsCaller).request());
  await expect(request()).rejects.toThrow('No active subcribers for documentSettings');

  await app.page.evaluate(async () => {
    const address = { Url: 'https://docs.example' };
    const settings = {
      ...{ AppType: 'suite', AuthType: 'key', IsCrypt: false, UserId: 7 },
      ...{ DocumentServer: address, ProfileUrl: address, WebSite: address },
      ModuleSettings: { ModuleUrls: [], ModulesAccess: [] },
    };
    // The host's request arrives at this subscriber, which answers with a separate submit call;
    // the host's promise then resolves to those settings.
    hostRpcLink.subscribe('documentSettings.onRequest', undefined, () => {
      void hostRpcLink.call('mutation', 'documentSettings.submit', settings);
    });
    // Answered only after the subscription has arrived.
    hostBridge.persistentStorage.getServer();
  });
  expect(await request()).toMatchObject({ UserId: 7 });

  await app.page.reload();
  // The subscription went with the old page, so the host must not wait for an answer from it.
  await expect(request()).rejects.toThrow('No active subcribers for documentSettings');
});

test('markup in an incoming call is shown as plain text, and the answer reaches the messenger', async ({ launch }) => {
  const app = await launch();
  // Holds a tag as well as a quote and bracket, so it would not appear letter by letter if it were
  // put into markup or a script as it is.
  const confUsersCount = '<img src=x>"); alert("3 participants';
  await app.page.evaluate((confUsersCount) => {
    // Subscribed before the call starts, so the answer cannot come too early.
    hostBridge.ipc.once('conference-answer-voice', () => document.body.append('The call was answered'));
    hostBridge.ipc.send('conference-start-call', { confName: '<b>Planning</b>', confUsersCount, confIsIncoming: true });
  }, confUsersCount);

  const call = await app.window('call-request.html');
  await call.getByText(confUsersCount, { exact: true }).waitFor();
  await call.getByRole('heading', { name: '<b>Planning</b>' }).waitFor();
  await call.getByRole('button', { name: 'Answer' }).dispatchEvent('click');

  await app.sees('The call was answered');
  await expect.poll(() => call.isClosed()).toBe(true);
});

test('the navigation bar of an external window shows its address', async ({ launch, server }) => {
  const app = await launch();
  const url = `${server.address}/api/v2/test`;
  await app.page.evaluate(
    (url) =>
      hostRpcLink.call('query', 'windowManagement.createExternalWindow', {
        token: 'external-window',
        options: { url },
      }),
    url,
  );
  await (await app.window('browser-panel.html')).getByText(url).waitFor();
});

test("the title bar's close button hides the main window, and the application lives on", async ({ launch }) => {
  const app = await launch();
  await app.page.locator('.title-bar').getByRole('button', { name: 'Close' }).click();
  const state = () =>
    app.inHost(({ container, TYPES }) => container.get(TYPES.ApplicationStateService).getMainWindow().state);
  await expect.poll(state).toMatchObject({ isVisible: false, isClosed: false });
});

test("the host reads and steers the page's two shared stores, and hears of a sign-out", async ({ launch, server }) => {
  const [annas] = server.accounts;
  server.knobs.openSuiteTo(annas.id);
  const anna = await (await launch()).signIn(annas);
  const isAuthorized = () =>
    anna.inHost(({ container, TYPES }) => container.get(TYPES.SuperAppStoreProxyMediator).sessionStore.isAuthorized);
  expect(await isAuthorized()).toBe(true);

  await anna.button('Ombra').waitFor();
  const active = await anna.inHost(async ({ container, TYPES }) => {
    const mediator = container.get(TYPES.SuperAppStoreProxyMediator);
    // The host sets the service and reads it back from the shared store once the mediator's
    // promise has settled.
    await mediator.handleSetActiveService({ name: 'Ombra', url: '' });
    return mediator.superAppStore.activeService;
  });
  expect(active).toEqual({ name: 'Ombra', url: '' });

  const serviceCount = () =>
    anna.inHost(({ container, TYPES }) => container.get(TYPES.SuperAppService).activeServices.size);
  // One service is active while Ombra is open; signing out has to bring the count back to 0.
  await expect.poll(serviceCount).toBe(1);
  await anna.button('Cordo').click();
  await anna.button(annas.name).click();
  await anna.button('Logout').click();
  await expect.poll(serviceCount).toBe(0);
  await anna.button('Sign in').waitFor();
  expect(await isAuthorized()).toBe(false);
});
