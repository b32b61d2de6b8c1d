/*
 * Exercises WindowManagementService through a started host whose runtime keeps its windows in
 * memory. Each test starts its own host, may replace runtime.loadPage to make pages slow or
 * failing, and then reads the state of windows, views and log. The first group covers windows
 * found by token, the second external windows found by address.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import type { MemoryWindow } from '../../../runtime/memory';
import { createDeferred } from '../../../shared/createDeferred';
import { type HostOptions, settle, startHost } from '../../testing/startHost';
import { TYPES } from '../container';

// Runs after a failed test too, so a fake clock cannot leak into the next one.
afterEach(() => void vi.useRealTimers());

const TROUBLESHOOTING = 'media-troubleshooting.html';
/**
 * Stands for a page that neither loads nor fails.
 */
const never = () => new Promise<void>(() => {});

async function start(options?: HostOptions) {
  const host = await startHost(options);
  const windows = host.container.get(TYPES.WindowManagementService);
  const open = (url: string, token = 'external-window') => windows.createExternalWindow(token, { url });
  return { host, runtime: host.runtime, windows, open };
}

describe('a window by token', () => {
  test('exists once, however fast it is asked for, and is built anew after it has closed', async () => {
    const { host, runtime } = await start();
    const ask = () => host.page.send('ipc-create-and-show-window', { token: TROUBLESHOOTING });
    // Neither request is awaited, so the second arrives while the first window is still being
    // built and has to share it.
    ask();
    ask();
    await settle();
    const window = runtime.windowShowing(TROUBLESHOOTING);
    // The main window and one panel.
    expect(runtime.windows.all()).toHaveLength(2);
    expect(window?.contents.allows('https://help.example/', 'navigate')).toBe(false);
    expect(runtime.desktop.opened).toEqual(['https://help.example/']);

    // Losing focus closes the panel, and its closed event removes the token from the service's
    // map. The next request therefore builds a new window.
    window?.report({ isFocused: false });
    expect(window?.state.isClosed).toBe(true);
    ask();
    await settle();
    expect(runtime.windowShowing(TROUBLESHOOTING)?.state.isVisible).toBe(true);
  });

  // Every plain object inherits a property called constructor; a lookup in a Map does not find it.
  test.each(['about.html', 'constructor'])('%s has no wrapper', async (token) => {
    const { windows } = await start();
    await expect(windows.createWindow(token)).rejects.toThrow(`No window wrapper found for token "${token}"`);
  });

  test('fails when it is closed before it is ready, and can be asked for again', async () => {
    const { runtime, windows } = await start();
    runtime.loadPage = never;
    const asked = windows.createWindow(TROUBLESHOOTING);
    // The window has to be in the service's map first, or closeWindow would find nothing to close.
    await settle();
    windows.closeWindow(TROUBLESHOOTING);
    // The page never loads, so the closed event is what ends the wait. The failed build also
    // leaves the map of builds underway, which lets the second request start afresh.
    await expect(asked).rejects.toThrow('closed');
    runtime.loadPage = () => {};
    expect((await windows.createWindow(TROUBLESHOOTING)).state.isClosed).toBe(false);
  });

  test("opens in the middle of the main window's display", async () => {
    // 2100 lies within the second display, which spans 1920 to 3460. The panel's x is 1920 + (1540
    // - 540) / 2 = 2420 and its y is (850 - 450) / 2 = 200.
    const { runtime, windows } = await start({ settings: { APP_POSITION_X: 2100 } });
    const area = { x: 1920, y: 0, width: 1540, height: 850 };
    runtime.screens.push({ id: 2, bounds: area, workArea: area, scaleFactor: 1 });
    expect((await windows.createWindow(TROUBLESHOOTING)).bounds()).toEqual({
      x: 2420,
      y: 200,
      width: 540,
      height: 450,
    });
  });
});

