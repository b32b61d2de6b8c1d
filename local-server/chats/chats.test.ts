/*
 * Runs a whole server with a few people and checks the chats through its routes and events: totals
 * and muting, pins, clearing, search, and what guests may open. The knobs write messages for any
 * person directly, while ask and emit go the way a client would. Each test starts its own server,
 * so no state passes between them.
 */
import { expect, test } from 'vitest';
import { connect, connectGuest, type Json, startWithPeople } from '../testing';

test('list, missed count and event agree; a muted chat counts only while its last message mentions the user', async () => {
  const { server, anna, ben, knobs, room } = await startWithPeople();
  async function totals() {
    const { historyUnreadCount, messageUnreadCount } = (await anna.news()).updateCounters?.at(-1) ?? {};
    expect(await anna.ask('GET /user/missed')).toMatchObject({
      chatCount: historyUnreadCount,
      messageCount: messageUnreadCount,
    });
    // The route for missed messages, the list and the latest event must all give the same total.
    expect((await anna.ask('GET /user/history/1')).totalUnreadCount).toBe(messageUnreadCount);
    return [historyUnreadCount, messageUnreadCount];
  }
  knobs.write(ben.id, anna.id, 'Private');
  knobs.write(ben.id, room, 'One');
  knobs.write(ben.id, room, 'Two');
  // One private message and two in the room make two chats and three messages.
  expect(await totals()).toEqual([2, 3]);

  await anna.ask(`POST /history/${room}/notification`, { action: 'mute' });
  // Muting takes the room and its two messages out, and the private chat is left.
  expect(await totals()).toEqual([1, 1]);
  expect(server.issueSession(anna.id).user.muted).toEqual([{ id: server.roomId, chatType: '3', roomID: room }]);
  // The entity covers all four characters of the text. As the last message now mentions her, the
  // muted room counts again with all its unread messages: 1 + 3 = 4, in two chats.
  const { _id } = knobs.write(ben.id, room, '@all', { entities: [{ type: 1, offset: 0, length: 4 }] });
  expect(await totals()).toEqual([2, 4]);
  // With the mention gone, the last message is an ordinary one again and the muted room drops out.
  await ben.emit('deleteMessage', { messageID: [_id], delForAll: true });
  expect(await totals()).toEqual([1, 1]);
});

test('four chats can be pinned, the latest on top; a fifth needs a swap', async () => {
  const { server, anna, knobs } = await startWithPeople();
  for (const { id } of server.accounts.slice(1, 6)) knobs.write(id, anna.id, 'Hello');
  const order = async (): Promise<string[]> => (await anna.ask('GET /user/history/1')).list.map(({ _id }: Json) => _id);
  const [a, b, c, d, e, ...rest] = await order();

  for (const chatId of [a, b, c, d]) await anna.emit('pinned', { chatId, state: 1 });
  // The second device is connected before the fifth pin is tried, so it would receive the refusal
  // if that went to all of the user's devices.
  const otherDevice = await connect(server, 'anna');
  expect(await anna.emit('pinned', { chatId: e, state: 1 })).toEqual({ pinned_failed: [{ chatId: e, code: 4000133 }] });
  expect((await otherDevice.news()).pinned_failed).toBeUndefined();
  // The pins were set in the order a, b, c, d, so d is on top. The refused e stays first among the
  // unpinned.
  expect(await order()).toEqual([d, c, b, a, e, ...rest]);
  await anna.emit('pinned_swap', { chatId: e, pinChatId: c });
  // The swap gives e a fresh pin time, above the three that remain, and c falls back to its place
  // by date.
  expect(await order()).toEqual([e, d, b, a, c, ...rest]);
});

