/*
 * Runs the trial runtime against a session bus on which the tests themselves play the desktop's
 * services: notifications, tray panel and file portal. Each test offers a service with scripted
 * answers, uses the runtime as an application would, and checks both what reached the service and
 * what the runtime made of its answers and signals. The bus has to be started before a service is
 * offered, and one test does without any bus to see the failures.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nextEvent } from '../../common/Emitter';
import { type MenuLayout, offer, type Properties, startBus } from '../../testing/sessionBus';
import { createTrial, type Trial } from '../../testing/trialRuntime';
import { imageOf } from '../pixels';
import { BUS_ITSELF, type Bus, type Typed } from './Bus';
import { TRAY_ITEM, TRAY_WATCHER } from './BusTray';
import { PORTAL } from './dialogs/systemChoosers';
import { NOTIFICATIONS } from './notifications';
import { TRAY_MENU_INTERFACE, TRAY_MENU_PATH } from './TrayMenu';

/**
 * One opaque pixel as red, green, blue, alpha. All four bytes differ, so the tray test can tell
 * that they arrive as alpha, red, green, blue: ff 11 22 33.
 */
const icon = await imageOf({ width: 1, height: 1, data: Buffer.of(0x11, 0x22, 0x33, 0xff) });
let trial: Trial;

beforeEach(() => {
  trial = createTrial({ desktop: {} });
});
afterEach(() => {
  // The stubbed bus address must not reach the next test.
  vi.unstubAllEnvs();
  return trial.end();
});

test('without a bus, tray, notifications and secrets fail in a sentence instead of waiting', async () => {
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere');
  const { runtime } = trial;

  await expect(runtime.createTray(icon)).rejects.toThrow('This desktop has no tray');
  await expect(runtime.notify({ title: 'a', body: 'b' })).rejects.toThrow('This desktop shows no notifications');
  // No sentence is expected here, since the secrets don't go through Bus and its error texts.
  await expect(runtime.secrets.get('trial', 'key')).rejects.toThrow();
  expect(await runtime.encryption.prepare()).toBe(false);
});

test('a notification shows markup as text, and tells of clicks, buttons and its end', async () => {
  await startBus();
  // The 7 is the id given to the notification, by which the signals below refer to it.
  const shown = vi.fn((..._: unknown[]): Typed => ['u', 7]);
  const service = await offer(NOTIFICATIONS, { GetCapabilities: () => ['as', ['body-markup']], Notify: shown });
  const signal = (member: string, body: Typed) =>
    service.signal(NOTIFICATIONS.path, NOTIFICATIONS.interface, member, body);

  const notice = await trial.runtime.notify({ title: 'Saved', body: '<a href="x">a & b</a>', icon, actions: ['Open'] });
  const heard: unknown[] = [];
  notice.on('click', () => heard.push('click'));
  notice.on('action', (index) => heard.push(index));
  // Id 8 is somebody else's notification and must be ignored. For id 7, the key '0' is the index
  // of the action 'Open', and 'default' is a click on the notification itself.
  signal('ActionInvoked', ['us', 8, 'default']);
  signal('ActionInvoked', ['us', 7, '0']);
  signal('ActionInvoked', ['us', 7, 'default']);
  signal('NotificationClosed', ['uu', 7, 2]);
  // Signals from one connection arrive in order, so once the end is heard, the earlier ones have
  // been handled and no polling is needed.
  await nextEvent(notice, 'closed');

  // Arguments 3 to 5 are the title, the body and the actions, the last as a flat list of key and
  // label pairs.
  expect(shown.mock.lastCall?.slice(3, 6)).toEqual([
    'Saved',
    '&lt;a href="x"&gt;a &amp; b&lt;/a&gt;',
    ['default', '', '0', 'Open'],
  ]);
  expect(heard).toEqual([0, 'click']);

  await trial.runtime.notify({ title: 'Ben', body: 'Hello', clickLabel: 'Show' });
  expect(shown.mock.lastCall?.[5]).toEqual(['default', 'Show']);
});

