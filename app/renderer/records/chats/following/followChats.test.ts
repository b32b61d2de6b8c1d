import Backbone from 'backbone';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { offlineManager } from '../../../connection/offline';
import { encryptText } from '../../../core/cipher';
import { stageWithServerEachTest } from '../../../testing';
import {
  type ChatAttributes,
  type ChatMessage,
  ChatModel,
  ChatsCollection,
  conferenceOf,
  followConferences,
  learnReadingMark,
} from '..';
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

const stage = stageWithServerEachTest();
const roomID = '3-g';
const chatWith = (fields?: ChatAttributes) => new ChatModel(groupEntry('g', fields), { parse: true });
const serverHas = (fields: ChatAttributes) =>
  stage.server.knobs.answerWith({ path: `/chat/${roomID}`, body: answerOf([groupEntry('g', fields)]) });
const counts = (chat: ChatModel) => [chat.get('unreadCount') ?? 0, chat.get('unreadMentionsCount') ?? 0];

beforeEach(async () => void (await stage.signIn()));
afterEach(() => void vi.useRealTimers());

const mention = (userId?: string, room = roomID) => ({
  entities: [{ type: 1, offset: 0, length: 1, userId, roomID: room }],
});

test.each<[string, () => ChatMessage, ChatAttributes, number[]]>([
  ['a text', () => ({}), {}, [1, 0]],
  ['a text in the open chat', () => mention(), { isActive: true }, [0, 0]],
  ['a mention of everybody', () => mention(), {}, [1, 1]],
  ['a mention of another user', () => mention('eve'), {}, [1, 0]],
  ['a mention in another room', () => mention(ownId(), '3-h'), {}, [1, 0]],
  ['a mention in both ways', () => ({ ...mention(ownId()), mentionedUserId: ownId() }), {}, [1, 2]],
  ['a service message', () => ({ ...mention(), type: 6, serviceMessage: { actionType: 1 } }), {}, [1, 0]],
  ['an own message', () => outgoing(roomID, 5), {}, [0, 0]],
])('%s is counted once, and neither its repeat nor an older one is', (_name, fields, state, counted) => {
  const chat = chatWith().set(state);
  const changed = vi.fn();
  chat.on('change', changed);
  for (const second of [5, 5, 4]) onBus('NEW_MESSAGE', incoming(roomID, second, fields()));
  expect([counts(chat), chat.get('lastMessage')?.message, changed.mock.calls.length]).toEqual([counted, 'Text 5', 1]);
});

test('two messages that arrive in reverse order count as two', async () => {
  const chat = chatWith();
  await serverHas({ lastMessage: incoming(roomID, 5), unreadCount: 2 });
  for (const second of [5, 4]) onBus('NEW_MESSAGE', incoming(roomID, second));
  await expect.poll(() => counts(chat)).toEqual([2, 0]);
});

test.each<[ChatMessage, boolean]>([
  [{}, false],
  [{ type: 5 }, true],
  [{ type: 3 }, true],
  [{ type: 6 }, true],
  [{ senderType: 2 }, true],
  [{ type: 2, message: '' }, true],
  [{ type: 4 }, true],
])('after an own message with %o the draft stays: %s', (fields, stays) => {
  const chat = chatWith({ draftMessage: { message: 'a' } });
  onBus('NEW_MESSAGE', outgoing(roomID, 5, fields));
  expect(chat.has('draftMessage')).toBe(stays);
});

test("an own message shows its way to the reader, and only the server's id becomes the read mark", () => {
  const chat = chatWith({ lastReadMessageId: messageId(1) }).set({ isActive: true });
  onBus('NEW_LOCAL_MESSAGE', localCopy(roomID, 5));
  onBus('NEW_LOCAL_MESSAGE', localCopy(roomID, 6));
  expect(chat.get('lastReadMessageId')).toBe(messageId(1));

  onBus('NEW_MESSAGE', outgoing(roomID, 5));
  onBus('UPDATE_MESSAGE', { ...localCopy(roomID, 6), isSending: false, isFailed: true });
  expect(chat.toJSON()).toMatchObject({ lastMessageText: 'Text 6', lastMessageIsFailed: true });

  onBus('NEW_MESSAGE', outgoing(roomID, 6));
  onBus('READ_MESSAGES', { roomID, maxMessageId: messageId(5) });
  expect([chat.get('lastReadMessageId'), chat.get('lastOutgoingMessageSeenBy')]).toEqual([messageId(6), 0]);
  onBus('READ_MESSAGES', { roomID, maxMessageId: messageId(6) });
  expect(chat.get('lastOutgoingMessageSeenBy')).toBe(true);
});

