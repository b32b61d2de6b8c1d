/*
 * Tests the message collections and models together with a staged server, over both requests and
 * the socket. Before each test Anna is signed in, and the ids of the room and of both accounts are
 * read anew. The server's knobs act for Ben, or for Anna on another device, and can prepare an
 * answer. What arrives over the socket comes at no fixed moment, so the tests poll for it or wait
 * for its event.
 */
import { beforeEach, expect, test } from 'vitest';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { stageWithServerEachTest } from '../../testing';
import {
  LOCAL_MESSAGE_TYPES,
  MessageBlockModel,
  MessageModel,
  MessagesCollection,
  messageApi,
  transformMessagesDto,
  transformToMessageDto,
  UnreadMentionsCollection,
} from '.';
import { DOCUMENT, messageAt, saying } from './messages.fixture';

const stage = stageWithServerEachTest();

let roomID: string;
let anna: string;
let ben: string;
beforeEach(async () => {
  await stage.signIn();
  runServerVersion('1.11.0');
  roomID = `3-${stage.server.roomId}`;
  // Assigns to the variables outside. The semicolon before it is needed: without it, `[` would be
  // read as going on from the string above.
  [{ id: anna }, { id: ben }] = stage.server.accounts;
});

/**
 * Flattens days, in order of time, into blocks and then into messages. Blocks of other classes,
 * such as service messages, are left out and do not count in the lengths below.
 */
const messagesOf = (history: MessagesCollection) =>
  history
    .sortBy((day) => day.get('timestamp'))
    .flatMap((day) => day.messageBlocks.models)
    .flatMap((block) => (block instanceof MessageBlockModel ? block.messages.models : []));

test('what Anna writes is confirmed, read, answered, edited and deleted in one and the same record', async () => {
  const { knobs } = stage.server;
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  // The message below is sent over this socket, so its login has to be finished first.
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);
  const history = new MessagesCollection(null, { roomID });
  // Ties incoming messages to this history by hand; Ben's answer gets in this way.
  eventBus.on(APP_EVENTS.NEW_MESSAGE, (message) => history.addMessage(message));
  const payload = { roomID, type: 1, localID: '_ mine', ...saying('At ten?') };
  // Until it is confirmed, the record has its `localID` as `_id`. The test keeps hold of this one
  // object to see whether later changes reach it.
  const own = history.addMessage(
    messageAt(0, { ...payload, _id: payload.localID, userID: anna, created: Date.now(), isSending: true }),
  );

  socketIOManager.emit('sendMessage', payload);
  await expect.poll(() => own.attributes).toMatchObject({ isSending: false, seenByCount: 0 });
  await knobs.read(ben, roomID);
  await expect.poll(() => own.attributes.seenByCount).toBe(1);

  // By now `own.id` is the id from the server, as the confirmation has been awaited; the local one
  // would mean nothing there.
  await knobs.write(ben, roomID, 'Yes', { repliedMessageId: String(own.id) });
  await expect.poll(() => messagesOf(history).length).toBe(2);
  const [first, reply] = messagesOf(history);
  expect(reply?.toJSON()).toMatchObject({ message: 'Yes', repliedMessage: 'At ten?' });

  // Edits the record found in the history and then looks at `own`, which shows that the two are
  // the same.
  await first?.update('At eleven?');
  expect(own.toJSON()).toMatchObject({ message: 'At eleven?', isEdited: true, isMine: true });

  socketIOManager.emit('deleteMessage', { messageID: [own.id], userID: anna, delForAll: true });
  // The reply outlives the message that it quotes, and its quote turns into the words for a
  // deleted one.
  await expect.poll(() => reply?.toJSON().repliedMessage).toBe('Deleted message');
  expect(messagesOf(history)).toEqual([reply]);
});

test("Anna's own reading does not mark what she wrote as read by others", async () => {
  const { knobs } = stage.server;
  const asked = await knobs.write(ben, roomID, 'At ten?');
  // Anna has read Ben's message before she writes, so the reading further down has only her own
  // message left to cover.
  await knobs.read(anna, roomID, asked._id);
  await knobs.write(anna, roomID, 'Yes');
  const history = new MessagesCollection(null, { roomID });
  await history.fetch();
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);

  // The promise is made before the reading, or the event could pass unheard. Waiting for it
  // matters, because the count is 0 beforehand and an early check would prove nothing.
  const told = new Promise((resolve) => eventBus.once(APP_EVENTS.READ_MESSAGES, resolve));
  await knobs.read(anna, roomID);
  await told;
  expect(history.getLastMessage()?.get('seenByCount')).toBe(0);
});

test('a long chat that opens in its middle is paged to both ends, each message once and in order', async () => {
  const texts = Array.from({ length: 170 }, (_, index) => `Line ${index}`);
  const ids: string[] = [];
  // Written one at a time, so that the order of sending is certain.
  for (const text of texts) ids.push((await stage.server.knobs.write(ben, roomID, text))._id);
  const history = new MessagesCollection(null, { roomID });

  // Index 80 has 80 older lines and 89 newer ones. That is enough for one more page each way to
  // stop short of the ends and for a second to reach them.
  await history.fetch({ direction: 'around', newestMessageId: ids[80] });
  for (const direction of ['old', 'new']) await history.fetch({ direction });
  expect([history.isOldReachToEnd, history.isNewReachToEnd]).toEqual([false, false]);
  for (const direction of ['old', 'new']) await history.fetch({ direction });

  expect([history.isOldReachToEnd, history.isNewReachToEnd]).toEqual([true, true]);
  // Comparing the whole list shows a line that was lost, doubled or misplaced where two pages
  // meet.
  expect(messagesOf(history).map((message) => message.getMessage())).toEqual(texts);
});

test('a mention is listed until it is read, and passes the schemas alone and in its page', async () => {
  // Offset 0 and length 4 cover the word "Anna" in the text below.
  const entities = [{ type: 1, offset: 0, length: 4, userId: anna, roomID }];
  const { _id } = await stage.server.knobs.write(ben, roomID, 'Anna, look', { entities });
  const mentions = new UnreadMentionsCollection(null, { roomID });

  await mentions.fetch();
  expect(mentions.map((message) => message.getMessage())).toEqual(['Anna, look']);
  const single = await transformToMessageDto(messageApi.singleMessageQuery(_id));
  const { messages } = await transformMessagesDto(messageApi.getMessagesQuery(roomID, _id));
  // The same message takes two routes, alone and within a page, and both must give equal data.
  expect(messages.at(-1)).toEqual(single);
  expect(single.localType).toBe(LOCAL_MESSAGE_TYPES.TEXT);

  await stage.server.knobs.read(anna, roomID);
  // The second fetch has to empty a list that already holds the mention, not just add nothing to
  // it.
  await mentions.fetch();
  expect(mentions.length).toBe(0);
});

test("a document's copy holds its address, or its kind when the server does not tell", async () => {
  const message = new MessageModel(messageAt(0, { type: 7, nerloDocument: DOCUMENT, ...saying('Figures') }));
  await stage.server.knobs.answerWith({
    path: '/view/url',
    body: { code: 1, data: { url: 'https://docs.example/7' } },
  });
  expect(await message.getInfoForCopyMessage()).toBe('\nhttps://docs.example/7\nFigures');
  expect((await stage.server.requests('/view/url'))[0]?.search).toContain('uid=read-link');

  // Now the address cannot be had. The copy must still succeed, with the kind in brackets in its
  // place and the caption kept.
  await stage.server.knobs.answerWith({ path: '/view/url', status: 500 });
  expect(await message.getInfoForCopyMessage()).toBe('\n[Table]\nFigures');
});
