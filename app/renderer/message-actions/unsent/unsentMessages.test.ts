import { expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { LocalStorageUnsentMessages } from '../../core/consts';
import { ChatModel } from '../../records/chats';
import { type MessageModel, MessagesCollection } from '../../records/messages';
import { sendingStageEachTest, setOnline, untilLoggedIn } from '../../testing/sendingStage';
import { buildForward, buildMessage, type OutgoingMessage, repeatMessage, unsentMessages } from '..';
import { storedMessages } from './storedMessages';

const stage = sendingStageEachTest();

function write(text: string, options?: Parameters<typeof unsentMessages.send>[1], replyMessage?: MessageModel) {
  const message = buildMessage('text', { roomID: stage.roomID, message: text, replyMessage }) as OutgoingMessage;
  unsentMessages.send(message, options);
  return message.socket.localID;
}

const marks = () => unsentMessages.inRoom(stage.roomID).map(({ isFailed }) => (isFailed ? 'failed' : 'waiting'));
const redo = (localID: string) => repeatMessage({ attributes: { localID } });

/** Only page storage is left. */
function reloadStore(): void {
  unsentMessages.start()();
  stage.onClose(unsentMessages.start());
}

async function openRow(): Promise<ChatModel> {
  const chat = new ChatModel({ roomID: stage.roomID });
  await chat.fetch();
  return chat;
}

async function dropLine(): Promise<void> {
  await stage.server.knobs.cutLine();
  await untilLoggedIn(false);
}

/** The server has seen all that was emitted before. */
async function settle(): Promise<string[]> {
  const last = write('Last');
  await expect.poll(async () => (await stage.payloads()).at(-1)?.localID).toBe(last);
  return (await stage.payloads()).slice(0, -1).map(({ localID }) => localID);
}

test('a swallowed reply fails after 15 s in bubble and row, outlives a reload, and "Redo" sends its first payload', async () => {
  const { knobs } = stage.server;
  const quoted = await stage.hearFromBen('A secret');
  const history = new MessagesCollection(null, { roomID: stage.roomID });
  eventBus.on(APP_EVENTS.NEW_LOCAL_MESSAGE, (record) => history.addMessage(record));
  const row = await openRow();
  await knobs.swallowNext('sendMessage');

  const localID = write('Yes', { type: 1 }, quoted);
  const shown = () => [history.findByLocalId(localID)?.attributes, row.get('lastMessage')];
  vi.advanceTimersByTime(14_900);
  expect(shown()).toMatchObject(Array(2).fill({ isSending: true, isFailed: false }));
  vi.advanceTimersByTime(100);
  expect(shown()).toMatchObject(Array(2).fill({ isSending: false, isFailed: true }));

  reloadStore();
  expect((await openRow()).get('lastMessage')).toMatchObject({ message: 'Yes', isFailed: true });
  redo(localID);
  redo(localID);
  expect(shown()).toMatchObject(Array(2).fill({ isSending: true, isFailed: false }));
  await expect.poll(marks).toEqual([]);
  const [first, ...repeats] = await stage.payloads();
  expect(first).toMatchObject({ localID, silent: 1, repliedMessageId: quoted.id });
  expect(repeats).toEqual([first]);
  expect(localStorage.getItem(LocalStorageUnsentMessages)).toBeNull();
});

test.each([
  ['a page', () => new MessagesCollection(null, { roomID: stage.roomID }).fetch()],
  ["the chat's entry", openRow],
])('%s that holds a message without echo confirms it', async (_name, fetchFromServer) => {
  await stage.server.knobs.withholdNext('newmessage', stage.server.accounts[0].id);
  const localID = write('At ten');
  await expect.poll(stage.payloads).toHaveLength(1);
  eventBus.trigger(APP_EVENTS.NEW_MESSAGE, { _id: 'other', userID: 'ben', localID, roomID: stage.roomID });
  vi.advanceTimersByTime(15_000);
  expect(marks()).toEqual(['failed']);

  await fetchFromServer();
  expect(marks()).toEqual([]);
});

test('time in the outbox does not count, and what is deleted there never leaves', async () => {
  await dropLine();
  const [kept, deleted] = [write('Kept'), write('Deleted')];
  vi.advanceTimersByTime(20_000);
  reloadStore();
  vi.advanceTimersByTime(20_000);
  expect(marks()).toEqual(['waiting', 'waiting']);

  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: deleted, roomID: stage.roomID });
  await stage.server.knobs.restoreLine();
  socketIOManager.connect();
  expect(await settle()).toEqual([kept]);
  await expect.poll(marks).toEqual([]);
});

test('a text written offline waits for "Redo"; one that lies in the outbox is not sent twice by it', async () => {
  await dropLine();
  setOnline(false);
  const [text, queued] = [write('By hand'), write('By itself', { evenOffline: true })];
  redo(text);
  expect(marks()).toEqual(['failed', 'failed']);

  setOnline(true);
  redo(queued);
  await stage.server.knobs.restoreLine();
  socketIOManager.connect();
  expect(await settle()).toEqual([queued]);
  await expect.poll(marks).toEqual(['failed']);
});

async function forwardTwo() {
  const originals = [await stage.hearFromBen('One'), await stage.hearFromBen('Two')];
  const forwards = originals.map((original) => buildForward(stage.roomID, original));
  unsentMessages.forward(forwards);
  return { ids: originals.map(({ id }) => id), localIds: forwards.map(({ socket }) => socket.localID) };
}

const forwardsHeard = async () =>
  (await stage.server.record()).events.filter(({ name }) => name === 'forwardMessage').map(({ payload }) => payload);