test('a message from another device takes the place of an earlier one that has not left here', () => {
  const chat = chatWith();
  onBus('NEW_LOCAL_MESSAGE', localCopy(roomID, 5));
  onBus('NEW_MESSAGE', outgoing(roomID, 9));
  onBus('UPDATE_MESSAGE', { ...localCopy(roomID, 5), isSending: false, isFailed: true });
  expect(chat.toJSON()).toMatchObject({ lastMessageText: 'Text 9' });
});

test.each([
  ['all', 0, messageId(5)],
  ['not all', 1, messageId(3)],
])('a message from another device is the last one read when %s before it was', (_name, unreadCount, lastReadId) => {
  const chat = chatWith({ unreadCount, lastReadMessageId: messageId(3) });
  onBus('NEW_MESSAGE', outgoing(roomID, 5));
  expect(chat.get('lastReadMessageId')).toBe(lastReadId);
});

test('the row follows the upload of the file that it names, and of no other', () => {
  const chat = chatWith();
  for (const second of [5, 6]) onBus('NEW_LOCAL_MESSAGE', { ...localCopy(roomID, second), isFileUploading: true });
  onBus('UPDATE_PREVIEW_MESSAGE', { ...localCopy(roomID, 6), fileUploadProgress: 40 });
  onBus('UPDATE_PREVIEW_MESSAGE', { ...localCopy(roomID, 5), fileUploadProgress: 90 });
  expect(chat.get('lastMessage')).toMatchObject({ isFileUploading: true, fileUploadProgress: 40 });
});

test.each<[string, (chat: ChatModel) => PromiseLike<unknown> | undefined]>([
  ['its first fetch', (chat) => chat.fetch()],
  ['the question how far it was read', learnReadingMark],
])(
  'what a new record hears during %s is not undone by the older answer, and is asked for anew',
  async (_name, read) => {
    await serverHas({ room: { name: 'Old' }, lastMessage: incoming(roomID, 5), unreadCount: 5 });
    await serverHas({ room: { name: 'New' }, lastMessage: incoming(roomID, 6), unreadCount: 6 });
    await stage.server.knobs.hold(`/chat/${roomID}`);
    const chat = new ChatModel({ roomID });
    const answer = read(chat);
    await expect.poll(() => stage.server.requests(`/chat/${roomID}`)).toHaveLength(1);
    onBus('UPDATE_CHAT', { roomID, name: 'New' });
    onBus('NEW_MESSAGE', incoming(roomID, 6));
    const shown = () => [chat.get('room')?.name, chat.get('lastMessage')?.message, counts(chat)[0]];
    await stage.server.knobs.release();
    await answer;
    expect(shown()).toEqual(['New', 'Text 6', 6]);
    await expect.poll(() => stage.server.requests(`/chat/${roomID}`)).toHaveLength(2);
    await expect.poll(shown).toEqual(['New', 'Text 6', 6]);
  },
);

test('a room that opens its messages again shows what the server had kept back', async () => {
  const chat = new ChatModel(groupEntry('g', {}, { mobileOnlyMessageAccess: 1 }), { parse: true });
  await serverHas({ lastMessage: incoming(roomID, 5), unreadCount: 3 });
  onBus('UPDATE_CHAT', { roomID, mobileOnlyMessageAccess: 0 });
  await expect.poll(() => [chat.get('lastMessage')?.message, counts(chat)]).toEqual(['Text 5', [3, 0]]);
});

test('a burst of one second that a fetched entry has counted is not counted again', () => {
  const burst = [1, 2, 3].map((turn) =>
    incoming(roomID, 5, { _id: messageId(5).replace(/.$/, String(turn)), created: 5000 + turn }),
  );
  const chat = chatWith({ lastMessage: burst[1], unreadCount: 2 });
  for (const message of burst) onBus('NEW_MESSAGE', message);
  expect(counts(chat)).toEqual([3, 0]);
});

test.each<[string, () => ChatMessage, string, boolean]>([
  ['has nothing newer', () => incoming(roomID, 4), 'Text 5', true],
  ['has it after all', () => outgoing(roomID, 5), 'Text 5', false],
  ['has a newer one', () => incoming(roomID, 6), 'Text 6', false],
])('the row of an unconfirmed message, when the server %s', async (_name, serversLast, text, isFailed) => {
  const chat = chatWith({ lastMessage: incoming(roomID, 4), lastUpdate: 4 });
  onBus('NEW_LOCAL_MESSAGE', localCopy(roomID, 5));
  await serverHas({ lastMessage: serversLast() });
  await chat.fetch();
  onBus('UPDATE_MESSAGE', { ...localCopy(roomID, 5), isSending: false, isFailed: true });

  const { lastMessageText, lastMessageIsFailed } = chat.toJSON();
  expect([lastMessageText, Boolean(lastMessageIsFailed)]).toEqual([text, isFailed]);
});

