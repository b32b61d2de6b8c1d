import { beforeEach, expect, test, vi } from 'vitest';
import { appStateManager } from '../../../core/app-state';
import { attention } from '../../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../../core/bus';
import { layDialog, stageWithServerEachTest } from '../../../testing';
import { type ChatAttributes, ChatModel, ChatsCollection, findListedChat } from '..';
import {
  answerOf,
  groupEntry,
  incoming,
  localCopy,
  messageId,
  onBus,
  onSocket,
  outgoing,
  ownId,
  privateEntry,
} from '../chats.fixture';
import { livingChats } from '../record/BaseChatModel';

const stage = stageWithServerEachTest();
let list: ChatsCollection;

const at = (id: string, lastUpdate: number, fields?: ChatAttributes) => groupEntry(id, { lastUpdate, ...fields });
const shown = () =>
  list.order
    .slice()
    .map((chat) => chat.roomID?.slice(2))
    .join(' ');
const pageIs = (page: number, entries: unknown[], more?: object) =>
  stage.server.knobs.answerWith({ path: `/user/history/${page}`, body: answerOf(entries, more) });
const chatIs = (id: string, ...entries: ChatAttributes[]) =>
  stage.server.knobs.answerWith({ path: `/chat/3-${id}`, body: answerOf(entries) });
const askedPages = async () =>
  (await stage.server.record()).requests.flatMap(
    ({ path, method }) => (method === 'GET' && path.match(/history\/(\d+)$/)?.[1]) || [],
  );

async function load(...entries: unknown[]): Promise<void> {
  await pageIs(1, entries, { totalUnreadCount: 7 });
  await list.fetch();
}

beforeEach(async () => {
  await stage.signIn();
  list = new ChatsCollection();
});

test('pins stand first, the latest on top, and equal times keep the order of the server', async () => {
  await load(
    at('old', 5),
    at('p100', 1, { pinned: 100 }),
    at('x', 9),
    at('y', 9),
    at('z', 9),
    at('p50', 20, { pinned: 50 }),
  );
  expect(shown()).toBe('p100 p50 x y z old');
  expect(list.pluck('chatId').filter((id) => id.length > 1)).toEqual(['old', 'p50', 'p100']);
  const moves = vi.fn();
  list.on('reorder', moves);

  onBus('CHAT_PIN_TOGGLED', { chatId: 'entry-z', state: 1, pinned: 200 });
  onBus('SWAP_SELECTED_CHATS', { chatId: 'entry-old', pinChatId: 'entry-p100', pinnedAt: 300 });
  expect(shown()).toBe('old z p50 x y p100');
  onBus('CHAT_PIN_TOGGLED', { chatId: 'entry-z', state: 0 });
  expect([shown(), moves.mock.calls.length]).toEqual(['old p50 x y z p100', 4]);
});

test('a chat with a new message leads the unpinned, whatever the clocks say', async () => {
  await load(at('pin', 1, { pinned: 1 }), at('a', 9000), at('b', 8000), at('c', 7000));
  onBus('NEW_MESSAGE', incoming('3-c', 5));
  onBus('NEW_LOCAL_MESSAGE', localCopy('3-b', 6));
  onBus('NEW_MESSAGE', incoming('3-pin', 7));
  expect(shown()).toBe('pin b c a');

  onBus('DRAFT', { roomID: '3-a', draftMessage: { message: 'a' }, lastUpdate: 9500 });
  list.putInFront('3-c');
  expect(shown()).toBe('pin c a b');
  list.putBack('3-c');
  expect(shown()).toBe('pin a b c');
});

