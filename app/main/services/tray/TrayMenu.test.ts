/*
 * Drives the tray through a test host and checks which menu items are on offer, how the window
 * answers and what reaches the page. Each test starts its own host through startTray, acts by menu
 * choices, icon clicks, window calls or page messages, and reads the state back.
 */
import { expect, test } from 'vitest';
import { LANGUAGES } from '../../../shared/records';
import { type HostOptions, sentTo, settle, startHost } from '../../testing/startHost';

async function startTray(options?: HostOptions) {
  const host = await startHost({ settings: { APP_LANGUAGE: LANGUAGES[1] }, ...options });
  const [tray] = host.runtime.desktop.trays;
  if (!tray) throw new Error('There is no tray');
  // Reads the menu afresh at each call. An item without a visible field counts as offered, as Exit
  // does.
  const offered = () =>
    tray.menu.filter(({ visible }) => visible !== false).map(({ label, checked }) => (checked ? `✓ ${label}` : label));
  return { host, tray, offered };
}

test('offers to collapse a window in sight and to show any other; Exit quits', async () => {
  const { host, tray, offered } = await startTray();
  const { main } = host;
  expect([tray.toolTip, offered()]).toEqual(['Nerlo-Cordo', ['Collapse', 'Exit']]);

  // Each round ends by choosing Show, so the next way of putting the window away starts from a
  // visible one.
  for (const putAway of [() => tray.choose('Collapse'), () => main.minimize(), () => main.close()]) {
    putAway();
    expect(offered()).toEqual(['Show', 'Exit']);
    tray.choose('Show');
    expect([main.state.isVisible, main.state.isMinimized, offered()]).toEqual([true, false, ['Collapse', 'Exit']]);
  }
  tray.choose('Exit');
  expect(host.runtime.app.hasQuit).toBe(true);
});

test('during a call the window stays in the task bar, however it is put away, and the tray brings it back', async () => {
  const { host, tray } = await startTray({ platform: 'win32' });
  const { main, page } = host;
  const sight = () => [main.state.isVisible, main.state.isMinimized];
  page.send('conference-under-way', true);
  for (const putAway of [() => main.close(), () => tray.choose('Collapse'), () => tray.emit('click')]) {
    putAway();
    main.close();
    // The extra close meets a window that is already minimized, and must not hide it during the
    // call.
    expect(sight()).toEqual([true, true]);
    tray.emit('click');
    expect(sight()).toEqual([true, false]);
  }
  main.close();
  page.send('conference-under-way', false);
  // The end of the call alone does not hide the minimized window.
  expect(sight()).toEqual([true, true]);

  // A page that is loaded again has left its call without a word.
  page.send('conference-under-way', true);
  // No message reports the end of this call, so only the reload can make the later close hide the
  // window.
  main.contents.reload();
  await settle();
  main.show();
  main.close();
  expect(sight()).toEqual([false, false]);
});

test('"Do not disturb" is there while signed in, and its mark follows the page, not the click', async () => {
  const { host, tray, offered } = await startTray();
  host.page.send('ipc-user-logged-in');
  tray.choose('Do not disturb');
  expect(offered()).toEqual(['Collapse', 'Do not disturb', 'Exit']);

  host.page.send('set-do-not-disturb', true);
  expect(offered()).toContain('✓ Do not disturb');
  tray.choose('Do not disturb');
  // The first click asks for true, as the mark was off; once the page has reported true, the
  // second asks for false.
  expect(sentTo(host.main, 'toggle-do-not-disturb')).toEqual([[true], [false]]);

  host.page.send('ipc-user-logged-out');
  expect(offered()).toEqual(['Collapse', 'Exit']);
});

test.each([
  ['win32', [false, true]],
  ['linux', [true, true]],
] as const)('on %s, two clicks on the icon leave the window visible: %j', async (platform, expected) => {
  const { host, tray } = await startTray({ platform });
  // On win32 the first click puts the visible window away and the second shows it. On linux the
  // icon has no click handler, so nothing changes.
  const isVisibleAfterClick = () => {
    tray.emit('click');
    return host.main.state.isVisible;
  };
  expect([isVisibleAfterClick(), isVisibleAfterClick()]).toEqual(expected);
});
