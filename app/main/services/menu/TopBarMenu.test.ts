/*
 * Tests the application menu from outside: a started host with a scripted desktop, where items are
 * chosen by their labels and keys are pressed. The checks read what the user or the page would
 * notice, such as the installed menu, message boxes, stored settings and whether the app has quit.
 * `startMenu` gives each test a host of its own and answers the boxes and the page's part of the
 * conversation.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { LANGUAGES } from '../../../shared/records';
import { TYPES } from '../../shell/container';
import { chooseInMenu, type HostOptions, sentTo, settle, startHost } from '../../testing/startHost';

const DEBUG_ITEM = 'Recording debug information for support';

const WARNING = '2 messages have not been sent.';

// Restored after every test, so that fake timers do not leak into the next one if a check fails
// halfway.
afterEach(() => void vi.useRealTimers());

async function startMenu(options?: HostOptions) {
  // The tests name items by their English labels, hence the fixed language. Options come last, so
  // `settings` passed by a test would replace this object as a whole.
  const host = await startHost({ settings: { APP_LANGUAGE: LANGUAGES[1] }, ...options });
  const { dialogs } = host.runtime.desktop;
  return {
    host,
    app: host.runtime.app,
    dialogs,
    // A function, as the menu must be read again after each change; a menu that is not there
    // counts as empty.
    items: (index: number) => host.main.pageState.menu[index]?.submenu ?? [],
    /** The user answers every box with the button of that label. */
    async choose(menu: string, item: string, answer = 'Yes'): Promise<void> {
      // Set before the item is chosen, since the box may open at once. A label that the box lacks
      // gives -1, which is raised to 0, the first button.
      dialogs.script.message = ({ buttons }) => Math.max(buttons.indexOf(answer), 0);
      chooseInMenu(host, menu, item);
      // Plays the page, which is asked for its warning before the box can open. It replies only
      // when a question was sent.
      if (sentTo(host.main, 'ipc-ask-reset-warning').length > 0) host.page.send('ipc-reset-warning', WARNING);
      await settle();
    },
  };
}

test.each([
  ['linux', 'File'],
  ['darwin', 'Nerlo-Cordo'],
] as const)('on %s the bar begins with %s, and every label is a text', async (platform, first) => {
  const { menu } = (await startMenu({ platform })).host.main.pageState;
  expect(menu.map(({ label }) => label)).toEqual([first, 'Edit', 'Language', 'Support']);
  // Translation keys begin with a small letter, such as "menu-edit", so a label that does too was
  // probably never translated.
  expect(menu.flatMap(({ submenu = [] }) => submenu).filter(({ label }) => /^[a-z]/.test(label))).toEqual([]);
});

test('Exit and the log folder have their keys; those of Edit stay with the page', async () => {
  const { host, app, choose } = await startMenu();
  const { contents } = host.main;
  await choose('Edit', 'Select all');
  expect(contents.edits).toEqual(['selectAll']);
  // The menu shows these keys beside its items, but the window must not register them as shortcuts
  // of its own.
  expect(contents.chords.filter((chord) => /\+[ZXCVA]$/.test(chord))).toEqual([]);

  contents.pressShortcut('Ctrl+Shift+F12');
  expect(host.runtime.desktop.opened).toEqual([app.folder('logs')]);
  contents.pressShortcut('Ctrl+Q');
  expect(app.hasQuit).toBe(true);
});

test.each([
  ['File', 'About', 'about.html'],
  ['File', 'List of changes', 'release-notes.html'],
  ['Support', 'Media devices troubleshooting', 'media-troubleshooting.html'],
])('%s, "%s" shows %s', async (menu, item, page) => {
  const { host, choose } = await startMenu();
  // The content is given here, so that no file on disk decides whether the window shows.
  vi.spyOn(host.container.get(TYPES.FileService), 'readFile').mockResolvedValue(Buffer.from('Notes'));
  await choose(menu, item);
  await expect.poll(() => host.runtime.windowShowing(page)?.state.isVisible).toBe(true);
});