test('the tray shows icon and menu to a panel, whose every click opens the menu, and comes back with a new panel', async () => {
  await startBus();
  const register = vi.fn((_name: string): Typed => ['']);
  const panel = await offer(TRAY_WATCHER, { RegisterStatusNotifierItem: register });
  const tray = await trial.runtime.createTray(icon);
  const onExit = vi.fn();
  tray.setMenu([
    { label: 'Gone', visible: false },
    { label: 'Quiet', type: 'checkbox', checked: true },
    { label: 'Exit', click: onExit },
  ]);
  // The tray registers with the name of its connection, and that is where the panel then finds the
  // item and its menu.
  const item = { ...TRAY_ITEM, destination: register.mock.lastCall?.[0] ?? '' };
  const menu = { ...item, path: TRAY_MENU_PATH, interface: TRAY_MENU_INTERFACE };

  const [properties] = await panel.call({ ...item, interface: 'org.freedesktop.DBus.Properties' }, 'GetAll', [
    's',
    item.interface,
  ]);
  expect((properties as Properties).IconPixmap?.value).toEqual([[1, 1, Buffer.of(0xff, 0x11, 0x22, 0x33)]]);
  // Some panels go by what the item says of itself, others by whether it takes a click.
  expect((properties as Properties).ItemIsMenu?.value).toBe(true);
  // The item serves no Activate, so the call goes unanswered by it and the panel gets an error.
  await expect(panel.call(item, 'Activate', ['ii', 0, 0])).rejects.toThrow();
  // Asks for everything below the root: id 0, with -1 for no limit of depth. A layout is an id,
  // its properties and its children, each child wrapped in a variant.
  const [, layout] = await panel.call(menu, 'GetLayout', ['iias', 0, -1, []]);
  const entries = (layout as MenuLayout)[2].map(({ value }) => value);
  expect(entries.map(([, own]) => [own.label?.value, own['toggle-state']?.value])).toEqual([
    ['Quiet', 1],
    ['Exit', undefined],
  ]);

  // The second entry is 'Exit', since the invisible 'Gone' has none. Its click runs only after the
  // answer has been sent, hence the polling.
  await panel.call(menu, 'EventGroup', ['a(isvu)', [[entries[1]?.[0], 'clicked', panel.variant('i', 0), 0]]]);
  await expect.poll(() => onExit.mock.calls).toHaveLength(1);

  // Giving up the name is announced with an empty owner, which must not register the tray. The new
  // panel's taking it must, which makes two registrations in all.
  await panel.call(BUS_ITSELF, 'ReleaseName', ['s', TRAY_WATCHER.destination]);
  await offer(TRAY_WATCHER, { RegisterStatusNotifierItem: register });
  await expect.poll(() => register.mock.calls).toHaveLength(2);
});

test('a panel that starts later than the application is given the tray then', async () => {
  await startBus();
  const onTrouble = vi.fn();
  trial.runtime.app.on('trouble', onTrouble);
  await trial.runtime.createTray(icon);
  // A missing panel is told once as trouble, but the tray is still created.
  expect(onTrouble).toHaveBeenCalledOnce();

  const register = vi.fn((): Typed => ['']);
  await offer(TRAY_WATCHER, { RegisterStatusNotifierItem: register });
  await expect.poll(() => register.mock.calls).toHaveLength(1);
});

test.each([
  [0, '/home/anna/my report.pdf'],
  [1, undefined],
])("the portal's answer %i to a save dialog gives %s", async (code, path) => {
  await startBus();
  const portal: Bus = await offer(PORTAL, {
    SaveFile: (_parent: string, _title: string, options: Properties) => {
      const request = `${PORTAL.path}/request/1/${options.handle_token?.value}`;
      const uri = `file://${String(options.current_folder?.value).slice(0, -1)}/my%20${options.current_name?.value}`;
      // Sent before SaveFile returns its request, so the runtime has to be listening before it
      // makes the call. The same file goes out with both codes, which shows that code 1 alone
      // leads to undefined.
      portal.signal(request, 'org.freedesktop.portal.Request', 'Response', [
        'ua{sv}',
        code,
        { uris: portal.variant('as', [uri]) },
      ]);
      return ['o', request];
    },
  });

  const filters = [{ name: 'PDF', extensions: ['pdf'] }];
  expect(await trial.runtime.dialogs.saveFile({ title: 'Save', defaultPath: '/home/anna/report.pdf', filters })).toBe(
    path,
  );
});
