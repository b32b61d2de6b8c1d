import { existsSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { createDeferred } from '../shared/createDeferred';
import { LANGUAGES } from '../shared/records';
import { TYPES } from './shell/container';
import { sentTo, settle, startHost, TestHost } from './testing/startHost';

const LINK = 'nerlo-cordo://link?url=https://chat.example#join/abc';

afterEach(() => void vi.useRealTimers());

describe('the start', () => {
  test('shows the splash for 1500 ms, then the main window, maximised', async () => {
    vi.useFakeTimers();
    const host = new TestHost({ splashMs: undefined });
    const started = host.start();
    await vi.advanceTimersByTimeAsync(1499);
    expect(host.runtime.windowShowing('splash.html')?.state.isVisible).toBe(true);
    expect(host.main.state.isVisible).toBe(false);

    await vi.advanceTimersByTimeAsync(1);
    await started;
    expect(host.runtime.windows.all()).toEqual([host.main]);
    expect(host.main.state).toMatchObject({ isVisible: true, isFocused: true, isMaximized: true });
    expect(host.main.bounds()).toEqual({ x: 448, y: 136, width: 1024, height: 768 });
  });

  test('loads the main page behind the splash, which stays for as long as that takes', async () => {
    vi.useFakeTimers();
    const host = new TestHost({ splashMs: undefined });
    const mainPage = createDeferred<void>();
    host.runtime.loadPage = (url) => (url.endsWith('index.html') ? mainPage : undefined);
    const started = host.start();
    await vi.advanceTimersByTimeAsync(4000);
    expect(host.runtime.windowShowing('splash.html')?.state.isVisible).toBe(true);

    mainPage.resolve();
    await started;
    expect(host.runtime.windows.all()).toEqual([host.main]);
    expect(host.main.state.isVisible).toBe(true);
  });

  test('goes on to the main window when the splash fails', async () => {
    const host = new TestHost({ splashMs: 1500 });
    host.runtime.loadPage = (url) => {
      if (url.endsWith('splash.html')) throw new Error('net::ERR_FAILED');
    };
    await host.start();
    expect(host.runtime.windows.all()).toEqual([host.main]);
    expect(host.main.state.isVisible).toBe(true);
    expect(host.log()).toContain('[error] The splash failed: Error: net::ERR_FAILED');
  });

  test('fails with the load error of the main page instead of hanging', async () => {
    const host = new TestHost();
    host.runtime.loadPage = () => Promise.reject(new Error('net::ERR_FILE_NOT_FOUND'));
    await expect(host.start()).rejects.toThrow('net::ERR_FILE_NOT_FOUND');
    expect(host.log()).toContain('[error] Window index.html failed to load');
  });

  test('is no failure when the user quits in the middle of it', async () => {
    const host = new TestHost();
    host.runtime.loadPage = () => host.runtime.app.quit();
    await expect(host.start()).resolves.toBe(host);
  });

  test('stops with one sentence when the package record is damaged', async () => {
    const host = new TestHost();
    writeFileSync(join(host.runtime.app.folder('app'), 'package.json'), '{"name":');
    await expect(host.start()).rejects.toThrow('package.json is damaged');
  });

  test('answers a page that speaks before it has painted', async () => {
    const host = new TestHost();
    const answered = createDeferred<unknown[]>();
    host.runtime.loadPage = (_url, { page }) => {
      page.send('change-server-message', 'https://early.example');
      answered.resolve([
        page.sendSync('os-encryption-is-available'),
        page.sendSync('auto-login-get-all-available-methods'),
      ]);
    };
    await host.start();
    expect(await answered).toEqual([true, []]);
    expect(sentTo(host.main, 'set-update-settings')).toEqual([['https://early.example']]);
  });

  test('shows no empty window for a second start that comes before the page', async () => {
    const host = new TestHost();
    let wasShownEmpty: boolean | undefined;
    host.runtime.loadPage = () => {
      host.runtime.app.emit('secondStart', []);
      wasShownEmpty = host.runtime.windows.all().some(({ state }) => state.isVisible);
    };
    await host.start();
    expect(wasShownEmpty).toBe(false);
  });

  test.each([
    ['stays hidden', false],
    ['shows the window once it is there when the user has started it again meanwhile', true],
  ])('at log-in %s', async (_, isCalled) => {
    const host = new TestHost({ record: { packaged: true }, args: ['--hidden'] });
    host.runtime.loadPage = () => void (isCalled && host.runtime.app.emit('secondStart', []));
    await host.start();
    expect(host.main.state.isVisible).toBe(isCalled);
  });

  test('of a second process ends without a window, a secret or a settings file', async () => {
    const host = new TestHost();
    host.runtime.app.hasOtherInstance = true;
    await host.start();
    await settle();
    expect(host.runtime.app.hasQuit).toBe(true);
    expect(host.runtime.windows.all()).toEqual([]);
    expect(host.runtime.secrets.entries.size).toBe(0);
    expect(host.log()).not.toContain('getSecretById');
    expect(existsSync(host.settingsFile)).toBe(false);
  });

  test.each<[string, RegExp, (runtime: TestHost['runtime']) => unknown]>([
    [
      'that fails',
      /^Nerlo-Cordo cannot start.*no display/s,
      (runtime) => {
        runtime.loadPage = () => Promise.reject(new Error('There is no display'));
      },
    ],
    [
      'while the program is open in another session',
      /^Nerlo-Cordo is open in another session.*:7$/s,
      ({ app }) => Object.assign(app, { hasOtherInstance: true, otherScreen: ':7' }),
    ],
  ])('of an installed program %s is told in a box', async (_, text, prepare) => {
    const host = new TestHost({ record: { packaged: true }, settings: { APP_LANGUAGE: LANGUAGES[1] } });
    prepare(host.runtime);
    await host.start().catch(() => {});
    expect(host.runtime.dialogs.plainTexts).toEqual([expect.stringMatching(text)]);
  });

  test.each([
    [false, 'Try again', ['Try again', 'Quit'], [LINK]],
    [false, 'Quit', ['Try again', 'Quit'], undefined],
    [true, 'Open here', ['Try again', 'Open here', 'Quit'], [LINK]],
  ])('while another computer has the files (silent: %s), "%s" of %o starts again with %o', async (...row) => {
    const [isSilent, answer, buttons, nextArgs] = row;
    const host = new TestHost({ settings: { APP_LANGUAGE: LANGUAGES[1] }, args: ['--hidden', LINK] });
    const { app, dialogs, windows } = host.runtime;
    app.otherComputer = { name: 'office-pc', isSilent };
    dialogs.script.message = (box) => box.buttons.indexOf(answer);
    await host.start();

    expect(dialogs.messages).toMatchObject([
      { message: expect.stringMatching(/ on office-pc\.$/), buttons, isUnasked: true },
    ]);
    expect([app.hasQuit, app.relaunchArgs, windows.all()]).toEqual([true, nextArgs, []]);
    // Only the answer gives the files free.
    expect(app.otherComputer === undefined).toBe(answer === 'Open here');
    expect(app.folder('userData')).not.toBe(host.userData);
  });

  test("of a development run stays out of the installed application's folder", async () => {
    const host = await startHost({ isDevelopmentRun: true });
    expect(existsSync(host.userData)).toBe(false);
  });

  test('can build every bound service, and only three identifiers are unbound', async () => {
    const { container } = await startHost();
    const unbound = Object.values(TYPES).filter((id) => !container.isBound(id));
    expect(unbound).toEqual([TYPES.DialogMessageWindow, TYPES.DialogConfirmationWindow, TYPES.RemoteControlMediator]);
    for (const id of Object.values<symbol>(TYPES)) if (container.isBound(id)) expect(container.get(id)).toBeDefined();
  });
});

describe('the main window', () => {
  test.each(['secondStart', 'activate'] as const)('hides when it is closed and comes back on %s', async (event) => {
    const host = await startHost();
    host.main.close();
    expect(host.main.state).toMatchObject({ isVisible: false, isClosed: false });
    expect(host.runtime.app.hasQuit).toBe(false);
    host.runtime.app.emit(event, []);
    expect(host.main.state).toMatchObject({ isVisible: true, isFocused: true });
  });

  test.each<[string, (host: TestHost) => unknown]>([
    ['Alt+F4', (host) => host.main.contents.pressShortcut('Alt+F4')],
    ['a quit from outside', (host) => host.runtime.app.quit()],
    ['a close during system shutdown', (host) => [host.runtime.app.emit('shutdown'), host.main.close()]],
  ])('closes, and the application ends, on %s', async (_name, act) => {
    const host = await startHost();
    await act(host);
    expect(host.runtime.app.hasQuit).toBe(true);
  });

  test('says over itself that the disk is full', async () => {
    const host = await startHost({ settings: { APP_LANGUAGE: LANGUAGES[1] } });
    host.runtime.app.emit('diskFull');
    expect(host.runtime.desktop.dialogs.messages).toMatchObject([
      { parent: host.main, message: 'There is no space left on the disk' },
    ]);
  });

  test('says over itself that the disk is full also when that was noticed before there was a window', async () => {
    const host = new TestHost();
    const starting = host.start();
    host.runtime.app.emit('diskFull');
    await starting;
    expect(host.runtime.desktop.dialogs.messages).toMatchObject([{ parent: host.main }]);
  });

  test('on macOS leaves full screen before it hides, and returns to it', async () => {
    const { main } = await startHost({ platform: 'darwin' });
    main.setFullScreen(true);
    main.close();
    expect(main.state).toMatchObject({ isVisible: false, isFullScreen: false });
    main.show();
    expect(main.state.isFullScreen).toBe(true);
  });

  test('saves twenty resizes in one write, 1000 ms after the last, and opens there again', async () => {
    const host = await startHost({ settings: { APP_MAXIMIZED: false } });
    vi.useFakeTimers();
    for (let step = 1; step <= 20; step++) {
      vi.advanceTimersByTime(50);
      host.main.setBounds({ x: step, y: 30, width: 900 + step, height: 700 });
    }
    vi.advanceTimersByTime(999);
    expect(host.savedSettings()).not.toHaveProperty('APP_WIDTH');
    vi.advanceTimersByTime(5000);
    expect(host.log().match(/PersistentStorageService\.set/g)).toHaveLength(1);

    const { main } = await host.restart();
    expect(main.bounds()).toEqual({ x: 20, y: 30, width: 920, height: 700 });
    expect(main.state.isMaximized).toBe(false);
  });

  test('saves maximising at once, and a move made just before the quit', async () => {
    const host = await startHost();
    host.main.unmaximize();
    expect(host.savedSettings().APP_MAXIMIZED).toBe(false);
    host.main.setBounds({ x: 7, y: 9 });
    expect((await host.restart()).main.bounds()).toMatchObject({ x: 7, y: 9 });
  });

  test('keeps its own size while it is maximised, and follows only to another display', async () => {
    const host = await startHost({ settings: { APP_POSITION_X: 40, APP_WIDTH: 900 } });
    const second = { x: 1920, y: 0, width: 2560, height: 1440 };
    host.runtime.screens.push({ id: 2, bounds: second, workArea: second, scaleFactor: 1 });
    vi.useFakeTimers();
    host.main.report({ bounds: host.runtime.displays.primary().workArea });
    vi.advanceTimersByTime(1000);
    expect(host.savedSettings()).toMatchObject({ APP_POSITION_X: 40, APP_WIDTH: 900 });
    host.main.report({ bounds: second });
    vi.advanceTimersByTime(1000);
    expect(host.savedSettings()).toMatchObject({ APP_POSITION_X: 1920, APP_WIDTH: 900 });
  });

  test('fits the display that is left when its own, larger one has gone', async () => {
    const settings = { APP_POSITION_X: 2000, APP_POSITION_Y: 100, APP_WIDTH: 2300, APP_HEIGHT: 1300 };
    const { main, runtime } = await startHost({ settings });
    expect(main.bounds()).toEqual(runtime.displays.primary().workArea);
  });

  test('is told its server on every load, while downloads are hooked once', async () => {
    const host = await startHost({ settings: { APP_SERVER_ADDRESS: 'https://one.example' } });
    const downloadSingle = vi.spyOn(host.container.get(TYPES.DownloadService), 'downloadSingle');
    host.main.contents.pressShortcut('Ctrl+R');
    await settle();
    expect(sentTo(host.main, 'set-server-message')).toEqual([['https://one.example'], ['https://one.example']]);

    host.runtime.sessions.default.emit('download', { url: 'https://one.example/other', sizeBytes: 1 });
    host.runtime.sessions.default.emit('download', { url: 'https://one.example/f##isfile##a.pdf', sizeBytes: 5 });
    expect(downloadSingle.mock.calls).toEqual([
      [{ url: 'https://one.example/f', name: 'a.pdf', extension: 'pdf', size: 5 }],
    ]);
  });

  test.each([
    ['production', false],
    ['development', true],
  ] as const)('of a %s build offers the tools for developers: %s', async (desktopBuildType, isOffered) => {
    const host = await startHost({ record: { desktopBuildType } });
    const createConfigFile = vi.spyOn(host.container.get(TYPES.AutoLoginService), 'createConfigFile');
    host.main.contents.pressShortcut('Ctrl+Shift+F1');
    expect(createConfigFile.mock.calls.length > 0).toBe(isOffered);
    expect(host.main.contents.contextMenu).toMatchObject({ canInspect: isOffered, labels: { cut: 'Вырезать' } });
  });

  test.each([
    ['https://news.example/a', 'navigate', false, true],
    ['http://news.example/', 'newWindow', false, true],
    ['http://app.localhost/index.html#chats', 'navigate', true, false],
    ['http://app.localhost/api/page.html', 'navigate', false, false],
    ['file:///etc/passwd', 'newWindow', false, false],
  ] as const)('routes %s (%s): allowed %s, opened outside %s', async (url, kind, isAllowed, isOpened) => {
    const host = await startHost();
    expect(host.main.contents.allows(url, kind)).toBe(isAllowed);
    await settle();
    expect(host.runtime.desktop.opened).toEqual(isOpened ? [url] : []);
  });

  test.each([
    ['/api/v2/test?x=1', 'https://chat.example/base/api/v2/test?x=1'],
    ['/webdav/a%20b', 'https://chat.example/base/webdav/a%20b'],
    ['//api/v2', 'https://chat.example/base/api/v2'],
    ['//other.host/api', undefined],
    ['/\\other.host/api', undefined],
    ['/assets/api/kapitan.js', undefined],
    ['/apiary.js', undefined],
    ['/index.html?next=/api/', undefined],
  ])('has its request for %s served from %s', async (path, address) => {
    const host = await startHost({ settings: { APP_SERVER_ADDRESS: 'https://chat.example/base' } });
    expect(host.runtime.sessions.default.forwardTarget(path)).toBe(address);
  });

  test('follows a change of server, and survives one that is no address', async () => {
    const host = await startHost();
    host.page.send('change-server-message', 'https://two.example');
    expect(host.runtime.sessions.default.forwardTarget('/api')).toBe('https://two.example/api');
    host.page.send('change-server-message', 'not an address');
    expect(host.runtime.sessions.default.forwardTarget('/api')).toBeUndefined();
    expect(host.log()).toContain('the server address is not valid');
  });
});
