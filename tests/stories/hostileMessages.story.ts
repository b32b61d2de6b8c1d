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
