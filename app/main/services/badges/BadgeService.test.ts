/*
 * Draws real badges in a running host and looks at the resulting pictures on the tray, the window
 * and the dock. Two kinds of check work together: expectIconsToRead compares icons with ones drawn
 * by the application's own strategy, which proves the text, while lookOf decodes the pixels, which
 * proves size and colours. Messages sent by the page are drawn asynchronously, so most results are
 * polled for.
 */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { PNG } from 'pngjs';
import { expect, test, vi } from 'vitest';
import { buildPictures } from '../../../../scripts/build/buildPictures';
import type { Image } from '../../../runtime/api';
import { TYPES } from '../../shell/container';
import { type HostOptions, TestHost } from '../../testing/startHost';
import { dataUrlOf } from '../pictures/dataUrlOf';
import { REGULAR_FONT_FILE } from '../pictures/pictureFiles';

const COUNTERS = { chatCount: 3, messageCount: 120 };
const [RED, WHITE, BLACK] = ['ff3b30ff', 'ffffffff', '000000ff'];

async function startBadges(options?: HostOptions) {
  const host = new TestHost(options);
  // The pictures and fonts have to be in the application folder before the host starts.
  await buildPictures(host.runtime.app.folder('app'));
  await host.start();
  const badges = host.container.get(TYPES.BadgeService);
  const { iconStrategy } = badges;
  // Looked up at each call, because the icon is replaced with every update; without a tray it is
  // undefined.
  const trayIcon = () => host.runtime.desktop.trays[0]?.icon;
  const urls = (...icons: (Image | undefined)[]) => icons.map((icon) => icon && dataUrlOf(icon));
  async function expectIconsToRead(text: string): Promise<void> {
    const expected = urls(
      await iconStrategy.createTrayIcon(text, badges.trayBadgeStyle),
      await iconStrategy.createTaskbarIcon(text, badges.taskbarBadgeStyle),
    );
    await expect.poll(() => urls(trayIcon(), host.main.icon)).toEqual(expected);
  }
  return { host, page: host.page, badges, trayIcon, expectIconsToRead };
}

/** The width, and the opaque colours. */
function lookOf(icon: Image | string | undefined): { size: number; colors: string[] } {
  const url = typeof icon === 'object' ? dataUrlOf(icon) : String(icon);
  const { width, data } = PNG.sync.read(Buffer.from(url.split(',')[1] ?? '', 'base64'));
  // Each pixel is four bytes, red, green, blue and alpha, and so eight hex digits.
  const colors = new Set(data.toString('hex').match(/.{8}/g));
  // Keeps alpha 255 only, which leaves out the half-transparent pixels at smoothed edges.
  return { size: width, colors: [...colors].filter((color) => color.endsWith('ff')) };
}

// The counts stop at 99: 120 messages read "99+", while exactly 99 are still shown as they are. A
// negative count leaves no badge.
test.each([
  ['unread-messages', COUNTERS, '99+'],
  ['unread-chats', COUNTERS, '3'],
  ['unread-messages', { chatCount: 1, messageCount: 99 }, '99'],
  ['unread-messages', { chatCount: 1, messageCount: -1 }, ''],
])('counting %s, %j reads "%s" on tray and window', async (type, counters, text) => {
  const { page, expectIconsToRead } = await startBadges();
  expect(page.sendSync('ipc-set-badge-info-type', { type })).toBe(type);
  page.send('ipc-update-badge-count', counters);
  await expectIconsToRead(text);
});

test('the badge is white on red, and a sign-out right behind the very first count leaves none', async () => {
  const { host, page, badges, trayIcon, expectIconsToRead } = await startBadges();
  // Makes sure that nothing has been drawn with a badge yet, so the count below also has to wait
  // for the converter to be set up.
  expect(host.container.get(TYPES.ImageConvertService).isInitialized).toBe(false);
  page.send('ipc-update-badge-count', COUNTERS);
  // Lets callbacks that are already queued run between the two messages.
  await Promise.resolve();
  page.send('ipc-user-logged-out');
  // Drawing one more badge gives the first count time to finish; without this wait, the check
  // could pass before a late badge appeared.
  await badges.iconStrategy.createTrayIcon('1', badges.trayBadgeStyle);
  await expectIconsToRead('');
  expect(lookOf(trayIcon()).colors).not.toContain(RED);

  page.send('ipc-update-badge-count', COUNTERS);
  await expectIconsToRead('99+');
  const colors = expect.arrayContaining([RED, WHITE]);
  expect([trayIcon(), host.main.icon].map(lookOf)).toEqual([
    { size: 64, colors },
    { size: 256, colors },
  ]);
});