test('a deleted private chat stays for the other side, and comes back with new messages only', async () => {
  const { anna, ben, knobs, pair } = await startWithPeople();
  knobs.write(ben.id, anna.id, 'Old');
  await anna.ask(`DELETE /history/${pair}`);
  expect((await anna.news()).history_deleted).toMatchObject([{ roomID: pair }]);
  expect(await anna.chat(pair)).toBeUndefined();

  const { _id } = knobs.write(ben.id, anna.id, 'New');
  // The old message stays behind the mark of the deletion, so only the new one is unread.
  expect(await anna.chat(pair)).toMatchObject({ unreadCount: 1, chatId: ben.id, lastMessage: { messageId: _id } });
  expect((await anna.ask(`GET /message/list/${pair}/0/new`)).messages).toHaveLength(1);
  // The mark belongs to one user's entry, so the other side still has both messages.
  expect((await ben.ask(`GET /message/list/${pair}/0/new`)).messages).toHaveLength(2);
});

test('the search is blind to case in both alphabets, reads enciphered texts, and finds only what the user may see', async () => {
  const { server, anna, ben, yulia, knobs, room } = await startWithPeople();
  const find = async (type: number, keyword: string, who = anna) => {
    const { status: _, ...sections } = await who.ask(`GET /search?type=${type}&keyword=${encodeURIComponent(keyword)}`);
    // The answer has one section, whose name depends on the type, so the first value is taken
    // whatever it is called.
    return Object.values<Json>(sections)[0].list;
  };
  const own = knobs.write(anna.id, ben.id, 'Смета готова');
  const inRoom = knobs.write(ben.id, room, 'А где СМЕТА?');

  // The later message comes first. In the private chat, user is the other person although the
  // searcher wrote the message.
  expect(await find(3, 'смета')).toMatchObject([
    { _id: inRoom._id, room: { name: 'Weekly sync' } },
    { _id: own._id, userID: anna.id, user: { _id: ben.id }, history_docs: { lastMessage: { _id: own._id } } },
  ]);
  for (const keyword of ['СОКОЛ', 'vera', '103', 'руководитель']) {
    expect(await find(1, keyword)).toMatchObject([{ name: 'Вера Соколова' }]);
  }
  // The room's name doesn't contain the keyword. It is found through the name of a member.
  expect(await find(2, 'okafor')).toMatchObject([{ roomID: room, users: expect.arrayContaining(['Ben Okafor']) }]);
  expect(await find(6, 'избр')).toMatchObject([{ roomID: `4-${anna.id}` }]);
  const guest = await connectGuest(server, server.links.plain);
  // The first two searches are by somebody outside the chat and the room, and the third is by a
  // guest, who finds no users. The last shows that a percent sign is matched as itself and is no
  // wildcard.
  expect([
    await find(3, 'смета', yulia),
    await find(2, 'weekly', yulia),
    await find(1, 'a', guest),
    await find(1, '%'),
  ]).toEqual([[], [], [], []]);
  // The total leaves out the room's members as well, not just the list.
  expect((await anna.ask(`GET /user/list/1?excludeRoomIds=${room}`)).total).toBe(12);
});

test("a user's own details name the muted chats, and tell nobody else of them", async () => {
  const { anna, ben, room } = await startWithPeople();
  await anna.ask(`POST /history/${room}/notification`, { action: 'mute' });
  expect((await anna.ask(`GET /user/detail/${anna.id}`)).muted).toMatchObject([{ roomID: room }]);
  expect((await ben.ask(`GET /user/detail/${anna.id}`)).muted).toBeUndefined();
});

test('a guest has a chat with the inner members of the own rooms, and with nobody else', async () => {
  const { server, anna, yulia } = await startWithPeople();
  const guest = await connectGuest(server, server.links.plain);
  // The id of a private chat puts the older account first, and the guest has only just been
  // created.
  const open = async ({ id }: { id: string }) =>
    (await guest.ask(`GET /message/list/1-${id}-${guest.id}/0/new`)).status;
  // The guest shares a room with the first but not with the second. In the third case no other id
  // is left in the roomID, so chatOf takes the guest as the other side and refuses, since a guest
  // is not an inner user.
  expect([await open(anna), await open(yulia), await open(guest)]).toEqual([200, 403, 403]);
});
