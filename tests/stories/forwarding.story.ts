import { expect as expectPage } from 'playwright/test';
import type { LocalServer } from '../../local-server';
import { expect, type RunningApp, test } from '../support';
import { attach, fileOf } from '../support/attaching';
import { chatRow, findChatRow, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { PATIENCE_MS } from '../support/RunningApp';
import { beginWithMessage, messageField, send, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const GROUP = 'Weekly sync';
const CHANNEL = 'Новости компании';

const sees = expectPage.configure({ timeout: PATIENCE_MS });
const searchField = (app: RunningApp) => app.page.getByRole('searchbox');
const hit = (app: RunningApp, kind: string, text: string) =>
  app.page.getByRole('list', { name: kind }).getByRole('listitem').filter({ hasText: text });
const roomsOf = ({ record }: LocalServer, event: string) =>
  record.events
    .filter(({ name, from }) => name === event && from === 'client')
    .map(({ payload }) => Object(payload).roomID);

test('a forward, and then a contact, goes to the chats that were ticked by a click, a key and a search, and to no other', async ({
  launch,
  server,
}) => {
  const [annas, bens, veras] = server.accounts;
  server.knobs.addSamples();
  server.knobs.write(veras.id, annas.id, 'The plan is ready');
  const [anna, ben] = (await Promise.all([annas, bens].map(async (account) => (await launch()).signIn(account)))) as [
    RunningApp,
    RunningApp,
  ];
  await openChat(anna, veras.name);
  // She has begun to write here.
  await messageField(anna).fill('');
  await beginWithMessage(anna, 'The plan is ready', 'Forward');

  // A channel of others takes no forward, and looks so before anything is ticked.
  const unfit = (await findChatRow(anna, CHANNEL)).locator('.contact-details');
  await sees(unfit).not.toHaveCSS('opacity', '1');
  await anna.page.getByRole('switch', { name: 'Select multiple' }).click();
  await sees(unfit).not.toHaveCSS('opacity', '1');

  // The keys still reach the comment, and with nothing ticked Enter sends nothing.
  await anna.page.keyboard.type('see\n');
  await sees(messageField(anna)).toHaveText('see');

  const rowTicked = async (name: string) => (await findChatRow(anna, name)).getByRole('checkbox');
  await (await findChatRow(anna, GROUP)).click();
  await sees(await rowTicked(GROUP)).toBeChecked();
  await anna.page.keyboard.type(' this');
  await (await findChatRow(anna, 'Town hall')).focus();
  await anna.page.keyboard.press('Enter');
  await sees(await rowTicked('Town hall')).toBeChecked();
  await (await findChatRow(anna, 'Harbour Books')).click();
  await (await findChatRow(anna, 'Harbour Books')).click();

  await searchField(anna).fill(bens.login);
  await hit(anna, 'Users', bens.name).click();
  await sees(hit(anna, 'Users', bens.name).getByRole('checkbox')).toBeChecked();
  await anna.sees('1 message will be forwarded to 3 chat rooms');
  await searchField(anna).fill('');
  await sees(await rowTicked(bens.name)).toBeChecked();
  await sees(await rowTicked(GROUP)).toBeChecked();

  await messageField(anna).press('Enter');
  await sees(anna.page.locator('.handle-blur--active')).toHaveCount(0);
  await openChat(ben, annas.name);
  for (const text of ['see this', 'The plan is ready']) await messageRow(ben, text).waitFor();
  const forwards = roomsOf(server, 'forwardMessage');
  expect(forwards).toEqual([`3-${server.roomId}`, expect.stringMatching(/^3-/), expect.stringContaining(bens.id)]);
  expect(roomsOf(server, 'sendMessage')).toEqual(forwards);
  await sees(messageField(anna)).toHaveText('');

  await openChat(anna, veras.name);
  await anna.button('Share contact').click();
  await anna.page.getByRole('switch', { name: 'Select multiple' }).click();
  await (await findChatRow(anna, GROUP)).click();
  await searchField(anna).fill(bens.login);
  await hit(anna, 'Users', bens.name).click();
  await anna.sees('Contact will be forwarded to 2 chat rooms');
  await messageField(anna).press('Enter');
  for (const name of [annas.name, GROUP]) {
    await openChat(ben, name);
    await messageRow(ben, `@${veras.name}`).waitFor();
  }
  expect(roomsOf(server, 'sendMessage')).toHaveLength(forwards.length + 2);
});

test('a search stays while an upload ends or fails on a slow server, and closes at the next send', async ({
  anna,
  server,
}) => {
  const [annas, bens, veras] = server.accounts;
  server.knobs.write(bens.id, annas.id, 'The plan is ready');
  await openChat(anna, bens.name);
  const upload = async (name: string) => {
    server.knobs.hold('/api/upload');
    await attach(anna, fileOf(anna, name, 'x'));
    await send(anna);
    await messageRow(anna, name).waitFor();
  };
  const find = async () => {
    await searchField(anna).fill(veras.login);
    await hit(anna, 'Users', veras.name).waitFor();
  };

  await upload('first.txt');
  await find();
  server.knobs.release();
  await expect.poll(() => roomsOf(server, 'sendMessage')).toHaveLength(1);
  await messageRow(anna, 'first.txt').and(anna.page.locator(':not([id^="_"])')).waitFor();
  await sees(searchField(anna)).toHaveValue(veras.login);

  await searchField(anna).fill('');
  await upload('between.txt');
  await anna.button('Search in this chat').click();
  await anna.button('Close the search').waitFor();
  server.knobs.release();
  await messageRow(anna, 'between.txt').and(anna.page.locator(':not([id^="_"])')).waitFor();
  await anna.button('Close the search').click();

  await upload('second.txt');
  await beginWithMessage(anna, 'The plan is ready', 'Forward');
  await find();
  server.knobs.spoilNextUpload({ by: 'refuse', afterBytes: 0 });
  server.knobs.release();
  await messageRow(anna, 'second.txt').locator('.media-disc.js-repeat-send').waitFor();
  await sees(searchField(anna)).toHaveValue(veras.login);
  await hit(anna, 'Users', veras.name).click();
  await sees(searchField(anna)).toHaveValue('');

  await find();
  await type(anna, 'see this');
  await send(anna);
  await sees(searchField(anna)).toHaveValue('');
  await sees(chatRow(anna, veras.name)).toContainText('The plan is ready');
});