test('the total follows every change, and a muted chat counts only for a mention', async () => {
  const totals: number[] = [];
  eventBus.on(APP_EVENTS.MISSED_MESSAGE, (total) => totals.push(total));
  const mentions = (userId: string | null) => ({ entities: [{ type: 1, offset: 0, length: 1, userId }] }) as object;
  await load(at('a', 3, { unreadCount: 2 }), at('muted', 2, { unreadCount: 4, isMuted: 1 }), at('c', 1));

  onBus('NEW_MESSAGE', incoming('3-c', 5));
  onBus('NEW_MESSAGE', incoming('3-muted', 6, mentions(null)));
  onBus('NEW_MESSAGE', incoming('3-muted', 7, mentions('eve')));
  onBus('NEW_MESSAGE', incoming('3-muted', 8, mentions(ownId())));
  onBus('CHAT_MUTE_TOGGLED', { roomId: '3-c', muted: 1 });
  onBus('DELETE_ROOM', { roomID: '3-a' });
  list.onCountUndreadChats();

  expect([totals, shown()]).toEqual([[7, 3, 8, 3, 10, 9, 7, 7], 'muted c']);
});

test('a page that fails is asked for again, a bad entry is left out, and an empty page ends the list', async () => {
  await load(at('a', 9), null, at('broken', 8, { chatId: {} as never }));
  await stage.server.knobs.answerWith({ path: '/history/2', body: '<html>', contentType: 'text/html' });
  await pageIs(2, [at('a', 9), at('b', 7)]);
  await pageIs(3, []);

  const outcomes = [];
  for (let attempt = 0; attempt < 4; attempt++) outcomes.push(await list.fetchNextPageChats());

  expect([outcomes, shown(), await askedPages()]).toEqual([[false, true, false, false], 'a b', ['1', '2', '2', '3']]);
  expect(livingChats.byRoom.size).toBe(2);
});

test('a deletion does not make the paging skip the chat that has moved up', async () => {
  await load(at('a', 9), at('b', 8));
  onBus('DELETE_ROOM', { roomID: '3-a' });
  await pageIs(1, [at('b', 8), at('c', 7)]);
  await list.fetchNextPageChats();
  expect(shown()).toBe('b c');
});

test('nor do deletions of more chats than a page holds', async () => {
  await load(at('a', 9), at('b', 8));
  await pageIs(2, [at('c', 7), at('d', 6)]);
  await list.fetchNextPageChats();
  for (const id of ['a', 'b', 'c']) onBus('DELETE_ROOM', { roomID: `3-${id}` });
  await pageIs(1, [at('d', 6), at('e', 5)]);
  await pageIs(2, [at('f', 4)]);
  await list.fetchNextPageChats();
  await list.fetchNextPageChats();
  expect(shown()).toBe('d e f');
});

test('nor does a chat that has sunk below the loaded pages', async () => {
  await load(at('a', 9, { lastMessage: incoming('3-a', 9) }), at('b', 8));
  await chatIs('a', at('a', 1));
  onBus('DELETE_MESSAGE', { roomID: '3-a', messageID: messageId(9) });
  await expect.poll(shown).toBe('b a');
  await pageIs(1, [at('b', 8), at('c', 7)]);
  await list.fetchNextPageChats();
  expect(shown()).toBe('b c a');
});

test('a page does not undo the reading, pin or deletion that has overtaken it', async () => {
  await pageIs(1, [at('read', 9, { unreadCount: 3 }), at('gone', 8), at('pin', 7)]);
  await chatIs('read', at('read', 9, { unreadCount: 0 }));
  await chatIs('pin', at('pin', 7, { pinned: 1 }));
  const request = list.fetch();
  for (const roomID of ['3-read', '3-far'])
    onBus('READ_MESSAGES', { roomID, maxMessageId: messageId(9), unreadCount: 0 });
  onBus('DELETE_ROOM', { roomID: '3-gone' });
  onBus('CHAT_PIN_TOGGLED', { chatId: 'entry-pin', state: 1, pinned: 1 });
  await request;

  await expect.poll(() => [shown(), findListedChat('3-read')?.get('unreadCount')]).toEqual(['pin read', 0]);
  expect(await stage.server.requests('/chat/3-far')).toEqual([]);
});