test('a new style is stored and drawn; at full size the logo gives way to the badge', async () => {
  const { host, page, trayIcon } = await startBadges();
  const style = { badgeSize: 1, position: 'center' };
  const plain = trayIcon();
  // No count has arrived yet, so the new style leaves the picture as it was.
  expect(await page.invoke('ipc-update-tray-badge-style', { style })).toBe(plain && dataUrlOf(plain));

  page.send('ipc-update-badge-count', COUNTERS);
  const { colors } = lookOf(String(await page.invoke('ipc-update-taskbar-badge-style', { style })));
  // Red and white, and the blends between them, all have a full red channel. An opaque colour
  // without it cannot come from the badge.
  expect(colors.filter((color) => !color.startsWith('ff'))).toEqual([]);
  expect(host.savedSettings()).toMatchObject({ APP_TRAY_BADGE_STYLE: style, APP_TASKBAR_BADGE_STYLE: style });
  expect(await page.invoke('ipc-get-default-tray-badge-style')).toEqual({ badgeSize: 0.8, position: 'right-bottom' });
});

test('previews show three counts and change nothing', async () => {
  const { page, badges, expectIconsToRead } = await startBadges();
  // The first request names no style and gets the stored one; the second brings its own.
  const [stored, given] = (await Promise.all([
    page.invoke('ipc-get-tray-preview', {}),
    page.invoke('ipc-get-taskbar-preview', { style: { badgeSize: 0.4, position: 'left-top' } }),
  ])) as [string[], string[]];
  // Two styles with three counts make six pictures. The set drops equal ones, so a length of six
  // proves that they all differ, and each is 45 pixels wide.
  expect([...new Set([...stored, ...given])].map((url) => lookOf(url).size)).toEqual(Array(6).fill(45));
  expect(stored[2]).toBe(dataUrlOf(await badges.iconStrategy.createTrayIcon('99+', badges.trayBadgeStyle, 45)));
  // Still the default and not the style given for the preview.
  expect(page.sendSync('ipc-get-get-taskbar-badge-style')).toEqual({ badgeSize: 0.75, position: 'right-top' });
  await expectIconsToRead('');
});

test('on macOS the tray icon is black and at the scale of the display, and the dock gets the text', async () => {
  const { host, page, trayIcon } = await startBadges({ platform: 'darwin' });
  // 44 pixels at a scale of 2 are 22 points.
  expect([lookOf(trayIcon()), trayIcon()?.scaleFactor]).toEqual([{ size: 44, colors: [BLACK] }, 2]);
  expect(page.sendSync('ipc-get-get-taskbar-badge-style')).toBeNull();

  host.runtime.screens = host.runtime.screens.map((screen) => ({ ...screen, scaleFactor: 3 }));
  page.send('ipc-update-badge-count', COUNTERS);
  // The same 22 points at the new scale of 3 make 66 pixels, so the scale is taken when the icon
  // is drawn, not once at the start.
  await expect.poll(() => lookOf(trayIcon()).size).toBe(66);
  expect(host.runtime.app.dockBadge).toBe('99+');
  page.send('ipc-user-logged-out');
  await expect.poll(() => host.runtime.app.dockBadge).toBe('');
});

test('without a tray, one line is logged and the window keeps its badge', async () => {
  const host = new TestHost();
  await buildPictures(host.runtime.app.folder('app'));
  // Set before the start, during which the tray is asked for.
  vi.spyOn(host.runtime, 'createTray').mockRejectedValue(new Error('This desktop has no tray'));
  await host.start();
  host.page.send('ipc-update-badge-count', COUNTERS);
  await expect.poll(() => lookOf(host.main.icon).colors).toContain(RED);
  // Collects every warning and error of the whole run, so a second complaint during the update
  // would fail here.
  expect(host.log().match(/\[(warn|error)\].*/g)).toEqual(['[warn] This desktop has no tray']);
});

test('a missing font fails that update, and the next one tries again', async () => {
  const { host, page, expectIconsToRead } = await startBadges();
  const appFolder = host.runtime.app.folder('app');
  // Removed after the start and still missed, because the font is first read when a badge is
  // drawn.
  rmSync(join(appFolder, REGULAR_FONT_FILE));
  page.send('ipc-update-badge-count', COUNTERS);
  await expect.poll(() => host.log()).toContain('The unread badge cannot be drawn');

  // Puts the font back. If the failure were remembered, the badge would stay away in spite of
  // this.
  await buildPictures(appFolder);
  page.send('ipc-update-badge-count', COUNTERS);
  await expectIconsToRead('99+');
});
