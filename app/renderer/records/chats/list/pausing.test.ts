/*
 * Runs a chat list against a server that has 250 chats in pages of 100, pauses and resumes it, and
 * checks what it holds and which pages it asks for.
 */
import { expect, test } from 'vitest';
import { stageWithServerEachTest } from '../../../testing';
import { ChatsCollection, findListedChat } from '..';
import { answerOf, groupEntry, incoming, onBus, onSocket } from '../chats.fixture';

const stage = stageWithServerEachTest();
const PAGE_LENGTH = 100;
const CHATS = 250;

/** The newest first, as the server has them. */
const pageOf = (page: number) =>
  Array.from({ length: CHATS }, (_none, place) => groupEntry(String(place), { lastUpdate: 1000 - place })).slice(
    (page - 1) * PAGE_LENGTH,
    page * PAGE_LENGTH,
  );
const askedPages = async () =>
  (await stage.server.record()).requests.flatMap(({ path }) => path.match(/history\/(\d+)$/)?.[1] ?? []);

async function loadPages(count: number): Promise<ChatsCollection> {
  await stage.signIn();
  for (let page = 1; page <= count; page++) {
    await stage.server.knobs.answerWith({ path: `/user/history/${page}`, body: answerOf(pageOf(page)), times: 9 });
  }
  const list = new ChatsCollection();
  await list.fetch();
  for (let page = 2; page <= count; page++) await list.fetchNextPageChats();
  return list;
}

test('a paused list follows its chats, keeps the first of them, and pages on without a gap', async () => {
  const list = await loadPages(3);
  while (await list.fetchNextPageChats());
  list.pause();
  // Of the 250 loaded chats the first 200 remain, yet `3-0`, though among them, is not found while
  // the list is paused.
  expect([list.length, list.order.length, findListedChat('3-0')]).toEqual([200, 200, null]);
  // Place 50 came with the time 950; with this message it has to pass place 0 and its 1000.
  onBus('NEW_MESSAGE', incoming('3-50', 2000));

  list.resume();
  expect([list.order.slice(0, 2).map(({ roomID }) => roomID), findListedChat('3-50')?.get('unreadCount')]).toEqual([
    ['3-50', '3-0'],
    1,
  ]);
  // Resuming may still be fetching; paging goes on once that is over.
  await expect.poll(() => list.isFetching).toBe(false);
  while (await list.fetchNextPageChats());
  expect(list.length).toBe(CHATS);
});

test('after an outage in the meantime it also looks for news further down, but not before', async () => {
  const list = await loadPages(2);
  list.pause();
  onSocket('SOCKET_RECONNECT');
  // The reconnect alone asks for nothing; the second pair of pages comes with the resumption.
  expect(await askedPages()).toEqual(['1', '2']);
  list.resume();
  await expect.poll(askedPages).toEqual(['1', '2', '1', '2']);
});