test('nor does it show for a moment what a listed chat was before the user muted or pinned it', async () => {
  const before = [at('muted', 9), at('pin', 8), at('c', 7)];
  await load(...before);
  await pageIs(1, before);
  await chatIs('muted', at('muted', 9, { isMuted: 1 }));
  await chatIs('pin', at('pin', 8, { pinned: 1 }));
  await stage.server.knobs.hold('/user/history/1');
  const request = list.catchUp();
  onBus('CHAT_MUTE_TOGGLED', { roomId: '3-muted', muted: 1 });
  onBus('CHAT_PIN_TOGGLED', { chatId: 'entry-pin', state: 1, pinned: 1 });
  const undone = vi.fn();
  list.on('change:isMuted change:pinned', undone);
  await stage.server.knobs.release();
  await request;

  await expect.poll(async () => (await stage.server.requests('/chat/3-pin')).length).toBe(1);
  expect([shown(), findListedChat('3-muted')?.get('isMuted'), undone.mock.calls.length]).toEqual(['pin muted c', 1, 0]);
});

test('an unlisted chat that is read while it is being fetched does not stay unread', async () => {
  await load(at('a', 9));
  for (const unreadCount of [1, 0]) await chatIs('far', at('far', 10, { unreadCount }));
  await stage.server.knobs.hold('/chat/3-far');
  onBus('NEW_MESSAGE', incoming('3-far', 10));
  await expect.poll(() => stage.server.requests('/chat/3-far')).toHaveLength(1);
  onBus('READ_MESSAGES', { roomID: '3-far', maxMessageId: messageId(10), unreadCount: 0 });
  await stage.server.knobs.release();

  await expect.poll(() => findListedChat('3-far')?.get('unreadCount')).toBe(0);
});

test('an unlisted chat is fetched and leads; one that the server does not have gets no row', async () => {
  await load(at('pin', 1, { pinned: 1 }), at('a', 9));
  await chatIs('none');
  await chatIs('far', at('far', 2, { unreadCount: 2 }));

  onBus('NEW_ROOM', { roomID: '3-none' });
  await expect.poll(() => stage.server.requests('/chat/3-none')).toHaveLength(1);
  for (const second of [5, 6]) onBus('NEW_MESSAGE', incoming('3-far', second));

  await expect.poll(() => [shown(), livingChats.byRoom.size]).toEqual(['pin far a', 3]);
  expect([findListedChat('3-far')?.get('unreadCount'), (await stage.server.requests('/chat/3-far')).length]).toEqual([
    2, 1,
  ]);
});

test.each([false, true])(
  'a chat that comes late does not pass one that was written to meanwhile (at a second try: %s)',
  async (hasFailed) => {
    const { knobs, requests } = stage.server;
    await load(at('a', 9), at('b', 8));
    if (hasFailed) await knobs.answerWith({ path: '/chat/3-far', status: 500 });
    else await knobs.hold('/chat/3-far');
    await chatIs('far', at('far', 10));
    onBus('NEW_MESSAGE', incoming('3-far', 10));
    await expect.poll(() => requests('/chat/3-far')).toHaveLength(1);
    onBus('NEW_MESSAGE', incoming('3-b', 11));
    await knobs.release();

    await expect.poll(shown).toBe('b far a');
  },
);

test('what happens while the first page is on its way is not lost', async () => {
  await chatIs('a', at('a', 12, { unreadCount: 1 }));
  await chatIs('new', at('new', 11));
  await pageIs(1, [at('known', 10, { lastMessageId: messageId(10), unreadCount: 1 }), at('a', 9)]);
  const request = list.fetch();
  for (const [id, second] of [
    ['known', 10],
    ['new', 11],
    ['a', 12],
  ] as const)
    onBus('NEW_MESSAGE', incoming(`3-${id}`, second));
  await request;

  await expect.poll(() => [list.length, findListedChat('3-a')?.get('unreadCount')]).toEqual([3, 1]);
  expect(await stage.server.requests('/chat/3-known')).toEqual([]);
});

