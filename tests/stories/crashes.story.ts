import { expect, type RunningApp, test } from '../support';
import { openChat } from '../support/chats';

/** What can be read in the window. A crashed page answers nothing. */
const shown = (app: RunningApp) =>
  app.inHost(async ({ container, TYPES }) => {
    const { contents } = container.get(TYPES.ApplicationStateService).getMainWindow();
    const read = contents.call(() => String(document.body.textContent)).catch(() => '');
    return Promise.race([read, new Promise<string>((resolve) => setTimeout(resolve, 1000, ''))]);
  });

const crash = (app: RunningApp) =>
  app.inHost(async ({ container, TYPES }) => {
    const { contents } = container.get(TYPES.ApplicationStateService).getMainWindow();
    const session = await contents.debug();
    session.send('Page.crash').catch(() => {});
    await new Promise<void>((resolve) => contents.once('crashed', resolve));
  });

test('a crashed messenger comes back without the chat that was open, and waits for the user when it crashes again', async ({
  anna,
}) => {
  await openChat(anna, 'Weekly sync');

  await crash(anna);
  await expect.poll(() => shown(anna)).toContain('Select a chat to start');

  await crash(anna);
  await expect.poll(() => shown(anna)).toMatch(/has stopped working several times in a row.*Try again/s);
  await anna.inHost(async ({ container, TYPES }) => {
    const { contents } = container.get(TYPES.ApplicationStateService).getMainWindow();
    await contents.call(() => document.querySelector<HTMLElement>('.load-failure button')?.click());
  });
  await expect.poll(() => shown(anna)).toContain('Select a chat to start');
});
