import { expect, type RunningApp, test } from '../support';
import { acceptSaving } from '../support/acceptSaving';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';

test.scoped({ reusesPrograms: true });

const bar = (app: RunningApp) => app.page.locator('.pinned-banner__jump');
const drawer = (app: RunningApp) => app.page.locator('.pinned-drawer');
const menuItem = (app: RunningApp, name: string) => app.page.getByRole('menuitem', { name, exact: true });

test('two people pin, walk through the pins, use the drawer and search the chat', async ({ server, launch }) => {
  const [annaAccount, benAccount] = server.accounts;
  const { knobs } = server;
  const room = knobs.addLongChat(2000);
  const { messages } = (await knobs.requestAs(benAccount.id, `GET /message/list/${room}/00/new`)) as {
    messages: { _id: string }[];
  };
  const oldest = messages[0]?._id ?? '';
  const photo = knobs.sendSample(benAccount.id, room, 'photo');
  knobs.pin(benAccount.id, [oldest, photo._id]);
  knobs.write(benAccount.id, room, 'Badges: example.com/none https://example.com/fair/badges');
  const [anna, ben] = (await Promise.all(
    [annaAccount, benAccount].map(async (account) => (await launch()).signIn(account)),
  )) as [RunningApp, RunningApp];
  await Promise.all([anna, ben].map((app) => openChat(app, '2000 messages')));

  await messageRow(anna, 'Badges for exhibitors')
    .locator('.message__babble')
    .click({ button: 'right', position: { x: 4, y: 4 } });
  await menuItem(anna, 'Pin').click();
  await anna.page.getByRole('dialog').getByRole('button', { name: 'Pin', exact: true }).click();
  await ben.page.locator('.dialog-message--service', { hasText: /pinned/ }).waitFor();
  await bar(ben).getByText('Pinned message #3').waitFor();
  for (const serial of [2, 1, 3]) {
    await bar(ben).click();
    await bar(ben).getByText(`Pinned message #${serial}`).waitFor();
  }
  for (const serial of [2, 1, 3]) {
    await bar(ben).dblclick();
    await bar(ben).getByText(`Pinned message #${serial}`).waitFor();
  }
  await ben.page.locator(`[id="${oldest}"]`).waitFor();

  await anna.button('All pinned messages').click();
  await drawer(anna).getByText('3 pinned messages').waitFor();
  await drawer(anna).getByText('Badges for exhibitors').waitFor();
  knobs.react(benAccount.id, photo._id, '👍');
  await drawer(anna).locator('.message__reaction').click();
  await drawer(anna).locator('.message__reaction--my-reaction', { hasText: '2' }).waitFor();
  await drawer(anna)
    .getByRole('button', { name: /photo|picture/i })
    .click();
  await anna.page.getByRole('dialog').waitFor();
  await anna.page.keyboard.press('Escape');
  await anna.page.getByRole('dialog').waitFor({ state: 'detached' });
  await drawer(anna).getByText('Badges for exhibitors').click({ button: 'right' });
  await menuItem(anna, 'Reply').click();
  await drawer(anna).waitFor({ state: 'detached' });
  await anna.page.locator('.dialog-keyboard').getByText('Badges:').waitFor();

  await ben.button('Search in this chat').click();
  await ben.page.getByRole('searchbox', { name: 'Search messages' }).fill('BADGES');
  await ben.sees('Found 1 message');
  await ben.page.locator('.found-message').click();
  await messageRow(ben, 'Badges for exhibitors').and(ben.page.locator('.message-highlight')).waitFor();
  await ben.button('Close the search').click();
  await openChat(ben, 'Saved Messages');
  await bar(ben).waitFor({ state: 'detached' });
  await openChat(ben, '2000 messages');
  await bar(ben).waitFor();

  await ben.button('All pinned messages').click();
  await drawer(ben).getByText('Badges for exhibitors').click({ button: 'right' });
  await menuItem(ben, 'Forward').click();
  await ben.sees('1 message will be forwarded');

  await anna.button('All pinned messages').click();
  await anna.button('Unpin all messages').click();
  await anna.page.getByRole('dialog').getByRole('button', { name: 'Unpin', exact: true }).click();
  await Promise.all([drawer(anna), bar(anna), bar(ben)].map((part) => part.waitFor({ state: 'detached' })));
  const wishes = server.record.events.filter(({ name }) => name === 'pinMessages');
  expect(wishes).toMatchObject([{ payload: { pinForAll: true, notifyOthers: true } }]);
});

test('the drawer shows a sticker, a card and a document, saves a file, and pages up to the first pin', async ({
  server,
  launch,
}) => {
  const [account, { id: benId }] = server.accounts;
  const { knobs } = server;
  knobs.openSuiteTo(account.id);
  const room = knobs.addPinnedChat(120);
  async function idsAfter(id: string) {
    const page = await knobs.requestAs(benId, `GET /message/list/${room}/${id}/new`);
    return (page as { messages: { _id: string }[] }).messages.map(({ _id }) => _id);
  }
  const { _id: stickerId } = knobs.sendSample(benId, room, 'sticker');
  knobs.sendSample(benId, room, 'contact');
  knobs.shareDocument(benId, room, 'Plan.xlsx');
  knobs.sendSample(benId, room, 'file', 'Q3 #1 100%.pdf');
  knobs.pin(benId, [stickerId, ...(await idsAfter(stickerId))]);
  const anna = await (await launch()).signIn(account);
  const saved = await acceptSaving(anna);
  await openChat(anna, '120 pins');
  await anna.button('All pinned messages').click();

  const sticker = drawer(anna).getByRole('img', { name: 'Sticker' });
  await expect.poll(() => sticker.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
  expect(await sticker.getAttribute('src')).toContain(server.address);
  await drawer(anna).getByRole('link', { name: 'Download' }).click();
  await expect.poll(() => Object.keys(saved())).toEqual(['Q3 #1 100%.pdf']);
  expect(await anna.inHost(({ desktop }) => desktop.opened)).toEqual([]);

  const modal = anna.page.getByRole('dialog');
  for (const [role, name, sight] of [
    ['button', 'More details', 'ines@fair.example'],
    ['link', 'Open', '"Plan.xlsx"'],
  ] as const) {
    await drawer(anna).getByRole(role, { name, exact: true }).click();
    await modal.getByText(sight).waitFor();
    await anna.page.keyboard.press('Escape');
    await modal.waitFor({ state: 'detached' });
  }

  const [oldestId] = await idsAfter('00');
  const oldest = drawer(anna).locator(`[id="${oldestId}"]`);
  await drawer(anna).getByRole('list').first().hover();
  await expect
    .poll(
      async () => {
        await anna.page.mouse.wheel(0, -2000);
        return oldest.count();
      },
      { interval: 100, timeout: 60_000 },
    )
    .toBe(1);
});