test('at most one update command shows, and none before the first answer', async () => {
  const { host, items } = await startMenu();
  const offered = () => items(0).flatMap(({ label }) => (/update/i.test(label) ? label : []));
  expect(offered()).toEqual([]);
  // The steps run in this order on one host, so each also shows that the item of the step before
  // has gone.
  for (const [event, expected] of [
    ['update-not-available', ['Check for updates']],
    ['check-update', []],
    ['update-available', ['Download update']],
    ['download-update', []],
    ['update-downloaded', ['Update']],
    ['do-update', []],
    ['error', ['Check for updates']],
  ] as const) {
    host.container.get(TYPES.Channels).emit(event);
    expect(offered(), event).toEqual(expected);
  }
});

test.each(['Log out of profile', 'Clear trusted certificates', 'Clear session data'])(
  '"%s" acts only on Yes, and relaunches in sight and without the link',
  async (item) => {
    const { app, choose } = await startMenu({ args: ['--hidden', 'nerlo-cordo://link?url=x', '--other'] });
    // The refusal comes first on the same host, so the later quit can only stem from the second
    // choice.
    await choose('File', item, 'No');
    expect(app.hasQuit).toBe(false);
    await choose('File', item);
    await expect.poll(() => app.hasQuit).toBe(true);
    expect(app.relaunchArgs).toEqual(['--other']);
  },
);

test('"Log out of profile" warns in the words of the page, which knows what has not been sent', async () => {
  const { dialogs, choose } = await startMenu();
  await choose('File', 'Log out of profile', 'No');
  await expect.poll(() => dialogs.messages).toMatchObject([{ title: 'Exit profile', detail: WARNING }]);
});

test.each([
  ['confirms', true],
  ['hangs', false],
])('"Clear session data" relaunches only after a signed-in page that %s has had its time', async (_, confirms) => {
  const { host, app, choose } = await startMenu();
  // Faked only after the host has started, and limited to these two functions; other timers stay
  // real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  host.page.send('ipc-user-logged-in');
  await choose('File', 'Clear session data');
  // One millisecond before the limit of 2000 the page has been asked once to log out, and the app
  // still runs.
  await vi.advanceTimersByTimeAsync(1999);
  expect([sentTo(host.main, 'ipc-logout').length, app.hasQuit]).toEqual([1, false]);

  if (confirms) host.page.send('ipc-user-logged-out');
  // A confirmation ends the wait without more time passing; the silent page needs the last
  // millisecond, 1999 + 1 = 2000.
  await vi.advanceTimersByTimeAsync(confirms ? 0 : 1);
  expect(app.hasQuit).toBe(true);
});

test('another language is stored and offers a restart; the mark stays with the running one', async () => {
  const { host, dialogs, choose, items } = await startMenu();
  // English is already running, so choosing it opens no box.
  await choose('Language', 'English');
  expect(dialogs.messages).toEqual([]);
  await choose('Language', 'Russian', 'No');
  expect(dialogs.messages).toMatchObject([{ message: 'Language will change after application restart' }]);
  // The choice is stored although the restart was refused.
  expect(host.savedSettings().APP_LANGUAGE).toEqual(LANGUAGES[0]);
  expect(items(2).map(({ checked }) => checked)).toEqual([false, true]);
});

test('debug mode is asked for before it starts, and its mark tells whether it runs', async () => {
  const { host, choose, items } = await startMenu();
  const states = [];
  // "No" leaves the mode off and "Yes" starts it; the third choice finds it running and switches
  // it off.
  for (const answer of ['No', 'Yes', 'OK']) {
    await choose('Support', DEBUG_ITEM, answer);
    // The debug item is the last of the Support menu. Its mark and the stored setting must agree
    // after each step.
    states.push([items(3).at(-1)?.checked, host.container.get(TYPES.PersistentStorage).get('APP_DEBUGGING_MODE')]);
  }
  expect(states).toEqual([
    [false, false],
    [true, true],
    [false, false],
  ]);
});
