// The rules in "common" hold for every form; this one shows them without an engine.
import { expect, test, vi } from 'vitest';
import type { Rect } from '../api';
import { createMemoryRuntime } from '.';

test('a window that refuses to close stops the quit, and a later quit still works', async () => {
  const { app, windows } = createMemoryRuntime();
  const onAllClosed = vi.fn();
  app.on('allWindowsClosed', onAllClosed);
  // `on` returns the function that takes the listener off again, which is how the window later
  // stops refusing.
  const stopRefusing = (await windows.create()).on('closing', (request) => request.refuse());

  // A refused quit still resolves; that it came to nothing shows in `hasQuit` and in the window
  // that is left.
  await app.quit();
  expect([app.hasQuit, windows.all().length]).toEqual([false, 1]);

  stopRefusing();
  await app.quit();
  expect(app.hasQuit).toBe(true);
  // Windows closed by a quit don't count as "all windows closed". A host that quits on that event
  // would otherwise be asked to quit a second time.
  expect(onAllClosed).not.toHaveBeenCalled();
});

test('a window takes its children with it, leaves its views alive, and then ignores commands', async () => {
  const { app, windows } = createMemoryRuntime();
  const heard: string[] = [];
  const parent = await windows.create();
  const child = await windows.create({ parent });
  const view = await windows.createView();
  parent.attach(view, { x: 0, y: 0, width: 10, height: 10 });
  expect(windows.holding(view.contents)).toBe(parent);
  child.on('closed', () => heard.push('child'));
  parent.on('closed', () => heard.push('parent'));
  app.on('allWindowsClosed', () => heard.push('all'));

  parent.close();
  // The window is closing or gone by now, so this must neither throw nor make it visible again.
  parent.show();

  // Polled, since the events may come after `close` has returned. The order matters: the child
  // goes before its parent, and the application hears of it last.
  await expect.poll(() => heard).toEqual(['child', 'parent', 'all']);
  expect([parent.state.isVisible, view.contents.isDestroyed]).toEqual([false, false]);
});

// The expected places follow from the work areas. Without a place, 920 x 640 is centred on 1920 x
// 1040: (1920 - 920) / 2 = 500 and (1040 - 640) / 2 = 200. From the display that is gone, the
// window moves to the far corner of the second one: 1920 + 1000 - 920 = 2000 and 900 - 640 = 260.
// A window that spans both displays stays where it was asked to be.
test.each<[string, Partial<Rect>, Partial<Rect>]>([
  ['without a place', { width: 920, height: 640 }, { x: 500, y: 200 }],
  ['partly off the screen', { x: -300, y: 10 }, { x: 0, y: 10 }],
  ['across two displays', { x: 1700, y: 10 }, { x: 1700, y: 10 }],
  ['on a display that is gone', { x: 4000, y: 700, width: 920, height: 640 }, { x: 2000, y: 260 }],
  [
    'larger than its display',
    { x: 2000, y: 10, width: 1920, height: 1080 },
    { x: 1920, y: 0, width: 1000, height: 900 },
  ],
  ['too small', { width: 10, height: 10 }, { width: 400, height: 300 }],
])('a window %s opens where it can be used', async (_, bounds, expected) => {
  const runtime = createMemoryRuntime();
  const area = { x: 1920, y: 0, width: 1000, height: 900 };
  // Joins the first display without a gap, at x = 1920. It has to be there before the window is
  // created, since the bounds are settled then.
  runtime.screens.push({ id: 2, bounds: area, workArea: area, scaleFactor: 1 });
  const window = await runtime.windows.create({ bounds, minSize: { width: 400, height: 300 } });
  // Only the fields named in the table are compared, so a row can leave out the size.
  expect(window.bounds()).toMatchObject(expected);
});

// "CmdOrCtrl" means Command on macOS and Control elsewhere, and the case of the letter doesn't
// matter. Of the three presses just the second may click: the first has the wrong modifier, and
// the third comes after the menu was taken away.
test.each([
  ['linux', 'Control+q', 'Meta+Q'],
  ['darwin', 'Command+q', 'Ctrl+Q'],
] as const)('on %s a menu answers %s, as long as it is the menu', async (platform, own, other) => {
  const window = await createMemoryRuntime({ platform }).windows.create();
  const click = vi.fn();
  window.setMenu([{ label: 'File', submenu: [{ accelerator: 'CmdOrCtrl+Q', click }] }]);

  window.contents.pressShortcut(other);
  window.contents.pressShortcut(own);
  window.setMenu([]);
  window.contents.pressShortcut(own);

  expect(click).toHaveBeenCalledOnce();
});

// One page is older than the menu and one is younger, so the keys have to reach both those that
// exist and those that come later.
test('the keys of a menu reach every page, and F10 opens it in its own window', async () => {
  const { windows } = createMemoryRuntime();
  const early = await windows.createView();
  const window = await windows.create();
  const click = vi.fn();
  window.setMenu([{ label: 'File', submenu: [{ accelerator: 'Ctrl+Q', click }] }]);
  const late = await windows.create();

  for (const { contents } of [early, late]) {
    contents.pressShortcut('Ctrl+Q');
    contents.pressShortcut('F10');
  }
  window.contents.pressShortcut('F10');
  // Two clicks come from the two other pages. F10 was pressed three times but is noted twice: the
  // window's own press isn't passed on to itself.
  expect([click.mock.calls.length, window.contents.pressedKeys, window.state.isFocused]).toEqual([
    2,
    ['F10', 'F10'],
    true,
  ]);

  // With the window its menu goes too, and the other pages must stop listening for its keys.
  window.destroy();
  expect(late.contents.chords).toEqual([]);
});

test.each(['file:///etc/passwd', 'smb://host/share', '--help'])('does not hand "%s" to the system', async (address) => {
  const { app, desktop } = createMemoryRuntime();
  await expect(app.openAddress(address)).rejects.toThrow();
  // The refusal has to come before the desktop is reached; an error after the address was handed
  // over would be too late.
  expect(desktop.opened).toEqual([]);
});
