/*
 * The stories type into the search box as a person would and check where the keys end up: in the
 * search field, among the hits, or in the message field of the chosen chat. Server knobs delay or
 * hold answers, and page routes make the search for people fail, so that keys arrive before there
 * is a hit to choose. Some checks count the recorded requests, to show that typing on or pressing
 * Enter causes no extra search.
 */
import type { Locator } from 'playwright';
import { expect as expectSight } from 'playwright/test';
import type { RecordedRequest } from '../../local-server';
import { expect, test } from '../support';
import { chatRow, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { PATIENCE_MS } from '../support/RunningApp';
import { setNetwork } from '../support/setNetwork';
import { messageField, send } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });

test('the header finds a person by login, an old message, and somebody to write to for the first time', async ({
  anna,
  server,
}) => {
  const [{ id: annaId }, ben, vera] = server.accounts;
  const searches = () => server.record.requests.filter(({ path }) => path.endsWith('/search'));
  const field = anna.page.getByRole('searchbox');
  const hits = (name: string) => anna.page.getByRole('list', { name }).getByRole('listitem');

  await field.fill('be');
  // This follows without a wait, so "be" must not be searched at all. One text makes four
  // requests; a search for "be" would raise the count or fail the keyword check below.
  await field.fill('benj');
  await hits('Users').filter({ hasText: 'Login: benjamin' }).waitFor();
  await expect.poll(() => searches().length).toBe(4);
  for (const { search } of searches()) expect(search).toContain('keyword=benj&size=3&');

  server.knobs.write(ben.id, annaId, 'The needle is here');
  // These newer messages lie between the needle and the end of the chat, so that opening the chat
  // at its end should not be enough to show the needle.
  for (let number = 1; number <= 120; number++) server.knobs.write(ben.id, annaId, `Hay ${number}`);
  server.knobs.read(annaId, ben.id);
  await field.fill('needle');
  const hit = hits('Messages').filter({ hasText: 'The needle is here' });
  await hit.waitFor();
  await field.press('ArrowDown');
  await anna.page.keyboard.press('Enter');
  await messageRow(anna, 'The needle is here').waitFor();

  // Escape ends the search but not the visit: Ben's chat stays the current one, its message field
  // takes the focus, and the old message remains in the history.
  await hit.press('Escape');
  await chatRow(anna, 'Ben Okafor').and(anna.page.locator('[aria-current]')).waitFor();
  await messageField(anna).and(anna.page.locator(':focus')).waitFor();
  await messageRow(anna, 'The needle is here').waitFor();

  await field.fill(vera.login);
  await hits('Users').filter({ hasText: vera.name }).click();
  await send(anna, 'Our first words');
  await chatRow(anna, vera.name).filter({ hasText: 'Our first words' }).waitFor();
  // Read once, without a retry. The wait for Vera's row before it gives the page the time to empty
  // the field.
  expect(await field.inputValue()).toBe('');
});

test('a name and Enter lead to the chat, however late the answer is, and the next words are written there', async ({
  anna,
  server,
}) => {
  const [, ben, vera] = server.accounts;
  const { keyboard } = anna.page;
  const field = anna.page.getByRole('searchbox');
  await chatRow(anna, 'Weekly sync').click();
  // A second is much longer than the typing takes, so Enter comes before the answer about Vera.
  server.knobs.setDelay(1000);
  await field.click();
  await keyboard.type(ben.login);
  await anna.page.getByRole('list', { name: 'Users' }).getByText(ben.name).waitFor();
  // Ben's are the hits that are seen when Enter is pressed.
  await field.selectText();
  // Typing replaces the selected login, and the newline presses Enter in the same go. Nothing here
  // waits for hits.
  await keyboard.type(`${vera.login}\n`);
  await anna.page.locator('.heading--main').getByText(vera.name).waitFor();
  await messageField(anna).and(anna.page.locator(':focus')).waitFor();
  await keyboard.type('Hello Vera\n');
  await messageRow(anna, 'Hello Vera').waitFor();
  const isForVera = ({ search }: RecordedRequest) => search.includes(`keyword=${vera.login}&`);
  // Four is one search. Enter has to wait for the one under way; starting its own would make
  // eight.
  expect(server.record.requests.filter(isForVera)).toHaveLength(4);
});

