/*
 * Runs the chat, contact and search records against a test server and renders nothing, so what is
 * checked is the data alone. `beforeEach` signs in, waits for the socket and puts a new, still
 * empty collection in `list`. A test then loads that list, lets other accounts act through
 * `stage.server.knobs`, and polls the records until the events have come through. The comparisons
 * go two ways: against fixed values, and against a second list that is loaded after the events.
 */
import type Backbone from 'backbone';
import { beforeEach, expect, test, vi } from 'vitest';
import { socketIOManager } from '../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../core/bus';
import { stageWithServerEachTest } from '../testing';
import { type ChatModel, ChatsCollection, ContactsCollection, GlobalSearchModel, missedCounters } from './chats';
import { livingChats } from './chats/record/BaseChatModel';
import { livingUsers } from './users';

const stage = stageWithServerEachTest();
/**
 * A function rather than a constant, so that the ids are read from `stage.server` when a test asks
 * for them.
 */
const people = () => ({
  anna: stage.server.accounts[0].id,
  ben: stage.server.accounts[1].id,
  vera: stage.server.accounts[2].id,
});
let list: ChatsCollection;

const chatOf = (roomID: string) => list.getModelByRoomID(roomID) as ChatModel;
const titles = () => list.order.slice().map((chat) => chat.toJSON().title);

/** The framework offers no way to ask for its listeners. */
const countListeners = () =>
  [eventBus, channel('socket-channel'), channel('chats-channel')].flatMap((source) =>
    Object.values(Reflect.get(source, '_events') ?? {}).flat(),
  ).length;

/**
 * Backbone passes the event's name first to an 'all' handler. Names are compared whole, so
 * 'change' does not match 'change:unreadCount'. The returned array goes on filling after the call,
 * in the order of the events.
 */
function watch(record: Backbone.Model, names: string): string[] {
  const heard: string[] = [];
  record.on('all', (name: string) => names.split(' ').includes(name) && heard.push(name));
  return heard;
}

async function loadAll(chats: ChatsCollection): Promise<ChatsCollection> {
  // The condition does the work: pages are fetched one after another until an answer is falsy.
  while (await chats.fetchNextPageChats());
  return chats;
}

/** What the rows of a list would show, from the top down. */
const rowsOf = (chats: ChatsCollection) =>
  chats.order.slice().map((chat) => {
    const { title, lastMessageText, lastUpdaterId, muted, draftMessage, unreadCount, unreadMentionsCount } =
      chat.toJSON();
    const isSeen = Boolean(chat.get('lastOutgoingMessageSeenBy'));
    // Boolean makes a mark that is undefined equal to one that is false, since a followed chat and
    // a loaded one may differ in that alone.
    return {
      title,
      lastMessageText,
      lastUpdaterId,
      muted,
      draftMessage,
      unreadCount,
      isMentioned: Boolean(unreadMentionsCount),
      isSeen,
      pinned: chat.get('pinned'),
    };
  });

beforeEach(async () => {
  await stage.signIn();
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  // A test lets the server send events straight away, so the socket has to be logged in before the
  // test begins.
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);
  list = new ChatsCollection();
});

test("without any screen, Ben's message, read mark, rename and presence arrive in the right records, once", async () => {
  const { knobs, roomId } = stage.server;
  const { anna, ben } = people();
  const { roomID } = await knobs.write(anna, ben, 'Lunch?');
  await knobs.type(ben, anna, false);
  // Counted before the records exist, so that an equal number later shows that making and loading
  // them added no listener to these buses.
  const listenersBefore = countListeners();
  const [contacts, search] = [new ContactsCollection(), new GlobalSearchModel({ searchType: 1 })];
  await Promise.all([loadAll(list), contacts.fetch(), search.fetch({ searchStr: 'benjamin' })]);
  const [chat, group, contact, hit] = [chatOf(roomID), chatOf(`3-${roomId}`), contacts.get(ben), search.users.get(ben)];
  const heard = watch(
    chat,
    'change:lastOutgoingMessageSeenBy change:unreadCount change:user.name change:user.onlineStatus',
  );
  const heardByGroup = watch(group, 'change');

  await knobs.read(ben, anna);
  // Waiting here fixes the order in `heard`: the read mark has changed before Ben's message
  // changes the count.
  await expect.poll(() => chat.get('lastOutgoingMessageSeenBy')).toBe(true);
  await knobs.write(ben, anna, 'At one');
  await knobs.updateUser(ben, { name: 'Benjamin O.' });
  await knobs.goOnline(ben);
  // Presence is sent last. Once it shows, the message and the rename are expected to be in place,
  // and the checks below need no polling.
  await expect.poll(() => chat.getChatInfo().description).toBe('online');

  expect(chat.toJSON()).toMatchObject({ title: 'Benjamin O.', lastMessageText: 'At one', unreadCount: 1 });
  expect(contact.attributes).toMatchObject({ name: 'Benjamin O.', onlineStatus: 1, unreadCount: 1 });
  expect(hit.attributes).toMatchObject({ name: 'Benjamin O.', onlineStatus: 1 });
  expect(missedCounters.attributes).toEqual({ chatCount: 1, messageCount: 1, conferenceCount: 0 });
  // The comparison is exact in order and number, so a change that was delivered twice would fail
  // it. The seen mark is listed twice because it changes again when Ben's message becomes the last
  // one.
  expect(heard).toEqual([
    'change:lastOutgoingMessageSeenBy',
    'change:unreadCount',
    'change:lastOutgoingMessageSeenBy',
    'change:user.name',
    'change:user.onlineStatus',
  ]);
  expect([heardByGroup, countListeners()]).toEqual([[], listenersBefore]);

  // With the three owners released, the missed total must still go from 1 to 2, while `heard`
  // stays at its five entries and both indexes are empty.
  for (const owner of [list, contacts, search]) owner.release();
  await knobs.write(ben, anna, 'Or two');
  await expect.poll(() => missedCounters.get('messageCount')).toBe(2);
  expect([heard.length, livingChats.byRoom.size, livingUsers.size, countListeners()]).toEqual([
    5,
    0,
    0,
    listenersBefore,
  ]);
});

