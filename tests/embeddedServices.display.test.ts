import type { Locator } from 'playwright';
import { expect as expectSight } from 'playwright/test';
import { afterAll, beforeAll, onTestFinished } from 'vitest';
import { suiteSettings } from '../app/main/testing/suiteSettings';
import { type UserAtDisplay, userAtDisplay } from '../app/runtime/testing/userAtDisplay';
import type { VirtualDisplay } from '../app/runtime/testing/virtualDisplay';
import { answerWith, startWebServer } from '../app/runtime/testing/webServer';
import { expect, type RunningApp, test } from './support';
import { acceptSaving } from './support/acceptSaving';
import { chatRow, openChat } from './support/chats';
import { messageRow } from './support/history';
import { OutsidePage } from './support/OutsidePage';
import { PATIENCE_MS } from './support/RunningApp';
import { MODULE_COLOR, startSampleSuite } from './support/sampleSuite';
import { sharedDisplay } from './support/sharedDisplay';
import { messageField, send } from './support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });

let display: VirtualDisplay;
let user: UserAtDisplay;
beforeAll(async () => {
  display = await sharedDisplay({ width: 1280, height: 900 });
  user = await userAtDisplay(display.name);
});
afterAll(() => user?.leave());

const showsModuleAt = async (x: number, y: number) => (await user.colorAt(x, y)) === MODULE_COLOR;

/** The strip comes in from the side, so whoever aims waits until the target stands. */
async function press(target: Locator): Promise<void> {
  await target.click({ trial: true });
  const { x = 0, y = 0, width = 0, height = 0 } = (await target.boundingBox()) ?? {};
  await user.does(`mousemove ${Math.round(x + width / 2)} ${Math.round(y + height / 2)} click 1`);
}

async function openModule(app: RunningApp) {
  const suite = await startSampleSuite(app);
  onTestFinished(suite.close);
  await suite.choose('Ombra');
  await expect.poll(() => showsModuleAt(48, 30)).toBe(true);
  return suite;
}

function readInModule(app: RunningApp) {
  return app.inHost(({ container, TYPES }) =>
    container
      .get(TYPES.SuperAppService)
      .activeServices.get('Ombra')
      ?.instance.contents.call(() => ({
        path: location.pathname,
        text: document.querySelector('input')?.value,
        focused: document.hasFocus() && document.readyState === 'complete' && document.activeElement?.tagName,
      })),
  );
}

test('a module lies beside the strip, is kept over a visit to the messenger, and ends with the session', async ({
  launch,
  server,
}) => {
  const [account, ben] = server.accounts;
  const app = await (await launch({ display: display.name })).signIn(account);
  await user.does('mousemove 5 5');
  const suite = await openModule(app);
  expect([await showsModuleAt(47, 30), await showsModuleAt(48, 29)]).toEqual([false, false]);
  await expect.poll(() => showsModuleAt(1279, 899)).toBe(true);
  await expect.poll(() => readInModule(app)).toMatchObject({ focused: 'INPUT' });
  await user.does('type draft');
  await expect.poll(() => readInModule(app)).toMatchObject({ text: 'draft' });

  await suite.choose('Cordo');
  await expect.poll(() => app.inHost(({ runtime }) => runtime.windows.all()[0]?.views.length)).toBe(0);
  await suite.choose('Ombra');
  await expect.poll(() => showsModuleAt(48, 30)).toBe(true);
  await expect.poll(() => readInModule(app)).toMatchObject({ text: 'draft', focused: 'INPUT' });
  expect(suite.requests).toEqual(['/']);

  // The loader comes later than a module that is loaded already, and must not cover it on its way down.
  await expect.poll(() => app.inHost(({ runtime }) => runtime.windows.all()[0]?.views.length)).toBe(2);
  const loader = await app.window('super-app-loading.html');
  await expect
    .poll(() => loader.evaluate(() => document.getAnimations().length), { message: 'what turns unseen' })
    .toBe(0);
  const wasCovered = await app.inHost(async ({ container, TYPES }) => {
    const services = container.get(TYPES.SuperAppService);
    const page = services.activeServices.get('Ombra')?.instance.contents;
    await page?.call(() => document.addEventListener('visibilitychange', () => document.body.classList.add('covered')));
    for (let round = 0; round < 5; round++) {
      await services.setActiveService({ name: 'Ombra', url: '' });
      await page?.call(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))));
    }
    return page?.call(() => document.body.classList.contains('covered'));
  });
  expect([wasCovered, await showsModuleAt(600, 600)]).toEqual([false, true]);

  server.knobs.write(ben.id, account.id, 'Look here');
  await expect.poll(() => app.inHost(({ desktop }) => desktop.notices.length)).toBe(1);
  await app.inHost(({ desktop }) => desktop.notices[0]?.emit('click'));
  await expect.poll(() => showsModuleAt(600, 600)).toBe(false);
  await suite.choose('Ombra');
  await expect.poll(() => showsModuleAt(600, 600)).toBe(true);

  await app.inHost(({ container, TYPES }) => container.get(TYPES.MainWindow).window?.contents.send('ipc-logout'));
  await app.button('Sign in').waitFor();
  await expect.poll(() => showsModuleAt(48, 30)).toBe(false);
  expect(await readInModule(app)).toBeUndefined();
});

