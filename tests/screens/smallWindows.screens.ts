import hostTexts from '../../app/features/i18n/resource/en.translation.json';
import type { HostBridge } from '../../app/shared/HostBridge';
import type { Screens } from '../support/Screens';

declare const hostBridge: HostBridge;

export default (async ({ launch, server, shoot }) => {
  const app = await launch();
  async function shootWindow(name: string, lastText: RegExp): Promise<void> {
    const page = await app.window(`${name}.html`);
    await page.getByText(lastText).first().waitFor();
    await shoot(`window-${name}`, page, { isFixedSize: true });
  }

  await app.inHost(async ({ container, TYPES }) =>
    (await container.get(TYPES.WindowManagementService).createWindow('splash.html')).show(),
  );
  await shootWindow('splash', / from /);

  await app.inHost(({ container, TYPES, AboutWindow }) =>
    AboutWindow.showAboutWindow(container.get(TYPES.ApplicationStateService).getMainWindow()),
  );
  await shootWindow('about', / from /);

  await app.inHost(({ container, TYPES, ReleaseNotesWindow }) =>
    ReleaseNotesWindow.showWindow(container.get(TYPES.ApplicationStateService).getMainWindow()),
  );
  await shootWindow('release-notes', /List of changes/);

  await app.page.evaluate(() =>
    hostBridge.ipc.send('ipc-create-and-show-window', { token: 'media-troubleshooting.html' }),
  );
  await shootWindow('media-troubleshooting', /third-party/);

  // The rows of permissions exist on other systems only, so the page is given the bridge of one.
  await app.inHost(async ({ runtime }) => {
    const window = await runtime.windows.create({ bounds: { width: 540, height: 450 }, frame: false });
    await window.contents.load(runtime.app.pageUrl('about.html?rows'));
    window.show();
  });
  const rows = await app.window('?rows');
  await rows.addInitScript(`globalThis.hostBridge = {
    process: { platform: 'darwin' },
    ipc: { sendSync: (_channel, key) => (${JSON.stringify(hostTexts)})[key] },
    mediaAccess: { getMediaAccessStatus: (kind) => ({ microphone: 'granted', camera: 'denied' })[kind] },
  }`);
  await rows.goto(new URL('media-troubleshooting.html', rows.url()).href);
  await rows.getByText('Denied').waitFor();
  await shoot('window-media-troubleshooting-permissions', rows, { isFixedSize: true });

  await app.page.evaluate(() =>
    hostBridge.ipc.send('conference-start-call', {
      confName: 'Release planning',
      confUsersCount: '5 participants',
      confIsIncoming: true,
    }),
  );
  await shootWindow('call-request', /5 participants/);

  await app.page.evaluate(() => hostBridge.ipc.send('to-main', { command: 'render-start-share' }));
  await shootWindow('desktop-capture', /Cancel/);

  await app.inHost(async ({ container, TYPES }, url) => {
    await container.get(TYPES.WindowManagementService).createExternalWindow('external-window', { url });
  }, `${server.address}/api/v2/test`);
  await shootWindow('browser-panel', /api.v2.test/);

  await app.inHost(async ({ runtime }) => {
    const window = await runtime.windows.create({ bridge: 'super-app-loading', frame: false });
    await window.contents.load(runtime.app.pageUrl('super-app-loading.html'));
    window.show();
  });
  await shoot('window-super-app-loading', await app.window('super-app-loading.html'), { isFixedSize: true });
}) satisfies Screens;
