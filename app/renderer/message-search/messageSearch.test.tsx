/*
 * The search runs here in a real browser page against a test server whose knobs write messages,
 * delay or drop requests and fake answers. Most tests call `openSearch`, which signs in and mounts
 * the field and the results, then write messages and call `open`. What follows is read from the
 * DOM, the store or the server's list of requests. Answers come in their own time, so expectations
 * are mostly polled.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { queryClient } from '../connection/query';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../core/bus';
import { pageReload } from '../core/connectivity';
import { CHAT_TYPES } from '../core/consts';
import { setSearchDialogMessageInitialized } from '../records/messages';
import { stageWithServerEachTest, watchReload } from '../testing';
import { MessageSearchStore, SearchDialogMessageInput, SearchDialogMessagesView } from '.';

const stage = stageWithServerEachTest();

/**
 * Calls `look` again and again until the matcher passes or time runs out, so `look` must read
 * afresh and bear being repeated.
 */
const until = <Value,>(look: () => Value) => expect.poll(look);
/**
 * Gives undefined when the status element is absent, which is how a test sees that the search has
 * closed.
 */
const count = () => document.querySelector('.message-search [role="status"]')?.textContent;
const rows = () => [...document.querySelectorAll('.found-message')].map(({ textContent }) => textContent);
const field = () => page.getByRole('searchbox', { name: 'Search messages' });

/**
 * Lists one query parameter of each search request in the order they were made, so its length also
 * tells how many requests there were, retries included.
 */
async function asked(name: string) {
  const requests = (await stage.server.requests('/message/search')).filter(({ method }) => method === 'GET');
  return requests.map(({ search }) => new URLSearchParams(search).get(name));
}

/**
 * Mounts the search but leaves it closed until `open` is called, so a test can write its messages
 * first. Account 0 is Anna, who is signed in, and account 1 is Ben. The frame has a fixed height,
 * so a long list has to scroll.
 */
async function openSearch(keyword?: string) {
  const { roomId, knobs, accounts } = stage.server;
  await stage.signIn();
  const frame = stage.page.appendChild(document.createElement('div'));
  frame.style.cssText =
    'position: fixed; inset: 40px auto auto 0; display: flex; flex-direction: column; width: 320px; height: 500px';
  stage.render(<SearchDialogMessageInput />, frame);
  stage.show(new SearchDialogMessagesView(), frame);
  // The chat's `roomId` takes the prefixed form and its `_id` the bare one.
  const room = `3-${roomId}`;
  return {
    write: (author: number, text: string) => knobs.write(accounts[author]?.id ?? '', room, text),
    open: () =>
      setSearchDialogMessageInitialized(true, keyword, { chatType: CHAT_TYPES.ROOM, roomId: room, _id: roomId }),
  };
}

