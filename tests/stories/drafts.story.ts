import { onTestFinished } from 'vitest';
import type { LocalServer } from '../../local-server';
import { expect, type RunningApp, test } from '../support';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { OwnLine } from '../support/OwnLine';
import type { World } from '../support/World';
import { messageField, send, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const GROUP = 'Weekly sync';

const shows = (app: RunningApp) => expect.poll(() => messageField(app).textContent(), { timeout: 30_000 });
const draftsOf = ({ record }: LocalServer) =>
  record.events.filter(({ name }) => name === 'draft_self').map(({ payload }) => Object(payload).draftMessage?.message);

/** Anna at her desk, on a line of its own, and Anna's other computer. Both have the group open. */
async function twoDevices({ server, launch }: World) {
  const line = await OwnLine.open(server);
  onTestFinished(() => line.close());
  const enter = async (address: string) => {
    const app = await (await launch({ settings: { APP_SERVER_ADDRESS: address } })).signIn(server.accounts[0]);
    await openChat(app, GROUP);
    return app;
  };
  const [desk, laptop] = await Promise.all([enter(line.address), enter(server.address)]);
  await expect.poll(() => server.record.connections.filter(({ userId }) => userId)).toHaveLength(2);
  return { line, desk, laptop };
}

test('what two devices write for one chat stays on both, and what was sent stays away: without a line, over a slow one, after a quit and a sign-out', async ({
  world,
  server,
}) => {
  const { line, desk, laptop } = await twoDevices(world);
  const [anna, ben] = server.accounts;
  await type(desk, 'Bring');
  await shows(laptop).toBe('Bring');

  line.cut();
  await type(desk, ' the cake');
  await type(laptop, ' a lamp');
  await expect.poll(() => draftsOf(server).at(-1), { timeout: 30_000 }).toBe('Bring a lamp');
  line.restore();
  for (const app of [desk, laptop]) await shows(app).toBe('Bring a lamp\nBring the cake');

  await send(desk);
  await messageRow(laptop, 'the cake').waitFor();
  for (const app of [desk, laptop]) await shows(app).toBe('');

  server.knobs.write(ben.id, anna.id, 'Hello');
  line.delayMs = 1500;
  await type(desk, 'See you');
  await shows(laptop).toBe('See you');
  await type(desk, ' at ten');
  await openChat(desk, ben.name);
  await openChat(desk, GROUP);
  await shows(desk).toBe('See you at ten');
  await send(desk);
  await openChat(desk, ben.name);
  await openChat(desk, GROUP);
  await messageRow(desk, 'See you at ten').and(desk.page.locator(':not([id^="_"])')).waitFor();
  await messageRow(laptop, 'See you at ten').waitFor();
  for (const app of [desk, laptop]) await shows(app).toBe('');
  line.delayMs = 0;
  await type(laptop, 'And');
  await shows(desk).toBe('And');
  await send(laptop);
  for (const app of [desk, laptop]) await shows(app).toBe('');

  line.cut();
  await type(desk, 'from the desk');
  await expect.poll(() => desk.page.evaluate(() => localStorage.getItem('ls_kept_texts'))).toContain('from the desk');
  await desk.quit();
  await type(laptop, 'from the laptop');
  await expect.poll(() => draftsOf(server).at(-1), { timeout: 30_000 }).toBe('from the laptop');
  line.restore();
  await desk.start();
  await openChat(desk, GROUP);
  for (const app of [desk, laptop]) await shows(app).toBe('from the laptop\nfrom the desk');

  await type(desk, '!');
  await desk.button(anna.name).click();
  await desk.button('Logout').click();
  await desk.button('Sign in').waitFor();
  await shows(laptop).toBe('from the laptop\nfrom the desk!');
});
