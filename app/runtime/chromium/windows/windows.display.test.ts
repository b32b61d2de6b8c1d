import { expect, onTestFinished, test, vi } from 'vitest';
import { nextEvent } from '../../common/Emitter';
import { COLOR, MAIN_BOUNDS, stageOnDisplay } from '../../testing/displayTrial';
import { answerWith, startWebServer } from '../../testing/webServer';
import { imageOf } from '../pixels';
import type { X11Surface } from './x11/X11Surface';
import { EVENT_MASK, words } from './x11/XConnection';

const stage = stageOnDisplay();
const { showMain, sees } = stage;
const AT_ONCE = { timeout: 1500 };
const fieldText = () => document.querySelector('input')?.value;

test('a window is frameless, hides, and comes back where it was', async () => {
  const window = await showMain();
  await sees(100, 100, COLOR.bar);
  await sees(100, 99, COLOR.desk);
  await sees(799, 599, COLOR.page);

  window.hide();
  await sees(400, 400, COLOR.desk);
  await expect.poll(() => window.contents.call(() => document.hidden)).toBe(true);
  await expect.poll(stage.user.windowTitles).toEqual([]);

  window.show();
  window.hide();
  window.show();
  await sees(100, 100, COLOR.bar);
  await expect.poll(() => window.state.isFocused).toBe(true);
  expect(window.bounds()).toEqual(MAIN_BOUNDS);
});

test('a hidden window rests after a while, but one that is still being filled goes on painting', async () => {
  const open = (paintsUntilShown: boolean) => stage.trial.open('main.html', { frame: false, paintsUntilShown });
  const filled = await open(true);
  const resting = await open(false);
  await expect.poll(() => resting.contents.call(() => document.hidden)).toBe(true);

  expect(await filled.contents.call(() => document.hidden)).toBe(false);
  await filled.contents.call(() => new Promise((resolve) => requestAnimationFrame(() => resolve(undefined))));
});

test('a window on top stays above the one that has the focus, also after it was hidden', async () => {
  const top = await stage.trial.open('red.html', {
    frame: false,
    alwaysOnTop: true,
    bounds: { x: 600, y: 400, width: 300, height: 300 },
  });
  top.show();
  top.hide();
  top.show();
  await expect.poll(() => top.state.isFocused).toBe(true);

  await showMain();

  await sees(500, 500, COLOR.page);
  await sees(700, 500, COLOR.red);
  await expect.poll(() => top.state.isFocused).toBe(false);
});

test.each([
  ['new', undefined],
  ['hidden', 'hide'],
  ['minimised', 'minimize'],
] as const)('a %s window that nobody has asked for shows in front, and the user writes on', async (_, putAway) => {
  const bounds = { x: 600, y: 400, width: 300, height: 300 };
  const unasked = await stage.trial.open('red.html', { frame: false, title: 'Unasked', bounds, alwaysOnTop: true });
  const hasKeyboard = (isSo: boolean) => expect.poll(() => unasked.state.isFocused).toBe(isSo);
  if (putAway) {
    unasked.show();
    await hasKeyboard(true);
    unasked[putAway]();
  }
  const main = await showMain();
  await stage.user.does('mousemove 150 145 click 1');

  const writing = stage.user.does('type --delay 40 we_meet_at_ten');
  unasked.showAside();
  await sees(700, 500, COLOR.red);
  await writing;
  await expect.poll(() => main.contents.call(fieldText)).toBe('we_meet_at_ten');
  expect(unasked.state).toMatchObject({ isVisible: true, isMinimized: false, isFocused: false });

  await stage.user.does('key alt+Tab');
  await hasKeyboard(true);
  main.show();
  await hasKeyboard(false);
  await stage.user.does('mousemove 700 500 click 1');
  await hasKeyboard(true);
  unasked.hide();
  await hasKeyboard(false);
  unasked.show();
  await hasKeyboard(true);
});

test.each([true, false])(
  'an unasked window that was buried comes forward without the keyboard (manager restacks: %s)',
  async (canRestack) => {
    const { x } = stage.user;
    const wishes = await x.numbers(x.root, '_NET_SUPPORTED');
    const tell = (supported: number[]) => x.setProperty(x.root, '_NET_SUPPORTED', 'ATOM', words(...supported));
    onTestFinished(() => tell(wishes));
    if (!canRestack) tell(wishes.filter((wish) => wish !== x.atoms._NET_RESTACK_WINDOW));
    const bounds = { x: 600, y: 400, width: 300, height: 300 };
    const unasked = await stage.trial.open('red.html', { frame: false, bounds });
    unasked.showAside();
    await sees(700, 500, COLOR.red);
    const main = await showMain();
    await sees(700, 500, COLOR.page);

    unasked.showAside();
    await sees(700, 500, COLOR.red);
    expect([main.state.isFocused, unasked.state.isFocused]).toEqual([true, false]);
  },
);