describe('an external window', () => {
  test("shows its address below the bar, in the server's session and without a bridge", async () => {
    const { runtime, open } = await start({ settings: { APP_SERVER_ADDRESS: 'https://chat.example' } });
    const parent = (await open('https://docs.example/1')).parent as MemoryWindow;
    await settle();
    const [view] = parent.views;
    // The exact comparison would fail on a bridge among the options.
    expect(view?.options).toEqual({ partition: 'persist:https://chat.example' });
    expect(runtime.views[0]?.contents).toMatchObject({
      navigation: { url: 'https://docs.example/1' },
      userAgent: expect.stringContaining('Chrome/108.0.5359.215'),
    });

    parent.setBounds({ width: 1000, height: 700 });
    // The bar takes 34 of the 700 pixels, leaving 666. The resize handler is debounced, so the new
    // bounds arrive a little later and are polled for.
    await expect.poll(() => view?.bounds).toEqual({ x: 0, y: 34, width: 1000, height: 666 });
    view?.contents.setTitle('Budget');
    expect(parent.title).toBe('Budget');
    // A title event from the bar makes the window set the outside page's title again.
    parent.contents.setTitle('The late navigation bar');
    expect(parent.title).toBe('Budget');
  });

  test('exists once for each address, ends with its content, and leaves its size to the next', async () => {
    const { open } = await start();
    // The two requests for the first address overlap and share one build.
    const [first, twin, other] = await Promise.all(['1', '1', '2'].map((id) => open(`https://docs.example/${id}`)));
    expect(twin).toBe(first);
    // Records are keyed by address alone, so another token still finds the same window.
    expect(await open('https://docs.example/1', 'sign-in-by-nerlo')).toBe(first);

    first?.parent.setBounds({ x: 1, y: 1, width: 1000, height: 700 });
    first?.parent.close();
    expect([first, other].map((record) => record?.content.view.contents.isDestroyed)).toEqual([true, false]);
    const next = await open('https://docs.example/1');
    // The size is remembered but the position is not: the new window is centred again instead of
    // opening at 1, 1.
    expect(next.parent.bounds()).toEqual({ x: 460, y: 170, width: 1000, height: 700 });
  });

  test('does not come forward again when its page is there at last', async () => {
    const { host, runtime, open } = await start();
    const load = createDeferred();
    // Holds back the outside page while the navigation bar loads at once.
    runtime.loadPage = (url) => (url.includes('docs') ? load : undefined);
    const { parent } = (await open('https://docs.example/1')) ?? {};
    expect(parent?.state.isFocused).toBe(true);
    host.main.focus();
    load.resolve();
    await settle();
    // The late view is attached, yet the focus stays with the main window.
    expect([(parent as MemoryWindow).views.length, parent?.state.isFocused]).toEqual([1, false]);
  });

  test('shows after 3 s when its bar does not come, and stays when its address fails', async () => {
    const { host, runtime, open } = await start();
    // Switched on after the host has started, so the fake clock governs just the opening.
    vi.useFakeTimers();
    runtime.loadPage = (url) => (url.includes('docs') ? Promise.reject(new Error('refused')) : never());
    const opened = open('https://docs.example/link/SECRET');
    // The bar never paints, so the 3000 ms timer wins the race and brings the window forward.
    await vi.advanceTimersByTimeAsync(3000);
    expect((await opened).parent.state.isVisible).toBe(true);
    expect(host.log()).toContain('[error] External URL load failed [net::ERR_FAILED]: refused');
    // The address is passed to the logger, but this part of it must not appear in the log.
    expect(host.log()).not.toContain('SECRET');
  });

  // An empty address skips both the web address check and showContent, so no view is attached.
  test('shows the bar alone for an empty address', async () => {
    const parent = (await (await start()).open('')).parent as MemoryWindow;
    expect([parent.state.isVisible, parent.views]).toEqual([true, []]);
  });

  // The unknown token fails after the parent window has been built, which must then be destroyed;
  // the file address is refused before anything is built.
  test.each([
    ['https://docs.example', 'unknown', 'No external window wrapper found for token "unknown"'],
    ['file:///etc/passwd', 'external-window', 'web addresses only'],
  ])('for %s by %s fails and leaves no window behind', async (url, token, message) => {
    const { runtime, open } = await start();
    await expect(open(url, token)).rejects.toThrow(message);
    // The main window alone.
    expect(runtime.windows.all()).toHaveLength(1);
  });
});