test.each([{ messageID: '_ 5' }, { messageID: messageId(5), localID: '_ 5' }])(
  'the deletion %o takes an unconfirmed message out of the row',
  async (deletion) => {
    const entry = { lastMessage: incoming(roomID, 4), lastUpdate: 4 };
    const chat = chatWith(entry);
    onBus('NEW_LOCAL_MESSAGE', localCopy(roomID, 5));
    await serverHas(entry);
    onBus('DELETE_MESSAGE', { roomID, ...deletion });
    await expect.poll(() => chat.toJSON().lastMessageText).toBe('Text 4');
  },
);

test("an edit of a document's caption reaches the row, with its entities", () => {
  const chat = chatWith({ lastMessage: incoming(roomID, 5, { type: 7, ...mention() }) });
  onBus('UPDATE_MESSAGE', incoming(roomID, 5, { type: 7, message: 'Edited', entities: [] }));
  expect(chat.toJSON()).toMatchObject({ lastMessageText: 'Edited', entities: [] });
});

test('an edit changes the row only for the last message', () => {
  const chat = chatWith({ lastMessage: incoming(roomID, 5) });
  for (const second of [5, 4])
    onBus('UPDATE_MESSAGE', incoming(roomID, second, { message: encryptText(`Edit ${second}`) }));
  expect(chat.toJSON().lastMessageText).toBe('Edit 5');
});

test('an edit of an unread message that now calls on the user marks the row', async () => {
  const chat = chatWith({ unreadCount: 2, lastReadMessageId: messageId(3), lastMessage: incoming(roomID, 5) });
  await stage.server.knobs.answerWith({ path: '/unreadmentions', body: answerOf([{}]) });
  onBus('UPDATE_MESSAGE', incoming(roomID, 4, mention(ownId())));
  await expect.poll(() => counts(chat)).toEqual([2, 1]);
});

const sameSecondId = `${messageId(3).slice(0, -1)}f`;
test.each([
  ['our own', 2, { maxMessageId: messageId(9), unreadCount: 0, unreadMentionsCount: 0 }, [0, 0], messageId(9)],
  ['our own of the same second', 2, { maxMessageId: sameSecondId, unreadCount: 1 }, [1, 1], sameSecondId],
  ['our own without a message', 2, { unreadCount: 1 }, [1, 1], messageId(3)],
  ["another's while we have unread ones", 2, { maxMessageId: messageId(9) }, [2, 1], messageId(3)],
  ["another's while we have none", 0, { maxMessageId: messageId(9), unreadCount: null }, [0, 1], messageId(9)],
  ["another's of the same second", 0, { maxMessageId: sameSecondId }, [0, 1], messageId(3)],
])('the read notice that is %s', (_name, unreadCount, notice, counted, lastReadId) => {
  const chat = chatWith({ unreadCount, unreadMentionsCount: 1, lastReadMessageId: messageId(3) });
  onBus('READ_MESSAGES', { roomID, ...notice });
  expect([counts(chat), chat.get('lastReadMessageId')]).toEqual([counted, lastReadId]);
});

test('deleted unread messages lower the counter, and their mentions are counted by one request', async () => {
  const chat = chatWith({
    unreadCount: 4,
    unreadMentionsCount: 3,
    lastReadMessageId: messageId(3),
    lastMessage: incoming(roomID, 9),
  });
  await stage.server.knobs.answerWith({ path: '/unreadmentions', body: answerOf([{}, { deletedForAll: 1 }]) });

  for (const id of [messageId(2), messageId(4), '_ local']) onBus('DELETE_MESSAGE', { roomID, messageID: id });
  onBus('DELETE_MESSAGE', { roomID, _id: messageId(5) });

  await expect.poll(() => counts(chat)).toEqual([2, 1]);
  expect(await stage.server.requests('/unreadmentions')).toHaveLength(1);
});

test('a deleted last message is replaced in all records of the room by one request, once the network is there', async () => {
  const chats = [1, 2].map(() => chatWith({ lastMessage: incoming(roomID, 9) }));
  chats[0]?.set({ isActive: true });
  await serverHas({ lastMessage: incoming(roomID, 8) });
  offlineManager.showStatus = true;

  onBus('DELETE_MESSAGE', { roomID, messageID: messageId(9) });
  expect(await stage.server.requests(`/chat/${roomID}`)).toEqual([]);
  offlineManager.showStatus = false;
  window.dispatchEvent(new Event('online'));

  await expect.poll(() => chats.map((chat) => chat.toJSON().lastMessageText)).toEqual(['Text 8', 'Text 8']);
  expect(chats.map((chat) => chat.get('isActive'))).toEqual([true, false]);
  expect(await stage.server.requests(`/chat/${roomID}`)).toHaveLength(1);
});