test('a window comes into reach when the room for it shrinks, be it shown or not', async () => {
  const window = await showMain({ bounds: { ...MAIN_BOUNDS, x: 700 } });
  const hidden = await stage.trial.open('red.html', { frame: false, bounds: { ...MAIN_BOUNDS, x: 700, y: 200 } });
  const { x } = stage.user;
  const area = await x.numbers(x.root, '_NET_WORKAREA');
  const setArea = (...numbers: number[]) => x.setProperty(x.root, '_NET_WORKAREA', 'CARDINAL', words(...numbers));
  onTestFinished(async () => {
    setArea(...area);
    await expect.poll(() => stage.trial.runtime.displays.primary().workArea.width).toBe(area[2]);
  });

  setArea(0, 0, 840, 900);
  await expect.poll(() => window.bounds()).toEqual({ ...MAIN_BOUNDS, x: 140 });
  hidden.show();
  await expect.poll(() => hidden.bounds()).toEqual({ ...MAIN_BOUNDS, x: 140, y: 200 });
});

test('maximised before it is shown, minimised and restored, a window keeps its normal place', async () => {
  const window = await stage.trial.open('main.html', { frame: false, bounds: MAIN_BOUNDS });
  window.maximize();
  window.show();
  await sees(5, 5, COLOR.bar);
  await expect.poll(() => window.bounds()).toEqual(stage.trial.runtime.displays.primary().workArea);

  window.minimize();
  await sees(5, 5, COLOR.desk);
  window.restore();
  await sees(5, 5, COLOR.bar);
  // As fast as a hand: of two presses within a few milliseconds the window manager may lose one.
  await stage.user.does('mousemove 300 10 click --repeat 2 --delay 100 1');

  await expect.poll(() => window.bounds()).toEqual(MAIN_BOUNDS);
  expect(window.state).toMatchObject({ isMaximized: false, isMinimized: false });
});

test.each([100, 125])('the user drags a window by its title bar, with its page at %i %%', async (percent) => {
  const window = await showMain();
  await sees(400, 110, COLOR.bar);
  const zoom = () => window.contents.call(() => devicePixelRatio);
  if (percent > 100) await stage.user.does('key ctrl+plus key ctrl+plus');
  await expect.poll(zoom).toBe(percent / 100);

  await Promise.all([nextEvent(window.contents.agent, 'drag'), stage.user.does('mousemove 200 110 mousedown 1')]);
  await stage.user.does('mousemove 250 140');
  await expect.poll(() => window.bounds()).toEqual({ ...MAIN_BOUNDS, x: 150, y: 130 });

  // The engine remembers it for all pages.
  await stage.user.does('mouseup 1 key ctrl+0');
  await expect.poll(zoom).toBe(1);
});

test('the user resizes a frameless window by its edge', async () => {
  const window = await showMain();
  await stage.user.does('mousemove 798 400 mousedown 1');

  // The manager follows only the moves that come after it has taken the pointer.
  const pull = () => stage.user.does('mousemove 847 400 mousemove 848 400').then(() => window.bounds().width);
  await expect.poll(pull).toBe(750);
});

test('an outside page sits in a rectangle of a window, takes the keyboard, and outlives the window', async () => {
  const site = await startWebServer(answerWith(`<body style="margin: 0; background: ${COLOR.green}"><input>`));
  onTestFinished(site.close);
  const window = await showMain();
  const view = await stage.trial.runtime.windows.createView({ partition: 'persist:site' });
  onTestFinished(() => view.destroy());
  await view.contents.load(site.url);

  window.attach(view, { x: 300, y: 100, width: 300, height: 200 });
  await sees(699, 399, COLOR.green);
  await sees(700, 400, COLOR.page);
  expect(await stage.user.windowTitles()).toEqual(['Main']);

  for (const [contents, place] of [
    [view.contents, '420 210'],
    [window.contents, '150 145'],
  ] as const) {
    await stage.user.does(`mousemove ${place} click 1 mousemove 5 800`);
    await expect.poll(() => contents.call(() => document.hasFocus() && document.activeElement?.tagName)).toBe('INPUT');
    await stage.user.does('type hi');
    await expect.poll(() => contents.call(fieldText)).toBe('hi');
  }

  window.destroy();
  (await showMain()).attach(view, { x: 0, y: 300, width: 100, height: 100 });
  await sees(150, 450, COLOR.green);
});