test.each([1, 2])(
  'who comes online while the chats are on their way is online in them (request %i)',
  async (requests) => {
    const ben = privateEntry('ben', {}, { onlineStatus: 0 });
    if (requests === 2) await load(ben);
    await pageIs(1, [ben]);
    const request = list.fetch();
    onSocket('ONLINE_STATUS', { userId: 'ben', status: 1, lastSeen: 5 });
    await request;
    await expect.poll(() => list.at(0).get('user')?.onlineStatus).toBe(1);
  },
);

test('a chat written into is listed at once, fetched with its echo, and never doubled by a page', async () => {
  await load(at('a', 9));
  const copy = new ChatModel(at('far', 1));
  onBus('NEW_LOCAL_MESSAGE', localCopy('3-far', 10));
  const row = findListedChat('3-far');
  expect([shown(), row === copy, row?.toJSON()]).toMatchObject([
    'far a',
    false,
    { title: 'far', lastMessageText: 'Text 10' },
  ]);

  await chatIs('far', at('far', 10));
  onBus('NEW_MESSAGE', outgoing('3-far', 10));
  await expect.poll(() => row?.id).toBe('entry-far');
  await pageIs(2, [at('far', 10)]);
  await list.fetchNextPageChats();
  expect([shown(), findListedChat('3-far') === row]).toEqual(['far a', true]);
});

test.each([true, false])('a new group opens once (announced by the server first: %s)', async (isServerFirst) => {
  await load(at('a', 9));
  const opened: unknown[] = [];
  channel('chats-channel').on(APP_EVENTS.ROOM_NAVIGATE_REQUEST, ({ roomID }) => {
    opened.push(roomID);
    attention.uncover();
  });
  // The group is that of a call on the full page, which stays there.
  layDialog(true);
  attention.events.once('uncover', () => opened.push('uncovered'));
  await chatIs('new', at('new', 10));
  if (isServerFirst) {
    onBus('NEW_ROOM', { roomID: '3-new' });
    await expect.poll(shown).toBe('new a');
  }
  onBus('NEW_LOCAL_ROOM', { roomID: '3-new' });
  onBus('NEW_ROOM', { roomID: '3-new' });
  await expect.poll(() => [opened, shown()]).toEqual([['3-new'], 'new a']);
});

test('the open chat outlives its list, follows the server, and is the record of the next list', async () => {
  await load(at('a', 9), at('b', 8));
  const open = findListedChat('3-b') as ChatModel;
  appStateManager.updateCurrentChat(open);

  list.release();
  onSocket('UPDATE_CHAT', { roomID: '3-b', name: 'Renamed' });
  expect([livingChats.byRoom.size, findListedChat('3-b'), open.toJSON().title]).toEqual([1, null, 'Renamed']);

  list = new ChatsCollection();
  await load(at('a', 9), at('b', 8, { unreadCount: 3 }));
  appStateManager.resetCurrentChat();
  expect([findListedChat('3-b') === open, open.get('unreadCount'), open.hasEnded]).toEqual([true, 3, false]);
  list.release();
  expect(livingChats.byRoom.size).toBe(0);
});

test('after an outage pages are merged until one has no news, and a chat that is gone leaves', async () => {
  await load(at('pin', 1, { pinned: 1 }), at('a', 9), at('gone', 8), at('b', 7), at('c', 6));
  await pageIs(1, [at('new', 12), at('b', 11, { unreadCount: 2 })]);
  await pageIs(2, [at('other', 10), at('a', 9)]);
  await pageIs(3, [at('c', 6), at('older', 5)]);
  await chatIs('gone');
  await chatIs('pin', at('pin', 1));

  onSocket('SOCKET_RECONNECT');

  await expect.poll(shown).toBe('new b other a c older pin');
  expect([await askedPages(), (await stage.server.requests('/user/missed')).length]).toEqual([['1', '1', '2', '3'], 1]);
});