test('a deleted last message is replaced also when the server fails at first', async () => {
  const chat = chatWith({ lastMessage: incoming(roomID, 9), unreadCount: 2 });
  await stage.server.knobs.answerWith({ path: `/chat/${roomID}`, status: 500 });
  await serverHas({ lastMessage: incoming(roomID, 8), unreadCount: 1 });
  onBus('DELETE_MESSAGE', { roomID, messageID: messageId(9) });
  await expect
    .poll(() => [chat.toJSON().lastMessageText, ...counts(chat)], { timeout: 5000 })
    .toEqual(['Text 8', 1, 0]);
});

test('an answer that a message has overtaken is not taken, and the server is asked again', async () => {
  const chat = chatWith();
  onBus('DRAFT', { roomID, draftMessage: { message: 'a' }, lastUpdate: 7 });
  expect([chat.get('draftMessage'), chat.get('lastUpdate')]).toEqual([{ message: 'a' }, 7]);
  const seen: unknown[] = [];
  chat.on('change:unreadCount', () => seen.push(chat.get('unreadCount')));
  await serverHas({ unreadCount: 0 });
  await serverHas({ unreadCount: 5 });
  await stage.server.knobs.hold(`/chat/${roomID}`);

  onBus('DRAFT', { roomID, draftMessage: null });
  await expect.poll(() => stage.server.requests(`/chat/${roomID}`)).toHaveLength(1);
  onBus('NEW_MESSAGE', incoming(roomID, 9));
  await stage.server.knobs.release();

  await expect.poll(() => seen).toEqual([1, 5]);
  expect(chat.has('draftMessage')).toBe(false);
});

test('typing ends with its stop or 30 s after its last notice, and no timer outlives the record', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const chat = chatWith();
  const types = (userID: string, type = 1) =>
    onBus('MESSAGE_TYPING', { roomID, userID, userName: userID, type, action: 'typing' });
  const typing = () => chat.typingUsers.pluck('userName');

  for (const userID of ['ben', 'eve', 'tom', ownId()]) types(userID);
  types('tom', 0);
  vi.advanceTimersByTime(20_000);
  types('eve');
  expect(typing()).toEqual(['ben', 'eve']);
  vi.advanceTimersByTime(10_000);
  expect(typing()).toEqual(['eve']);

  chat.release();
  expect(vi.getTimerCount()).toBe(0);
});

test('events without a room, or of rubbish, change nothing and stop nothing', () => {
  const chat = chatWith();
  const names = ['NEW_MESSAGE', 'READ_MESSAGES', 'DRAFT', 'DELETE_MESSAGE', 'DELETE_ROOM', 'CHAT_PIN_TOGGLED'] as const;
  const before = { ...chat.attributes };
  for (const payload of [undefined, null, 5, { roomID: {} }, { roomID: 'constructor' }]) {
    for (const name of names) onBus(name, payload as never);
    onSocket('UPDATE_CHAT', payload);
  }
  expect(chat.attributes).toEqual(before);
});

test('a chat that is muted elsewhere follows, whether the server names the room, the group or the person', () => {
  const [group, ben] = [chatWith(), new ChatModel(privateEntry('ben'), { parse: true })];
  const muted = () => [group, ben].map((chat) => chat.get('isMuted'));
  onBus('CHAT_MUTE_TOGGLED', { roomId: roomID, chatId: 'g', muted: 1 });
  onBus('CHAT_MUTE_TOGGLED', { chatId: 'ben', muted: 1 });
  expect(muted()).toEqual([1, 1]);
  onBus('CHAT_MUTE_TOGGLED', { chatId: 'g', muted: 0 });
  expect(muted()).toEqual([0, 1]);
});

test('a conference is known to its chat, brings a caller without history into the list, and its end fetches the chat', async () => {
  const ben = stage.server.accounts[1];
  const list = new ChatsCollection();
  const chat = list.add(groupEntry('g'));
  const told = vi.fn();
  chat.on('change:conference', told);
  const conferences = new Backbone.Collection();
  stage.onClose(followConferences(conferences));

  const meeting = conferences.add({ roomID });
  expect([conferenceOf(roomID) === meeting, told.mock.calls.length]).toEqual([true, 1]);
  await serverHas({ unreadCount: 1 });
  conferences.remove(meeting);
  await expect.poll(() => [conferenceOf(roomID), chat.get('unreadCount')]).toEqual([undefined, 1]);

  await stage.server.knobs.answerWith({ path: '/chat/1-a-b', body: answerOf([]) });
  conferences.add({ roomID: '1-a-b', direction: 1, userInitiate: ben.id }).set({ active: true });
  await expect.poll(() => list.order.slice().map((each) => each.toJSON().title)).toEqual(['Ben Okafor', 'g']);
});