test('a swallowed forward is shown at once, fails, outlives a reload, and "Redo" sends each message by itself', async () => {
  const { knobs, accounts } = stage.server;
  await knobs.swallowNext('forwardMessage');
  const { ids, localIds } = await forwardTwo();
  const { roomID } = stage;
  expect(unsentMessages.inRoom(roomID)).toMatchObject(
    localIds.map((localID) => ({ localID, isSending: true, senderType: 2, forwardFromUser: { _id: accounts[1].id } })),
  );
  await expect.poll(forwardsHeard).toEqual([{ roomID, messageId: ids, localID: localIds }]);
  vi.advanceTimersByTime(15_000);
  reloadStore();
  expect(marks()).toEqual(['failed', 'failed']);

  redo(localIds[1] ?? '');
  await expect.poll(marks).toEqual(['failed']);
  redo(localIds[0] ?? '');
  await expect.poll(marks).toEqual([]);
  expect((await forwardsHeard()).slice(1)).toEqual(
    [1, 0].map((index) => ({ roomID, messageId: [ids[index]], localID: [localIds[index]] })),
  );
});

test('a forward that waits for the line leaves in a later session, without the message that was taken out of it', async () => {
  await dropLine();
  setOnline(false);
  const { ids, localIds } = await forwardTwo();
  expect(marks()).toEqual(['failed', 'failed']);
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: localIds[0], roomID: stage.roomID });
  loginUserManager.clear();
  setOnline(true);
  await stage.signIn();
  await stage.server.knobs.restoreLine();
  socketIOManager.connect();
  await expect.poll(forwardsHeard).toMatchObject([{ messageId: [ids[1]], localID: [localIds[1]] }]);
  await expect.poll(marks).toEqual([]);
});

test('many files that arrive together share a write of the store, and none shows as sent before it is stored', async () => {
  await dropLine();
  const isStored = (localID = '') => localStorage.getItem(LocalStorageUnsentMessages)?.includes(localID);
  const shown: unknown[] = [];
  eventBus.on(APP_EVENTS.NEW_LOCAL_MESSAGE, ({ localID }) => shown.push(isStored(localID)));
  const writing = vi.spyOn(storedMessages, 'write');
  for (let count = 0; count < 40; count++) {
    const message = buildMessage('text', { roomID: stage.roomID, message: `${count}` }) as OutgoingMessage;
    unsentMessages.sendInTurn(message.socket.localID, () => ({ message }));
  }

  await expect.poll(() => shown).toEqual(Array(40).fill(true));
  expect(writing.mock.calls.length).toBeLessThan(20);
});

test('a quit before the store is written brings back no message that has arrived', async () => {
  const localIds = Array.from({ length: 10 }, (_, index) => write(`${index}`));
  vi.spyOn(storedMessages, 'write').mockReturnValue();
  await expect.poll(marks).toEqual([]);
  expect(localStorage.getItem(LocalStorageUnsentMessages)).toContain(localIds[9]);
  reloadStore();
  expect(marks()).toEqual([]);
});

test('the reload waits for the echo, or for the end of waiting', async () => {
  await stage.server.knobs.swallowNext('sendMessage');
  write('Lost');
  pageReload.request();
  vi.advanceTimersByTime(14_000);
  expect(stage.reload).not.toHaveBeenCalled();

  vi.advanceTimersByTime(1100);
  expect(stage.reload).toHaveBeenCalledOnce();
  expect(localStorage.getItem(LocalStorageUnsentMessages)).toContain('"isFailed":true');
});

test('the end of the session takes nothing from its user, and shows nothing of it to the next one', async () => {
  const { knobs, accounts } = stage.server;
  await knobs.swallowNext('sendMessage');
  const lost = write('Lost');
  await expect.poll(stage.payloads).toHaveLength(1);
  await dropLine();
  const queued = write('By itself');
  setOnline(false);
  write('By hand');
  setOnline(true);

  loginUserManager.clear();
  await stage.signIn(accounts[1]);
  expect(unsentMessages.all()).toEqual([]);
  const ofBen = write('From Ben');
  await stage.signIn();
  expect(marks()).toEqual(['waiting', 'waiting', 'failed']);

  await knobs.restoreLine();
  socketIOManager.connect();
  await expect.poll(marks).toEqual(['waiting', 'failed']);
  expect((await stage.payloads()).map(({ localID }) => localID)).toEqual([lost, queued]);
  loginUserManager.clear();
  await stage.signIn(accounts[1]);
  expect(unsentMessages.all()).toMatchObject([{ localID: ofBen }]);
});

test("a guest's go with the session: nobody can ever send them", async () => {
  loginUserManager.updateUser({ type: 4 });
  reloadStore();
  setOnline(false);
  write('Private');
  loginUserManager.clear();
  expect(localStorage.getItem(LocalStorageUnsentMessages)).toBeNull();
});

test('the deletion of the chat leaves nothing', async () => {
  setOnline(false);
  write('Private');
  eventBus.trigger(APP_EVENTS.DELETE_ROOM, { roomID: stage.roomID });

  expect(localStorage.getItem(LocalStorageUnsentMessages)).toBeNull();
  expect(marks()).toEqual([]);
});

test('damaged entries cost no other, and nothing follows the user to another server', async () => {
  setOnline(false);
  write('Sound');
  const { owner, messages } = JSON.parse(localStorage.getItem(LocalStorageUnsentMessages) ?? '');
  const damaged = { owner, messages: [null, 7, { socket: {} }, { socket: { localID: 'a' } }, ...messages] };
  localStorage.setItem(LocalStorageUnsentMessages, JSON.stringify(damaged));
  reloadStore();
  expect(marks()).toEqual(['failed']);

  await stage.moveToAnotherServer();
  await stage.signIn();
  expect(marks()).toEqual([]);
});
