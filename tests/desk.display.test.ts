import type { Locator } from 'playwright';
import { afterAll, beforeAll } from 'vitest';
import { dragFiles } from '../app/runtime/testing/dragFiles';
import { type UserAtDisplay, userAtDisplay } from '../app/runtime/testing/userAtDisplay';
import type { VirtualDisplay } from '../app/runtime/testing/virtualDisplay';
import type { HostBridge } from '../app/shared/HostBridge';
import { expect, test } from './support';
import { attachmentRows, fileOf } from './support/attaching';
import { reactToCall, seesPicture } from './support/calls';
import { openChat } from './support/chats';
import { historyOf, messageRow } from './support/history';
import { sharedDisplay } from './support/sharedDisplay';
import { messageField, send } from './support/writing';

declare const hostBridge: HostBridge;

test.scoped({ reusesPrograms: true });

const BADGE_RED = 0xffff3b30;

let display: VirtualDisplay;
let user: UserAtDisplay;
beforeAll(async () => {
  display = await sharedDisplay({ width: 1280, height: 900 });
  user = await userAtDisplay(display.name);
});
afterAll(() => user.leave());

test("the window's icon carries the unread count until the sign-out", async ({ launch, server }) => {
  const [anna, ben] = server.accounts;
  const app = await (await launch({ display: display.name })).signIn(anna);
  const { x } = user;
  async function hasBadge(): Promise<boolean> {
    const [window = 0] = await x.numbers(x.root, '_NET_CLIENT_LIST');
    return (await x.numbers(window, '_NET_WM_ICON')).includes(BADGE_RED);
  }
  expect(await hasBadge()).toBe(false);

  server.knobs.write(ben.id, anna.id, 'Good morning!');
  await expect.poll(hasBadge).toBe(true);
  await app.inHost(({ runtime }) => runtime.windows.all()[0]?.contents.send('ipc-logout'));
  await expect.poll(hasBadge).toBe(false);
});

test('closed during a call, the window stays in the task bar and says so, and a second start brings it back', async ({
  launch,
  server,
}) => {
  const [anna, ben] = server.accounts;
  const app = await (await launch({ display: display.name })).signIn(anna);
  const { x } = user;
  const taskBar = async () => {
    const [window] = await x.numbers(x.root, '_NET_CLIENT_LIST');
    if (window === undefined) return 'nothing';
    const isMinimized = (await x.numbers(window, '_NET_WM_STATE')).includes(x.atoms._NET_WM_STATE_HIDDEN);
    const title = await app.inHost(({ runtime }) => Reflect.get(runtime.windows.all()[0] ?? {}, 'title'));
    return `${title}${isMinimized ? ', minimised' : ''}`;
  };
  // A window that has come back gets the keyboard a moment later.
  const close = async () => {
    const isFocused = async () => {
      const [[window], focus] = await Promise.all([
        x.numbers(x.root, '_NET_CLIENT_LIST'),
        user.does('getwindowfocus -f'),
      ]);
      return focus.stdout.trim() === String(window);
    };
    await expect.poll(isFocused).toBe(true);
    await user.does('key alt+F4');
  };
  const { confId } = server.knobs.ringAs(ben.id, anna.id);
  await reactToCall(app, 'Answer');
  await seesPicture(app);

  await close();
  await expect.poll(taskBar).toBe('On a call, minimised');
  expect(await app.spawnHost().ended).toBe(0);
  await expect.poll(taskBar).toBe('On a call');

  await close();
  await expect.poll(taskBar).toBe('On a call, minimised');
  server.knobs.endCall(confId);
  await expect.poll(taskBar).toBe('Nerlo-Cordo, minimised');
});

test('a call that rings lets the user write on, and is answered only when keys have led to it', async ({
  launch,
  server,
}) => {
  const [anna, ben] = server.accounts;
  server.knobs.write(ben.id, anna.id, 'Have you got the plan?');
  const app = await (await launch({ display: display.name })).signIn(anna);
  await openChat(app, ben.name);
  await messageField(app).click();
  const windowsInSight = () =>
    app.inHost(({ runtime }) => runtime.windows.all().map(({ state }) => [state.isVisible, state.isFocused]));

  const writing = user.does('type --delay 60 I_am_looking_for_it,_wait_a_moment');
  const { confId } = server.knobs.ringAs(ben.id, anna.id);
  await expect.poll(windowsInSight).toEqual([
    [true, true],
    [true, false],
  ]);
  await writing;
  await user.does('key space key x');
  await expect.poll(() => messageField(app).innerText()).toBe('I_am_looking_for_it,_wait_a_moment x');

  await user.does('key alt+Tab');
  await expect.poll(async () => (await windowsInSight())[1]).toEqual([true, true]);
  await user.does('key space key Return');
  expect(await windowsInSight()).toHaveLength(2);
  await user.does('key Tab key Return');
  await seesPicture(app);
  server.knobs.endCall(confId);
});