test('a list that has followed the events equals one that is loaded afterwards', async () => {
  const { knobs, roomId } = stage.server;
  const { anna, ben, vera } = people();
  const groupID = `3-${roomId}`;
  await loadAll(list);

  const first = await knobs.write(ben, anna, 'One');
  await expect.poll(() => titles()[0]).toBe('Ben Okafor');
  // The elements are evaluated from left to right, each awaited, so 'Two' is written before
  // 'Three'.
  const [second, third] = [await knobs.write(ben, anna, 'Two'), await knobs.write(ben, anna, 'Three')];
  await knobs.read(anna, ben, first._id);
  // Both ids go in one event. The row's last text must then fall back to a message that remains.
  await knobs.emitAs(ben, 'deleteMessage', { messageID: [second._id, third._id], userID: ben, delForAll: true });
  await knobs.renameRoom(anna, roomId, 'Monday sync');
  await knobs.requestAs(vera, `POST /room/${roomId}/leave`, {});
  await knobs.write(ben, groupID, '@all look', { entities: [{ type: 1, offset: 0, length: 4, roomID: groupID }] });
  await knobs.requestAs(anna, `POST /history/${groupID}/notification`, { action: 'mute' });
  await knobs.emitAs(anna, 'draft', { roomID: first.roomID, draftMessage: { message: 'Soon' } });
  await knobs.emitAs(anna, 'pinned', { chatId: chatOf(`4-${anna}`).id, state: 1 });
  await knobs.write(anna, vera, 'Why?');
  await knobs.read(vera, anna);
  await knobs.type(ben, groupID);
  // Typing is sent last and is no part of `rowsOf`; its arrival tells that the events before it
  // have been handed over.
  await expect.poll(() => chatOf(groupID).typingUsers.pluck('userName')).toEqual(['Ben Okafor']);

  const followed = list;
  // Four rows: Ben, Vera, the group and the chat under Anna's own id.
  await expect.poll(() => followed.length).toBe(4);
  const totals = vi.fn();
  // `rowsOf` copies the values, so `loaded` is a fixed picture, while the followed list is read
  // anew at each poll.
  const loaded = rowsOf(await loadAll(new ChatsCollection()));
  await expect.poll(() => rowsOf(followed)).toEqual(loaded);
  // Attached only after the rows agree, so that the single call expected below comes from
  // `onCountUndreadChats`.
  eventBus.on(APP_EVENTS.MISSED_MESSAGE, totals);
  followed.onCountUndreadChats();
  expect(totals.mock.calls).toEqual([[missedCounters.get('messageCount')]]);
});

test("deleting her own message on another device leaves Anna's unread ones counted", async () => {
  const { knobs } = stage.server;
  const { anna, ben } = people();
  await knobs.write(ben, anna, 'One');
  const own = await knobs.write(anna, ben, 'Busy');
  await knobs.write(ben, anna, 'Two');
  await loadAll(list);

  // The listener is set before the deletion is sent, or the event could pass unheard.
  const told = new Promise((resolve) => eventBus.once(APP_EVENTS.DELETE_MESSAGE, resolve));
  await knobs.emitAs(anna, 'deleteMessage', { messageID: [own._id], userID: anna, delForAll: true });
  // The count is 2 before the deletion as well, so polling without this wait would succeed at once
  // and prove nothing.
  await told;
  await expect.poll(() => chatOf(own.roomID).get('unreadCount')).toBe(2);
});

test('what Ben writes while the socket is down is counted afterwards', async () => {
  const { knobs, roomId } = stage.server;
  const { anna, ben } = people();
  await loadAll(list);

  await knobs.cutLine();
  // Unless the client has noticed the cut, the messages might still arrive as ordinary events.
  await expect.poll(() => socketIOManager.isLoginned).toBe(false);
  // Two messages for the group and one for Anna make the total of 3. Ben's direct one is written
  // last, which puts his row on top.
  for (const to of [`3-${roomId}`, `3-${roomId}`, anna]) await knobs.write(ben, to, 'Are you there?');
  await knobs.restoreLine();

  await expect.poll(() => missedCounters.get('messageCount')).toBe(3);
  await expect
    .poll(() => rowsOf(list).map((row) => [row.title, row.unreadCount]))
    .toEqual([
      ['Ben Okafor', 1],
      ['Weekly sync', 2],
      ['Saved Messages', 0],
    ]);
});