test('who types a name, an arrow, Enter and the message in one go writes to whom the name finds', async ({
  anna,
  server,
}) => {
  const [annas, ben, vera] = server.accounts;
  const { keyboard } = anna.page;
  const field = anna.page.getByRole('searchbox');
  // Both have a chat with Anna, and Ben's is opened, so letters that go astray would show up in
  // his message field.
  for (const { id } of [vera, ben]) server.knobs.write(id, annas.id, 'Good morning');
  await openChat(anna, ben.name);
  // The rounds cover an answer without delay, a late one, and a late one with Enter alone, where
  // no arrow has marked a hit.
  for (const [delayMs, keys] of [
    [0, ['ArrowDown', 'Enter']],
    [1000, ['ArrowDown', 'Enter']],
    [1000, ['Enter']],
  ] as const) {
    server.knobs.setDelay(delayMs);
    await field.click();
    await keyboard.type(vera.login);
    for (const key of keys) await keyboard.press(key);
    await keyboard.type('See you');
    await sight(anna.page.locator('.dialog .js-heading-name')).toHaveText(vera.name);
    await sight(messageField(anna)).toHaveText('See you');
    server.knobs.setDelay(0);
    // The next round needs empty fields and Ben's chat again. Texts are compared whole, so a
    // leftover would read "See youSee you".
    await messageField(anna).fill('');
    await field.fill('');
    await openChat(anna, ben.name);
    await sight(messageField(anna)).toHaveText('');
  }

  // A group with her is found, and she is not.
  const people = /\/search\?.*&type=1&/;
  // Only the search with type=1 is answered with an error here; the others still reach the server
  // and bring their hits.
  await anna.page.route(people, (route) => route.fulfill({ status: 500, body: '' }));
  await field.click();
  await keyboard.type(vera.name);
  await keyboard.press('ArrowDown');
  await sight(anna.page.getByText('Something went wrong')).toBeVisible();
  await keyboard.press('Enter');
  await keyboard.type('See you');
  // Enter has not settled for the group: the letters went on into the search field, and Ben's chat
  // got none.
  await sight(field).toHaveValue(`${vera.name}See you`);
  await sight(messageField(anna)).toHaveText('');
  await anna.page.unroute(people);

  // Held answers are the second way to have no hit for Vera. The keys must again stay in the field
  // instead of reaching the open chat.
  server.knobs.hold('/search');
  await field.fill('');
  await keyboard.type(vera.login);
  for (const key of ['ArrowDown', 'Enter']) await keyboard.press(key);
  await keyboard.type('See you');
  await sight(field).toHaveValue(`${vera.login}See you`);
  await sight(messageField(anna)).toHaveText('');
});

test('"Try again" leaves the keyboard to the search, and the next keys choose from the hits', async ({
  anna,
  server,
}) => {
  const [annas, ben, vera] = server.accounts;
  const { page } = anna;
  const field = page.getByRole('searchbox');
  for (const { id } of [vera, ben]) server.knobs.write(id, annas.id, 'Good morning');
  // The button is tried by key and by mouse. Either can take the focus from the field, and the
  // arrow pressed next finds the hits only if the search has the keyboard again.
  for (const again of [(retry: Locator) => retry.press('Enter'), (retry: Locator) => retry.click()]) {
    await field.fill('');
    await openChat(anna, ben.name);
    // `times: 1` fails a single request, so the retry reaches the server. The route is then used
    // up, and the next round sets its own.
    await page.route(/\/search\?.*&type=1&/, (route) => route.fulfill({ status: 500, body: '' }), { times: 1 });
    await field.click();
    await page.keyboard.type(vera.name);
    await again(anna.button('Try again'));
    for (const key of ['ArrowDown', 'Enter']) await page.keyboard.press(key);
    await page.keyboard.type('See you');
    await sight(page.locator('.dialog .js-heading-name')).toHaveText(vera.name);
    await sight(messageField(anna)).toHaveText('See you');
    await messageField(anna).fill('');
  }
});