test('whoever comes back by the keys of the desktop and writes on hears no answer ring, without a click', async ({
  launch,
  server,
}) => {
  const [anna, ben] = server.accounts;
  server.knobs.write(ben.id, anna.id, 'Have you got the plan?');
  const app = await (await launch({ display: display.name })).signIn(anna);
  await openChat(app, ben.name);
  await messageField(app).click();
  const hasFocus = () => app.page.evaluate(() => document.hasFocus());
  const rings = await app.page.evaluateHandle(() => {
    const { prototype } = HTMLMediaElement;
    const { play } = prototype;
    const heard = { count: 0 };
    prototype.play = function () {
      heard.count += 1;
      return play.call(this);
    };
    return heard;
  });
  const ringCount = () => rings.evaluate(({ count }) => count);

  await app.lookElsewhere();
  server.knobs.write(ben.id, anna.id, 'Hello?');
  await expect.poll(ringCount).toBe(1);
  await user.does('key alt+Tab');
  await expect.poll(hasFocus).toBe(true);
  await user.does('type a_moment');
  await expect.poll(() => messageField(app).innerText()).toBe('a_moment');
  server.knobs.write(ben.id, anna.id, 'Take your time');
  await messageRow(app, 'Take your time').waitFor();
  await user.does('key alt+Tab');
  await expect.poll(hasFocus).toBe(false);
  server.knobs.write(ben.id, anna.id, 'And?');
  await messageRow(app, 'And?').waitFor();
  await expect.poll(ringCount).toBe(2);
});

test('files from the desktop fall into the open chat, also on its heading, and are copied there', async ({
  launch,
  server,
}) => {
  const [anna, ben] = server.accounts;
  server.knobs.write(ben.id, anna.id, 'Have you got the plan?');
  const app = await (await launch({ display: display.name })).signIn(anna);
  await openChat(app, ben.name);
  const { x } = user;
  const [window = 0] = await x.numbers(x.root, '_NET_CLIENT_LIST');
  const middleOf = async (target: Locator) => {
    const [place, box] = await Promise.all([x.boundsOf(window), target.boundingBox()]);
    if (!box) throw new Error('It is not in the page');
    return { x: place.x + box.x + box.width / 2, y: place.y + box.y + box.height / 2 };
  };

  const drag = await dragFiles(x, window, fileOf(app, 'plan.txt', 'The plan'), fileOf(app, 'Größe 1.txt', 'Large'));
  await drag.over(await middleOf(historyOf(app)));
  await app.sees('Drop the file here');
  await drag.over(await middleOf(app.page.locator('.heading--main')));
  expect(await drag.drop()).toBe('copy');

  await attachmentRows(app).nth(1).waitFor();
  await send(app);
  for (const text of ['plan.txt', 'Größe 1.txt']) await messageRow(app, text).getByText('Download').waitFor();
});

// The last one: it quits the program that the others have handed on.
test('with the menu set, a field keeps its edit keys, and the Edit commands act at its caret', async ({ launch }) => {
  const app = await launch({ display: display.name });
  const field = app.page.locator('[name="username"]');
  const reads = (text: string) => expect.poll(() => field.inputValue()).toBe(text);
  async function click(name: string): Promise<void> {
    const box = await app.page.getByRole('menuitem', { name }).boundingBox();
    await user.does(`mousemove ${Math.round((box?.x ?? 0) + 10)} ${Math.round((box?.y ?? 0) + 10)} click 1`);
  }
  await expect.poll(() => app.page.evaluate(() => [innerWidth, innerHeight])).toEqual([1280, 900]);
  await expect.poll(() => app.inHost(({ runtime }) => runtime.windows.all()[0]?.state.isFocused)).toBe(true);
  await field.fill('ab');

  await user.does('key ctrl+a ctrl+c End ctrl+v Left');
  await reads('abab');
  await click('Edit');
  await click('Paste');
  await reads('abaabb');
  await user.does('key F10 Right Return');
  await reads('abab');

  await user.does('key ctrl+q');
  expect(await app.host.ended).toBe(0);
});
