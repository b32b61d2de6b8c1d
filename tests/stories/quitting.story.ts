import { expect, type RunningApp, test } from '../support';
import { openChat } from '../support/chats';
import { messageField } from '../support/writing';

test.scoped({ reusesPrograms: true });

const GROUP = 'Weekly sync';

const shows = (app: RunningApp, text: string) =>
  expect.poll(() => messageField(app).textContent(), { timeout: 30_000 }).toBe(text);

/** Fills page storage, types, and leaves: all within a moment, as the last one before a quit is the one that counts. */
async function writeAndLeave(app: RunningApp, text: string, leave: string): Promise<void> {
  await messageField(app).click();
  await app.page.keyboard.press('Control+A');
  await app.inHost(
    async ({ container, TYPES, desktop }, { text, leave }) => {
      const state = container.get(TYPES.ApplicationStateService);
      const { contents } = state.getMainWindow();
      await contents.call((text) => {
        for (let index = 0; index < 25; index++) localStorage.setItem(`ls_${index}`, text.padEnd(100_000, '.'));
        document.execCommand('insertText', false, text);
      }, text);
      const ways: Record<string, () => unknown> = {
        tray: () => desktop.trays.at(-1)?.choose('Exit'),
        restart: () => state.handleApplicationRelaunch(),
        SIGTERM: () => process.kill(process.pid, 'SIGTERM'),
      };
      setImmediate(() => ways[leave]?.());
    },
    { text, leave },
  );
  expect(await app.host.ended).toBe(0);
}

/** To the last letter, as a few unsent logs can. The page's own way would leave a reserve for small texts. */
function fillStorage(hasReserve: boolean): void {
  const frame = document.body.appendChild(document.createElement('iframe'));
  if (!hasReserve) frame.contentWindow?.localStorage.setItem('_reserve', '');
  let length = 0;
  for (let step = 2 ** 22; step >= 1; step /= 2) {
    try {
      frame.contentWindow?.localStorage.setItem('filler', '.'.repeat(length + step));
      length += step;
    } catch {
      // Half of it may fit.
    }
  }
  frame.remove();
}

async function writeAndReload(app: RunningApp, text: string): Promise<void> {
  await messageField(app).press('Control+End');
  const loaded = app.page.waitForEvent('load');
  await app.inHost(async ({ container, TYPES, runtime }, text) => {
    const { contents } = container.get(TYPES.ApplicationStateService).getMainWindow();
    await contents.call((text) => void document.execCommand('insertText', false, text), text);
    const { contents: pressed } = runtime.windows.all().find((window) => window.contents === contents) ?? {};
    pressed?.pressShortcut('CommandOrControl+R');
  }, text);
  await loaded;
  await openChat(app, GROUP);
}

test('a reload by the key keeps the text typed just before, also in a full page storage, or by the server alone; and whichever way the program ends, that and megabytes of page storage are there again', async ({
  anna,
  server,
}) => {
  await openChat(anna, GROUP);
  await anna.page.evaluate(fillStorage, true);
  server.knobs.swallowNext('draft');
  await writeAndReload(anna, 'See you');
  await shows(anna, 'See you');
  await anna.page.evaluate(fillStorage, false);
  await writeAndReload(anna, ' at ten');
  await shows(anna, 'See you at ten');
  await anna.page.evaluate(() => localStorage.removeItem('filler'));

  for (const leave of ['tray', 'restart', 'SIGTERM']) {
    const text = `Written before the ${leave}`;
    await writeAndLeave(anna, text, leave);

    await anna.start();
    await openChat(anna, GROUP);
    await shows(anna, text);
    const stored = () => Array.from({ length: 25 }, (_, index) => localStorage.getItem(`ls_${index}`)?.split('.')[0]);
    expect(new Set(await anna.page.evaluate(stored))).toEqual(new Set([text]));
  }
});