test('the first chat of the day, opened from its calls, takes what is typed next', async ({ anna, server }) => {
  const [annas, bens] = server.accounts;
  const { page } = anna;
  // The ended call puts Ben on the list of calls, from which the chat is opened without a message
  // having been written.
  const { confId } = server.knobs.ringAs(bens.id, annas.id);
  server.knobs.endCall(confId);
  await page.getByRole('link', { name: 'Calls' }).click();
  await page.locator('.contacts--calls-sidebar').getByText(bens.name).click();
  await anna.button('Go to the chat').click();
  await messageField(anna).waitFor();
  // Typed to the page and not to a locator: the letters reach the message field only if the chat
  // has taken the focus by itself.
  await page.keyboard.type('I was out');
  await sight(messageField(anna)).toHaveText('I was out');
});

test('a chat that Anna has asked for from its calls takes no letter from the search that she has begun meanwhile', async ({
  anna,
  server,
}) => {
  const [annas, bens] = server.accounts;
  const { page } = anna;
  const field = page.getByRole('searchbox');
  const { roomID } = server.knobs.write(bens.id, annas.id, 'Call me');
  const { confId } = server.knobs.ringAs(bens.id, annas.id);
  server.knobs.endCall(confId);
  await page.getByRole('link', { name: 'Calls' }).click();
  await page.locator('.contacts--calls-sidebar').getByText(bens.name).click();
  // Requests that name this room wait from here on, so the chat is still on its way when Anna
  // turns to the search.
  server.knobs.hold(roomID);
  await anna.button('Go to the chat').click();
  await field.click();
  await page.keyboard.type('ben');
  // The wait begins before the release; begun after it, it could miss the answer.
  const answer = page.waitForResponse(new RegExp(`/history/chat/${roomID}`));
  server.knobs.release();
  await answer;
  // The rest of the login comes after the chat's answer. A chat that took the focus on arrival
  // would get "jamin" and leave "ben" in the field.
  await page.keyboard.type('jamin');
  await sight(page.getByRole('heading', { name: 'Search results' })).toBeVisible();
  await sight(field).toHaveValue('benjamin');
  expect(page.url()).toContain('#calls');
});

test('what was asked for without a line comes by itself when that is back: hits, and pictures', async ({
  anna,
  server,
}) => {
  server.knobs.addSamples();
  const { page } = anna;
  const field = page.getByRole('searchbox');
  const hit = page.getByRole('list', { name: 'Users' }).getByRole('listitem').filter({ hasText: 'Ben Okafor' });
  // An image that is complete but has no width has failed to load; one that is still loading is
  // not complete and does not count.
  const lostPictures = () =>
    page.evaluate(() => [...document.images].filter(({ complete, naturalWidth }) => complete && !naturalWidth).length);
  await chatRow(anna, 'Ben Okafor').waitFor();

  // The story before, in the same program, may have seen them.
  await anna.inHost(({ container, TYPES }) =>
    container.get(TYPES.ApplicationStateService).getMainWindow().contents.session.clearCache(),
  );
  await setNetwork(server, anna, false);
  // Scrolling to the end makes the list show rows further down, whose pictures now have no line to
  // come by.
  await page.locator('.contacts .js-scroll').evaluate((list) => list.scrollTo(0, list.scrollHeight));
  await expect.poll(lostPictures).toBeGreaterThan(3);
  await field.fill('ben');
  await page.getByRole('heading', { name: 'Search results' }).waitFor();
  await anna.sees('No connection');

  // From here on nothing is typed, clicked or scrolled, so the hits and the pictures can come only
  // from the return of the line.
  await setNetwork(server, anna, true);
  await hit.waitFor();
  await expect.poll(lostPictures).toBe(0);
});