// With 20 hits to a page, 45 make pages of 20, 20 and 5, hence the requests for 0, 1 and 2. A
// request for the blank keyword would show up as an extra entry. The message holds markup and
// characters that are special in a URL, and both must come through as plain text. Number 44,
// written last, stands first.
test('forty-five hits take three pages and no fourth; blanks ask nothing and a pause keeps its blank', async () => {
  const { write, open } = await openSearch('  ');
  for (let number = 0; number < 45; number++) await write(1, `<i>%&#</i> ${number}`);
  open();
  await until(count).toBe('Search messages');
  await field().fill('%&# ');
  await until(count).toBe('Found 45 messages');
  // Each poll scrolls to the cursor, which brings the next page. After the last page there is no
  // cursor, hence the optional call.
  await until(() => {
    document.querySelector('.message-search__cursor')?.scrollIntoView();
    return rows().length;
  }).toBe(45);

  expect(rows()[0]).toMatch(/^Ben Okafor.*<i>%&#<\/i> 44$/);
  expect([await asked('page'), document.querySelector('.message-search__cursor')]).toEqual([['0', '1', '2'], null]);
  await expect.element(field()).toHaveValue('%&# ');
});

test('a range of one day finds that day, and a sender narrows it', async () => {
  const { write, open } = await openSearch();
  const { created } = await write(0, 'Mine');
  await write(1, 'His');
  open();
  // Turns the moment of writing into local midnight, so 15:30 becomes 00:00 of the same day. Start
  // and end are then equal, and the messages are found only if the end stands for its whole day.
  const midnight = new Date(created).setHours(0, 0, 0, 0);
  MessageSearchStore.getState().setDateRange({ startDate: midnight, endDate: midnight });
  await until(count).toBe('Found 2 messages');

  await page.getByRole('button', { name: 'Choose a sender' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Ben Okafor' }).click();
  await until(rows).toEqual([expect.stringContaining('His')]);
  // Choosing a sender must return the focus to the field, so that the user can type on.
  await expect.element(field()).toHaveFocus();
  await page.getByRole('button', { name: 'Any sender' }).click();
  await page.getByRole('button', { name: 'Any date' }).click();
  await until(count).toBe('No messages found');
});

test('a found message that is deleted leaves the results', async () => {
  const { write, open } = await openSearch('plan');
  const { _id } = await write(1, 'The old plan');
  await write(1, 'The new plan');
  open();
  await until(count).toBe('Found 2 messages');
  // The message is deleted on the server as Ben, its author, before the bus tells the client about
  // it.
  await stage.server.knobs.emitAs(stage.server.accounts[1]?.id ?? '', 'deleteMessage', {
    messageID: [_id],
    delForAll: true,
  });
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: _id });
  await until(rows).toEqual([expect.stringContaining('The new plan')]);
  // Not polled on purpose: once the row is gone, the count must already agree with it.
  expect(count()).toBe('Found 1 message');
});

test('with a sender chosen, the field still offers the dates', async () => {
  const { open } = await openSearch();
  open();
  await page.getByRole('button', { name: 'Choose a sender' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Ben Okafor' }).click();
  await expect.element(page.getByText('From: Ben Okafor')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Choose dates' })).toBeVisible();
});

test('the dialog for the dates goes with the search', async () => {
  const { open } = await openSearch();
  open();
  await page.getByRole('button', { name: 'Choose dates' }).click();
  await expect.element(page.getByRole('dialog')).toBeVisible();
  // Resets the store directly, as closing the search does, while the dialog is still open. The
  // dialog must not outlive the search it belongs to.
  MessageSearchStore.getState().reset();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('who thinks better of choosing dates by keys goes on in the field', async () => {
  const { open } = await openSearch();
  open();
  await expect.element(field()).toHaveFocus();
  // The field has the focus, and the button for the dates is the second stop after it.
  await userEvent.keyboard('{Tab}{Tab}');
  await expect.element(page.getByRole('button', { name: 'Choose dates' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('dialog')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // Nothing is clicked before typing, so the word reaches the field only if closing the dialog
  // gave the focus back.
  await userEvent.keyboard('word');
  await expect.element(field()).toHaveValue('word');
});

// The elements are looked up by functions because they do not exist until the search is open.
test.each([
  ['its cross', () => page.getByRole('button', { name: 'Close the search' }).element()],
  ['Escape in its field', () => field().element()],
])('closed by %s, the search gives the focus back to its opener', async (way, find) => {
  const { open } = await openSearch();
  const opener = stage.page.appendChild(document.createElement('button'));
  // The opener needs the focus before `open` runs, as that is the element the search has to return
  // to.
  opener.focus();
  open();
  await until(count).toBe('Search messages');
  // It takes the focus by itself, and on a slow machine only now.
  await expect.element(field()).toHaveFocus();
  (find() as HTMLElement).focus();
  // The key follows from the case's title: 'Escape in its field' sends Escape, while 'its cross'
  // sends Enter to the focused button. Rewording a title can change the key.
  await userEvent.keyboard(way.includes('Escape') ? '{Escape}' : '{Enter}');
  await until(count).toBeUndefined();
  await until(() => document.activeElement).toBe(opener);
});

test('a private chat offers its two people as senders, oneself first', async () => {
  await openSearch();
  const [{ id: anna }, { id: ben }] = stage.server.accounts;
  const { roomID } = await stage.server.knobs.write(anna, ben, 'Mine');
  await stage.server.knobs.write(ben, anna, 'His');
  // Opens the search by hand, because the `open` from `openSearch` is bound to the room. Here
  // `_id` is the partner's id.
  setSearchDialogMessageInitialized(true, undefined, { chatType: CHAT_TYPES.PRIVATE, roomId: roomID, _id: ben });
  await page.getByRole('button', { name: 'Choose a sender' }).click();
  await until(() => document.querySelector('[role="dialog"]')?.textContent).toMatch(/\(Me\) Anna.*Ben Okafor/);
  await page.getByRole('dialog').getByRole('button', { name: 'Ben Okafor' }).click();
  await until(rows).toEqual([expect.stringContaining('His')]);
  await expect.element(page.getByText('From: Ben Okafor')).toBeVisible();
});

test('bad records become placeholders at the end of their page', async () => {
  const { write, open } = await openSearch('good');
  const good = await write(1, 'Good');
  // The good record is sent last but shown first. 'x' has an unknown type yet a readable sender,
  // so it keeps the name. 'y' has neither sender nor date, so its row reads 'Unknown user', '--'
  // and 'Message' run together.
  const data = {
    list: [{ ...good, _id: 'x', type: 9 }, { ...good, _id: 'y', user: null, created: null }, good],
    totalCount: 3,
    page: 0,
    size: 20,
  };
  await stage.server.knobs.answerWith({ path: '/message/search', method: 'GET', body: { code: 1, data, time: 1 } });
  open();
  await until(rows).toEqual([
    expect.stringMatching(/Good$/),
    expect.stringMatching(/^Ben Okafor.*not supported in your version of the app$/),
    'Unknown user--Message',
  ]);
});

test('a result opens the searched chat when it is not the open one', async () => {
  const { write, open } = await openSearch('far');
  const { _id, roomID } = await write(1, 'Far away');
  const opened: unknown[] = [];
  // Records the request to select a chat, so the test needs no chat view to be mounted.
  channel('chats-channel').on(APP_EVENTS.CHAT_SELECT_REQUEST, (chat) => opened.push(chat.roomID));
  open();
  await page.getByRole('button', { name: 'Far away' }).click();
  await until(() => [opened, appStateManager.getMessageToGo()]).toEqual([[roomID], { _id }]);
});

// Both messages match 'far', and 'Farther' is the newer. With 1500 ms of delay Enter is pressed
// long before the answer, so the key press must be remembered until the hits are there.
test.each([0, 1500])('Enter opens the newest hit, also when that takes %i ms to come', async (delayMs) => {
  const { write, open } = await openSearch();
  await write(1, 'Far away');
  const { _id } = await write(1, 'Farther');
  open();
  await until(count).toBe('Search messages');
  // Set after the search has opened, so that signing in and writing are not slowed down.
  await stage.server.knobs.setDelay(delayMs);
  await field().click();
  await userEvent.keyboard('far{Enter}');
  await until(() => appStateManager.getMessageToGo()).toEqual({ _id });
});

// The keyword 'far' finds a message of each account, so a single row proves that the sender was
// applied.
test('a sender is chosen by name and Enter', async () => {
  const { write, open } = await openSearch('far');
  await write(0, 'Far');
  await write(1, 'Far away');
  open();
  await page.getByRole('button', { name: 'Choose a sender' }).click();
  await expect.element(page.getByRole('dialog').getByRole('searchbox')).toHaveFocus();
  await userEvent.keyboard('okafor{Enter}');
  await until(rows).toEqual([expect.stringContaining('Far away')]);
});

test('a failing search ends in one alert, and is closed', async () => {
  const { open } = await openSearch('word');
  queryClient.setQueryDefaults(['message-search'], { retryDelay: 0 });
  // Four failures cover the first try and three retries. With fewer, the last retry would succeed
  // and no alert would appear.
  await stage.server.knobs.answerWith({ path: '/message/search', method: 'GET', status: 500, times: 4 });
  open();
  await until(() => document.querySelectorAll('#main-modal [role="alert"]').length).toBe(1);
  expect(MessageSearchStore.getState().isInitialized).toBe(false);
});

test('without a line the search says so, and finds by itself when that is back', async () => {
  const { write, open } = await openSearch('far');
  // Puts 1440 characters before the hit, so the row must cut the beginning to show it. The mark
  // reads 'Far' although the keyword is 'far', as the message's own letters are kept.
  await write(1, `${'Much comes first. '.repeat(80)}Far away`);
  // A second between tries leaves time to see 'No connection' before the third request gets
  // through.
  queryClient.setQueryDefaults(['message-search'], { retryDelay: 1000 });
  await stage.server.knobs.dropRequest({ path: '/message/search', method: 'GET', times: 2 });
  open();
  await until(count).toBe('No connection');
  await until(count).toBe('Found 1 message');
  await until(() => document.querySelector('.found-message .text--search')?.textContent).toBe('Far');
});

test('a page that is refused takes nothing away, and comes at the next try', async () => {
  const { write, open } = await openSearch('hit');
  for (let number = 0; number < 25; number++) await write(1, `hit ${number}`);
  queryClient.setQueryDefaults(['message-search'], { retryDelay: 0 });
  open();
  await until(() => rows().length).toBe(20);
  const more = () => document.querySelector<HTMLElement>('.message-search__cursor button');
  await stage.server.knobs.answerWith({ path: '/message/search', method: 'GET', status: 500, times: 4 });
  more()?.click();
  // One request for the first page and four refused ones for the second make five. The button must
  // be back by then, or the page could not be asked for again.
  await until(async () => [(await asked('page')).length, Boolean(more())]).toEqual([5, true]);
  expect(rows().length).toBe(20);
  more()?.click();
  await until(() => rows().length).toBe(25);
  expect(count()).toBe('Found 25 messages');
});

// A requested reload is held back while the search is open, and resetting the store lets it happen
// exactly once.
test("the page's reload waits until the search is closed: its sender and dates would be lost", async () => {
  const { open } = await openSearch();
  const reload = watchReload();
  open();
  pageReload.request();
  expect(reload).not.toHaveBeenCalled();
  MessageSearchStore.getState().reset();
  await until(() => reload.mock.calls.length).toBe(1);
});