test('after an outage the open chat is up to date, however far down it stands, and a closed one once it is opened', async () => {
  await load(at('a', 9), at('b', 8), at('open', 2), at('closed', 1));
  appStateManager.updateCurrentChat(list.get('3-open'));
  await pageIs(1, [at('a', 9), at('b', 8)]);
  await chatIs('open', groupEntry('open', { lastUpdate: 2 }, { readOnly: 1 }));

  onSocket('SOCKET_RECONNECT');

  await expect.poll(() => findListedChat('3-open')?.isReadOnlyChat()).toBe(true);
  expect(await stage.server.requests('/chat/3-closed')).toEqual([]);

  await chatIs('closed', groupEntry('closed', { lastUpdate: 1 }, { readOnly: 1 }));
  const closed = findListedChat('3-closed') as ChatModel;
  await expect.poll(() => closed.mayBeOutdated).toBe(true);
  onBus('APP_CURRENT_CHAT', closed);
  await expect.poll(() => closed.isReadOnlyChat()).toBe(true);
  for (const chat of [closed, findListedChat('3-a') as ChatModel]) onBus('APP_CURRENT_CHAT', chat);
  const asked = await Promise.all(['closed', 'a'].map((id) => stage.server.requests(`/chat/3-${id}`)));
  expect(asked.map(({ length }) => length)).toEqual([1, 0]);
});

test('what went during an outage far down the list leaves after a while, or as soon as it is opened', async () => {
  const below = [at('c', 7), at('gone', 6), at('d', 5), at('opened', 4)];
  await load(at('a', 9), at('b', 8));
  await pageIs(2, below);
  await list.fetchNextPageChats();
  await pageIs(1, [at('a', 9), at('b', 8)]);
  await stage.server.knobs.answerWith({ path: '/user/history/2', status: 502 });
  await pageIs(2, [at('c', 7), at('d', 5), at('opened', 4)]);
  for (const id of ['gone', 'opened']) await chatIs(id);

  await list.catchUp();
  expect(shown()).toBe('a b c gone d opened');
  onBus('APP_CURRENT_CHAT', findListedChat('3-opened') as ChatModel);
  await expect.poll(shown).not.toContain('opened');
  await expect.poll(shown).toBe('a b c d');
  expect(await askedPages()).toEqual(['1', '2', '1', '2', '2']);
});

test('a chat far down that was read or renamed elsewhere during an outage follows after a while', async () => {
  await load(at('a', 9), at('b', 8));
  await pageIs(2, [at('read', 7, { unreadCount: 3 }), at('named', 6), at('same', 5, { unreadCount: 1 })]);
  await list.fetchNextPageChats();
  const read = at('read', 7, { unreadCount: 0 });
  const named = groupEntry('named', { lastUpdate: 6 }, { name: 'Renamed' });
  await pageIs(1, [at('a', 9), at('b', 8)]);
  await pageIs(2, [read, named, at('same', 5, { unreadCount: 1 })]);
  await chatIs('read', read);
  await chatIs('named', named);

  await list.catchUp();

  const rows = () => ['read', 'named', 'same'].map((id) => findListedChat(`3-${id}`)?.toJSON());
  await expect.poll(rows).toMatchObject([{ unreadCount: 0 }, { title: 'Renamed' }, { title: 'same', unreadCount: 1 }]);
  expect(await stage.server.requests('/chat/3-same')).toEqual([]);
});

test('a catch-up that fails half way is made whole by the next one', async () => {
  await load(at('a', 9), at('b', 8), at('c', 7));
  await pageIs(1, [at('a', 12, { unreadCount: 1 })]);
  await stage.server.knobs.answerWith({ path: '/user/history/2', status: 502 });
  await list.catchUp();

  await pageIs(1, [at('a', 12, { unreadCount: 1 })]);
  await pageIs(2, [at('b', 11, { unreadCount: 2 })]);
  await pageIs(3, [at('c', 7)]);
  await list.catchUp();

  expect(findListedChat('3-b')?.get('unreadCount')).toBe(2);
});

test('a saved room record is merged into its chat', async () => {
  await load(at('a', 9));
  expect(list.updateChat({ _id: 'other' })).toBeNull();
  expect(list.updateChat({ _id: 'a', name: 'New', deletedUsers: ['ben'] })?.get('room')).toMatchObject({
    name: 'New',
    users: [{ id: ownId() }],
  });
});