test('a view never lies on the desktop itself, and keeps the keyboard that the window around it is given', async () => {
  const { x } = stage.user;
  const onDesktop: number[] = [];
  onTestFinished(x.on('mapped', (id) => void onDesktop.push(id)));
  x.tell('ChangeWindowAttributes', x.root, { eventMask: EVENT_MASK.substructure });
  const window = await showMain();
  const [id = 0] = await x.numbers(x.root, '_NET_CLIENT_LIST');
  const { x: host } = (window.surface as X11Surface).window;
  // As if the host had been busy while the browser showed its first window: not the tiny one in which a view waits.
  const off = host.on('created', (created, { width }) => {
    if (width === 1) return;
    off();
    host.tell('ChangeWindowAttributes', created, { overrideRedirect: 1 });
    host.tell('MapWindow', created);
  });
  const view = await stage.trial.runtime.windows.createView();
  onTestFinished(() => view.destroy());
  const keyboardOwner = async () => (await x.ask<{ focus: number }>('GetInputFocus')).focus;

  window.attach(view, { x: 300, y: 100, width: 300, height: 200 });
  view.focus();
  await expect.poll(keyboardOwner).not.toBe(id);
  expect(onDesktop).not.toContain(await keyboardOwner());

  x.tell('SetInputFocus', id, 0);
  await expect.poll(keyboardOwner, AT_ONCE).not.toBe(id);
});

test('a minimised window comes back at once where the manager has kept it mapped', async () => {
  const window = await showMain();
  const { x } = stage.user;
  const [id = 0] = await x.numbers(x.root, '_NET_CLIENT_LIST');
  await showMain({ title: 'Above' });
  const MINIMIZED = 3;
  x.setProperty(id, 'WM_STATE', 'WM_STATE', words(MINIMIZED, 0));

  window.show();
  await expect.poll(() => x.numbers(x.root, '_NET_ACTIVE_WINDOW'), AT_ONCE).toEqual([id]);
});

test('a page can fill the screen, and its window comes back where it was', async () => {
  const window = await showMain();
  await window.contents.call(() => {
    const { documentElement } = document;
    const toggle = () => (document.fullscreenElement ? document.exitFullscreen() : documentElement.requestFullscreen());
    documentElement.addEventListener('click', toggle);
  });

  const screen = stage.trial.runtime.displays.primary().bounds;
  const click = () => stage.user.does('mousemove 400 300 click 1');
  const leaves = [click, () => stage.user.does('key Escape'), async () => window.contents.reload()];
  for (const leave of leaves) {
    await click();
    await expect.poll(() => window.bounds()).toEqual(screen);
    await expect.poll(() => window.contents.call(() => innerWidth)).toBe(screen.width);
    await leave();
    await expect.poll(() => window.bounds()).toEqual(MAIN_BOUNDS);
    await expect.poll(() => window.contents.call(() => innerWidth)).toBe(MAIN_BOUNDS.width);
  }
});

test('neither the address of the link under the pointer nor word of what the host fetches covers the page', async () => {
  const { contents } = await showMain();
  const site = await startWebServer(answerWith('Figures'));
  onTestFinished(site.close);
  await contents.call((color) => {
    const style = `position: fixed; inset: 100px 0 0 300px; background: ${color}`;
    document.body.insertAdjacentHTML(
      'beforeend',
      `<a href="https://example.org/" title="Tip" style="${style}">Link</a>`,
    );
  }, COLOR.green);
  // A window may show before its page has been painted anew.
  await sees(500, 300, COLOR.green);
  const areaAt = async (x: number, y: number) =>
    (await stage.user.x.picture(stage.user.x.root, { x, y, width: 60, height: 30 })).data;
  const [tip, word] = [await areaAt(500, 300), await areaAt(300, 155)];
  await (await contents.session.fetch(site.url)).text();

  // The tip comes well after the address and the word would.
  await stage.user.does('mousemove 498 298 mousemove 500 300');
  await expect.poll(async () => tip.equals(await areaAt(500, 300))).toBe(false);
  expect(word.equals(await areaAt(300, 155))).toBe(true);
  await sees(105, 590, COLOR.page);
});

test('title, icon and class stay those of the application over a reload', async () => {
  const icon = await imageOf({ width: 1, height: 1, data: Buffer.of(0x11, 0x22, 0x33, 0xff) });
  const { contents } = await showMain({ icon });
  const { x } = stage.user;
  const [id = 0] = await x.numbers(x.root, '_NET_CLIENT_LIST');

  contents.reload();
  await nextEvent(contents, 'loaded');

  await expect.poll(stage.user.windowTitles).toEqual(['Main']);
  await expect.poll(() => x.numbers(id, '_NET_WM_ICON')).toEqual([1, 1, 0xff112233]);
  expect(String(await x.property(id, 'WM_CLASS'))).toContain(stage.trial.runtime.app.name);
});