test('what comes into the open chat beneath a module is unread and notifies; she reads it, and writes on, when she is back', async ({
  launch,
  server,
}) => {
  const [annaAccount, benAccount] = server.accounts;
  server.knobs.openSuiteTo(annaAccount.id);
  server.knobs.write(benAccount.id, annaAccount.id, 'Good morning');
  const ben = await (await launch()).signIn(benAccount);
  const anna = await (await launch({ display: display.name })).signIn(annaAccount);
  await openChat(ben, annaAccount.name);
  await openChat(anna, benAccount.name);
  await sight(messageRow(ben, 'Good morning').getByRole('img', { name: 'Read' })).toBeVisible();
  await press(messageField(anna));
  await user.does('type Dear');

  await press(anna.button('Ombra'));
  await new OutsidePage(anna, `:${server.state.sitePorts.get('Ombra')}/`).read('input');
  await send(ben, 'Are you there?');
  // By the first change of the title a read mark would long have gone out.
  await expect.poll(() => anna.page.title(), { timeout: PATIENCE_MS }).toBe('(1) new message');
  const row = messageRow(ben, 'Are you there?');
  await sight(row.getByRole('img', { name: 'Sent' })).toBeVisible();
  await sight(chatRow(anna, benAccount.name)).toContainText('1');
  expect(await anna.inHost(({ desktop }) => desktop.notices.map(({ notice }) => notice.body))).toEqual([
    'Are you there?',
  ]);

  await press(anna.button('Cordo'));
  await sight(row.getByRole('img', { name: 'Read' })).toBeVisible();
  await user.does('type Ben');
  await sight(messageField(anna)).toHaveText('DearBen');
});

test("a module's links and keys: another page, back, reload from an inner frame, a document window and its address", async ({
  launch,
  server,
}) => {
  const app = await (await launch({ display: display.name })).signIn(server.accounts[0]);
  const suite = await openModule(app);
  const reaches = (path: string) => expect.poll(() => readInModule(app)).toMatchObject({ path, focused: 'INPUT' });
  await reaches('/');

  await user.does('key Tab Return');
  await reaches('/shared');
  await user.does('key alt+Left');
  await expect.poll(() => readInModule(app)).toMatchObject({ path: '/', focused: expect.any(String) });
  await user.does('key F5');
  await expect.poll(() => suite.requests.at(-1)).toBe('/');
  await reaches('/');

  await user.does('key Tab Tab Tab');
  await expect.poll(() => readInModule(app)).toMatchObject({ focused: 'IFRAME' });
  await user.does('key ctrl+r');
  await reaches('/');

  await user.does('key Tab Tab Return');
  await expect.poll(user.windowTitles).toEqual(['Nerlo-Cordo', 'Files']);
  const bar = await app.window('browser-panel.html');
  await bar.getByText(`${suite.url}/doc.html?id=1`).waitFor();
  expect(await app.inHost(({ desktop }) => desktop.opened)).toEqual([]);

  const copy = bar.getByRole('button', { name: 'Copy address' });
  // The check mark goes by itself, sooner than a busy machine may look.
  await copy.evaluate((button) => {
    const note = () => button.matches('.browser-panel__copy--done') && document.body.classList.add('copied');
    new MutationObserver(note).observe(button, { attributeFilter: ['class'] });
  });
  await copy.click();
  await bar.locator('body.copied').waitFor();
  await app.inHost(({ runtime }) => runtime.windows.all()[1]?.close());
  await expect.poll(() => readInModule(app)).toMatchObject({ focused: 'A' });
  await user.does('key shift+Tab shift+Tab ctrl+v');
  await expect.poll(() => readInModule(app)).toMatchObject({ text: `${suite.url}/doc.html?id=1` });
});

test('whoever presses the title bar or minimises the window writes on in its module', async ({ launch, server }) => {
  const app = await (await launch({ display: display.name })).signIn(server.accounts[0]);
  await openModule(app);
  await expect.poll(() => readInModule(app)).toMatchObject({ focused: 'INPUT' });
  // The window itself has the keyboard for a moment.
  const writeOn = (letter: string) =>
    expect
      .poll(() => user.does(`type ${letter}`).then(() => readInModule(app)))
      .toMatchObject({ text: expect.stringContaining(letter) });

  await user.does('mousemove 640 15 click 1');
  await writeOn('a');
  await press(app.button('Minimize'));
  await expect.poll(() => showsModuleAt(600, 600)).toBe(false);
  await app.inHost(({ runtime }) => runtime.windows.all()[0]?.restore());
  await writeOn('b');
});

