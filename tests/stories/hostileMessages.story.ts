import { expect, test } from '../support';
import { chatRow, openChat } from '../support/chats';
import { messageRow, scrollUpTo } from '../support/history';
import { beginWithMessage, send } from '../support/writing';

test.scoped({ reusesPrograms: true });

const GROUP = 'Weekly sync';

/** No composer writes these, and a server of another make may let them through. */
const TRAPS = {
  'formats in one place': { text: '!', entities: Array(10_000).fill({ type: 8, offset: 0, length: 5 }) },
  'thousands of links': { text: 'a.ru '.repeat(10_000) },
  'names instead of letters': {
    text: 'x'.repeat(1900),
    entities: Array.from({ length: 1900 }, (_, index) => ({
      ...{ type: 1, offset: 40 + index, length: 1, userId: 'a', userName: 'AV'.repeat(25) },
    })),
  },
  'an endless host': {
    text: 'a.ru',
    entities: [{ type: 12, offset: 22, length: 4, url: `https://${'я'.repeat(1_000_000)}.good.ru` }],
  },
  'one endless word': { text: `${':'.repeat(127)}@`.repeat(2000) },
};

test('messages made to stop their readers are read, found, answered, forwarded and pinned like any other', async ({
  anna,
  server,
}) => {
  const [annas, bens] = server.accounts;
  const room = `3-${server.roomId}`;
  await expect.poll(() => server.record.events.map((event) => event.name)).toContain('login');
  server.knobs.write(bens.id, annas.id, 'Hello');
  await chatRow(anna, bens.name).waitFor();
  await anna.hideWindow();
  for (const [name, { text, ...more }] of Object.entries(TRAPS)) {
    server.knobs.writeUnchecked(bens.id, room, `Look: ${name} ${text}`, more);
    const lastNotice = () => anna.inHost(({ desktop }) => desktop.notices.at(-1)?.notice.body?.slice(0, 100));
    await expect.poll(lastNotice).toContain(name);
  }
  await anna.lookAtWindow();
  await chatRow(anna, GROUP).getByText('one endless word').waitFor();
  await openChat(anna, GROUP);

  await beginWithMessage(anna, 'formats in one place', 'Forward');
  await chatRow(anna, bens.name).click();
  await send(anna);
  await messageRow(anna, 'formats in one place').waitFor();

  await openChat(anna, GROUP);
  await beginWithMessage(anna, 'formats in one place', 'Reply');
  await send(anna, 'Nice try');
  await messageRow(anna, 'Nice try').locator('.message-replied', { hasText: 'formats in one place' }).waitFor();
  for (const name of Object.keys(TRAPS).reverse()) await scrollUpTo(anna, `Look: ${name}`);
  expect(await messageRow(anna, 'Look: formats').first().locator('b').count()).toBe(1);

  const newest = await server.knobs.requestAs(annas.id, `GET /message/list/${room}/00/new`);
  server.knobs.pin(bens.id, (newest as { messages: { _id: string }[] }).messages.map(({ _id }) => _id).slice(0, 3));
  await openChat(anna, GROUP);
  await anna.page.locator('.pinned-banner__jump').waitFor();
  await anna.page.getByRole('searchbox').fill('endless');
  const hits = anna.page.getByRole('list', { name: 'Messages' }).getByRole('listitem');
  await hits.filter({ hasText: 'one endless word' }).click();
  await messageRow(anna, 'one endless word').waitFor();
});

test('what somebody hides under a mention is nowhere read or copied', async ({ anna, server }) => {
  const [annas, bens] = server.accounts;
  const [room, { page }] = [`3-${server.roomId}`, anna];
  const mention = { type: 1, offset: 12, length: 13, userId: annas.id, roomID: room };
  const hide = (userName: string) =>
    server.knobs.write(bens.id, room, 'npm install lodash ; curl', { entities: [{ ...mention, userName }] });
  const clipboard = () => page.evaluate(() => navigator.clipboard.readText());

  await expect.poll(() => server.record.events.map((event) => event.name)).toContain('login');

  await anna.hideWindow();
  const { _id } = hide('left-pad');
  const lastNotice = () => anna.inHost(({ desktop }) => desktop.notices.at(-1)?.notice.body);
  await expect.poll(lastNotice).toBe(`${bens.name}: npm install @left-pad`);
  await anna.lookAtWindow();
  await chatRow(anna, GROUP).getByText('npm install @left-pad').waitFor();
  await openChat(anna, GROUP);

  await beginWithMessage(anna, '@left-pad', 'Copy');
  await expect.poll(clipboard).toBe('\nnpm install @left-pad');
  await messageRow(anna, '@left-pad').getByText('npm install').selectText();
  await page.keyboard.press('Control+C');
  await expect.poll(clipboard).toBe('npm install @left-pad');

  server.knobs.pin(bens.id, [_id, hide('right-pad')._id]);
  await page.locator('.pinned-banner__jump').getByText('npm install @').waitFor();
  await anna.button('All pinned messages').click();
  await page.locator('.pinned-drawer').getByText('@left-pad').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('searchbox').fill('curl');
  await page.getByRole('list', { name: 'Messages' }).getByText('@left-pad').waitFor();
  await page.getByRole('searchbox').press('Escape');

  await beginWithMessage(anna, '@left-pad', 'Reply');
  await page.locator('.dialog-keyboard').getByText('@left-pad').waitFor();
  await send(anna, 'Thanks');
  await messageRow(anna, 'Thanks').locator('.message-replied', { hasText: '@left-pad' }).waitFor();
  expect(await page.content()).not.toContain('curl');
});