test("the host's shortcuts work, and the browser's own do not", async () => {
  const window = await showMain();
  const [onClosing, onShortcut] = [vi.fn(), vi.fn()];
  window.on('closing', onClosing);
  window.contents.onShortcut('CommandOrControl+F12', onShortcut);
  await window.contents.call(() => addEventListener('keydown', (event) => event.stopPropagation(), true));

  await stage.user.does('key ctrl+w ctrl+n ctrl+t ctrl+p F12 ctrl+shift+i ctrl+F12');

  await expect.poll(() => onShortcut.mock.calls).toHaveLength(1);
  expect(await stage.user.windowTitles()).toEqual(['Main']);
  expect(onClosing).not.toHaveBeenCalled();
});

test('the context menu cuts and pastes in a field', async () => {
  const { contents } = await showMain();
  const labels = { cut: 'Cut', copy: 'Copy', paste: 'Paste', copyImage: '', inspect: '', learnSpelling: '' };
  contents.setContextMenu({ labels, canInspect: false });
  const usableItems = () =>
    [...(document.body.lastElementChild?.shadowRoot?.querySelectorAll('[aria-disabled=false]') ?? [])].map(
      (item) => item.textContent,
    );
  await stage.user.does('mousemove 110 145 click 1 type draft');
  await stage.user.does('key ctrl+a click 3');

  await expect.poll(() => contents.call(usableItems)).toEqual(['Cut', 'Copy', 'Paste']);
  await stage.user.does('key Down Return');
  await expect.poll(() => contents.call(fieldText)).toBe('');
  await stage.user.does('click 3');
  await expect.poll(() => contents.call(usableItems)).toEqual(['Paste']);
  await stage.user.does('mousemove 150 220 click 1');

  await expect.poll(() => contents.call(fieldText)).toBe('draft');
});

test('developer tools open in a window of their own and close again', async () => {
  const { devTools } = (await showMain()).contents;
  devTools.open();
  // They name the page only once they speak with it.
  await expect.poll(stage.user.windowTitles).toEqual(['Main', expect.stringMatching(/DevTools.*main.html/)]);
  devTools.close();
  await expect.poll(stage.user.windowTitles).toEqual(['Main']);
});

test.each(['hide', 'minimize'] as const)(
  '%s passes the keyboard on, and the page knows, until it is back',
  async (away) => {
    const behind = await stage.showMain({ title: 'Behind' });
    const window = await stage.showMain();
    const attention = () =>
      window.contents.call(() => [document.hidden, document.visibilityState, document.hasFocus()]);

    window[away]();
    await expect.poll(attention).toEqual([true, 'hidden', false]);
    await expect.poll(() => behind.contents.call(() => document.hasFocus())).toBe(true);

    window.show();
    await expect.poll(attention).toEqual([false, 'visible', true]);
  },
);

test('the page knows when its window lies on another desktop, and showing the window turns to that one', async () => {
  const window = await stage.showMain();
  const isHidden = () => window.contents.call(() => document.hidden);
  await stage.user.does('set_num_desktops 2');
  onTestFinished(async () => void (await stage.user.does('set_desktop 0 set_num_desktops 1')));

  for (const show of ['show', 'focus'] as const) {
    await stage.user.does('set_desktop 1');
    await expect.poll(isHidden).toBe(true);
    await stage.sees(400, 400, COLOR.desk);

    window[show]();
    await stage.sees(400, 400, COLOR.page);
    await expect.poll(isHidden).toBe(false);
    await expect.poll(() => window.state.isFocused).toBe(true);
  }
});

test('with a desktop to each screen, the page is in sight while the user works on the other screen', async () => {
  const { contents } = await stage.showMain();
  const { x } = stage.user;
  const tell = (present: number, secondScreen: number) => {
    x.setProperty(x.root, '_NET_DESKTOP_VIEWPORT', 'CARDINAL', words(0, 0, secondScreen, 0));
    x.setProperty(x.root, '_NET_CURRENT_DESKTOP', 'CARDINAL', words(present));
  };
  onTestFinished(() => tell(0, 0));

  tell(1, 0);
  await expect.poll(() => contents.call(() => document.hidden)).toBe(true);
  tell(1, 720);
  await expect.poll(() => contents.call(() => document.hidden)).toBe(false);
});