test("a module's export is the one answer to its form, and its policy keeps no file from the user", async ({
  launch,
  server,
}) => {
  const app = await (await launch({ display: display.name })).signIn(server.accounts[0]);
  const saved = await acceptSaving(app);
  const suite = await openModule(app);
  const module = new OutsidePage(app, suite.url);
  const files: Record<string, string> = {};
  for (const [link, name, content] of [
    ['Export', 'export.txt', 'year=2026'],
    ['Export again', 'export(1).txt', 'year=2026'],
    ['Notes', 'notes.txt', 'Notes'],
    ['Hours', 'hours.csv', 'Anna;5'],
  ] as const) {
    await module.click(link);
    files[name] = content;
    await expect.poll(saved).toEqual(files);
  }
  expect(suite.requests).toEqual(['/', 'POST /export', 'POST /export']);
  // Where the browser would announce them.
  expect(await showsModuleAt(664, 100)).toBe(true);
});

test('the keyboard gets out of a module, and one that hangs or is gone comes back when the user wants it', async ({
  launch,
  server,
}) => {
  const [account] = server.accounts;
  server.knobs.openSuiteTo(account.id);
  let isGone = false;
  const visits: string[] = [];
  const site = await startWebServer((request, response) => {
    if (isGone) return void response.destroy();
    if (request.url === '/') visits.push(request.url);
    answerWith(`<body style="background: ${MODULE_COLOR}"><input autofocus><button>Save</button>`)(request, response);
  });
  onTestFinished(site.close);
  const data = suiteSettings({ Cordo: server.address, Ombra: site.url, Pintel: 'http://127.0.0.1:1' });
  server.knobs.answerWith({ path: '/document/settings', body: { code: 1, data }, times: 99 });
  const app = await (await launch({ display: display.name })).signIn(account);
  const untilActive = (name: string) => app.page.locator(`#${name}[aria-current]`).waitFor();
  const untilFocused = () => expect.poll(() => readInModule(app)).toMatchObject({ focused: 'INPUT' });
  const enter = async () => {
    await press(app.button('Ombra'));
    await untilFocused();
  };

  const reload = async () => {
    await sight(app.button('Reload')).toBeEnabled();
    await press(app.button('Reload'));
  };

  await enter();
  await user.does('key Tab Tab');
  await sight(app.button('Pintel')).toBeFocused();
  await user.does('key shift+Tab shift+Tab Return');
  await untilActive('Cordo');
  await enter();
  await user.does('key F10');
  await sight(app.page.getByRole('menuitem', { name: 'About' })).toBeVisible();
  await untilActive('Cordo');
  await user.does('key Escape');

  await enter();
  await app.inHost(({ container, TYPES }) =>
    container
      .get(TYPES.SuperAppService)
      .activeServices.get('Ombra')
      ?.instance.contents.call(
        () =>
          void setTimeout(() => {
            for (;;);
          }),
      ),
  );
  await reload();
  await expect.poll(() => visits).toHaveLength(2);
  await untilFocused();

  isGone = true;
  await reload();
  const findLoader = () => app.window('super-app-loading.html');
  // The loader of the former visit may still be on its way out.
  await expect
    .poll(async () => (await findLoader()).getByText('“Ombra” is not available right now.').isVisible())
    .toBe(true);
  const loader = await findLoader();
  await expect.poll(() => showsModuleAt(600, 600)).toBe(false);
  isGone = false;
  await sight(loader.getByRole('button', { name: 'Try again' })).toBeFocused();
  await user.does('key Return');
  await expect.poll(() => showsModuleAt(600, 600)).toBe(true);
  await untilFocused();

  await press(app.button('Pintel'));
  await loader.getByText('“Pintel” is not available right now.').waitFor();
  await enter();
  await user.does('key ctrl+shift+F12');
  await expect.poll(() => app.inHost(({ desktop }) => desktop.opened)).toEqual([expect.stringMatching(/logs$/)]);
  await user.does('key ctrl+q');
  await app.host.ended;
});

test('a click on a module says why nothing comes when the browser has been removed meanwhile', async ({
  launch,
  server,
}) => {
  const [account] = server.accounts;
  server.knobs.openSuiteTo(account.id);
  const anna = await (await launch({ display: display.name, splashMs: 1 })).signIn(account);
  await anna.inHost(({ desktop, ownDialogs }) => {
    process.env.NERLO_CHROMIUM = '/nowhere/chromium';
    desktop.dialogs.script.message = (box) => ownDialogs.message(box);
  });

  await press(anna.button('Ombra'));
  const box = await anna.window('dialog.html');
  await sight(box.getByText('No Chromium was found')).toBeVisible();
  await expect.poll(user.windowTitles).toHaveLength(2);
  await box.getByRole('button', { name: 'OK' }).dispatchEvent('click');
  await expect.poll(() => anna.pages().some((page) => page.url().includes('dialog.html'))).toBe(false);
  await sight(anna.page.getByRole('navigation').first()).toBeVisible();
});
