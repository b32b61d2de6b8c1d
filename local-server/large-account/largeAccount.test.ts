/*
 * Checks the generated account from a client's side: its size and mix, its sameness from start to
 * start, and that work in a chat does not walk whole tables. `startLarge` adds the chats before
 * Anna connects, and `addedChats` then pages through her history as a client would. The last test
 * listens in on the store and asks the database how it would run the statements it saw.
 */
import { expect, test, vi } from 'vitest';
import type { LocalServer } from '..';
import { decipher } from '../messages/cipher';
import { type Client, connect, type Json, startForTest } from '../testing';

async function startLarge(chatCount?: number) {
  const server = await startForTest();
  server.knobs.addLargeAccount(chatCount);
  return { server, anna: await connect(server, 'anna') };
}

/** Without the two that every server begins with, which have no message. */
async function addedChats(anna: Client): Promise<Json[]> {
  const chats: Json[] = [];
  // Goes on while the pages so far were full, 50 chats each. A shorter page ends it, and after an
  // exact multiple of 50 an empty one does.
  for (let page = 1; chats.length === (page - 1) * 50; page++) {
    chats.push(...(await anna.ask(`GET /user/history/${page}`)).list);
  }
  return chats.filter(({ lastMessage }) => lastMessage);
}

test('the large account pages to 5,000 different chats, newest first', { timeout: 120_000 }, async () => {
  const { anna } = await startLarge();
  const chats = await addedChats(anna);
  const kinds = chats.map(({ user, isReadOnly }) => (user ? 'private' : isReadOnly ? 'channel' : 'group'));
  const times = chats.map(({ lastMessage }) => lastMessage.created);
  // Muted chats are left out, as in the server's own `messageCount`, with which the sum is
  // compared below.
  const unread = chats.reduce((sum, { isMuted, unreadCount }) => sum + (isMuted ? 0 : unreadCount), 0);

  expect(new Set(chats.map(({ roomID }) => roomID)).size).toBe(5000);
  expect(['private', 'group', 'channel'].map((kind) => kinds.filter((each) => each === kind).length)).toEqual([
    3000, 1900, 100,
  ]);
  expect(times).toEqual([...times].sort((one, other) => other - one));
  expect([unread > 0, (await anna.ask('GET /user/missed')).messageCount]).toEqual([true, unread]);
  expect(Math.max(...chats.map(({ room }) => room?.usersCount ?? 0))).toBe(2000);
  // 10,000 people come from the two per chat, the other 23 from the organisation itself. The
  // readers of the pinned chat add none.
  expect((await anna.ask('GET /user/list/1')).total).toBe(10_023);
});

test('it is the same at every start', async () => {
  // Two separate servers are compared by ids, names, plain texts and unread counts, so a draw that
  // depends on anything but the seed shows up here.
  const outline = async () =>
    (await addedChats((await startLarge(60)).anna)).map(({ roomID, user, room, lastMessage, unreadCount }) => [
      roomID,
      (user ?? room).name,
      decipher(lastMessage.message),
      unreadCount,
    ]);
  const first = await outline();
  expect([first.length, await outline()]).toEqual([60, first]);
});

/** The steps in which the database walks a whole table, or all chats of one user, while `work` runs. */
async function scansDuring({ state: { store } }: LocalServer, work: () => Promise<unknown>): Promise<string[]> {
  const spies = [vi.spyOn(store, 'all'), vi.spyOn(store, 'run')];
  await work();
  // Collected before the plans are asked for, since `EXPLAIN` goes through the same spied `all`
  // and would be recorded too.
  const statements = spies.flatMap((spy) => [...spy.mock.calls]);
  // Without a recorded statement the list of scans would be empty and the test would pass for
  // nothing.
  expect(statements.length).toBeGreaterThan(0);
  // Walking `json_each` or a constant row is harmless and left out. A step that names
  // `entriesInOrder` counts even when it is no `SCAN`.
  return statements
    .flatMap(([sql, ...values]) => store.all<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, ...values))
    .map(({ detail }) => detail)
    .filter((step) => /^SCAN (?!json_each|CONSTANT)|entriesInOrder/.test(step));
}

test('writing, reading and paging in a chat find their rows through indexes', async () => {
  const { server, anna } = await startLarge(60);
  const { knobs, accounts } = server;
  // The 200 messages are enough for a full page of 100 older ones.
  const roomID = knobs.addLongChat(200);
  const scans = await scansDuring(server, async () => {
    const { _id } = knobs.write(accounts[1].id, roomID, 'One more');
    await anna.emit('read_message', { maxMessageId: _id });
    expect((await anna.ask(`GET /message/list/${roomID}/${_id}/old?size=100`)).messages).toHaveLength(100);
  });
  expect(scans).toEqual([]);
});
