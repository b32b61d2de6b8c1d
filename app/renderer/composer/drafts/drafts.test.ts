import { page } from '@vitest/browser/context';
import { expect, onTestFinished, test } from 'vitest';
import { offlineManager } from '../../connection/offline';
import { asRecord, loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { encryptText } from '../../core/cipher';
import { connectivityChecker, pageReload } from '../../core/connectivity';
import { localStorageManager } from '../../core/storage';
import {
  buildMessage,
  FileUploadHelper,
  type OutgoingMessage,
  repeatMessage,
  unsentMessages,
} from '../../message-actions';
import type { ChatAttributes } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import { KEYBOARD_TYPES, roomDrafts } from '..';
import {
  button,
  canSend,
  chats,
  composerEachTest,
  edit,
  field,
  keys,
  pasteText,
  reply,
  selectText,
  startForward,
  strip,
} from '../testing/composerStage';
import { gistOf } from './decideDraft';
import { keptTexts } from './keptTexts';

const stage = composerEachTest();
const drafts = () => stage.emitted('draft').map(({ draftMessage }) => draftMessage);
const notices = () => stage.emitted('sendtyping').map(({ type }) => type);
const roomID = () => stage.group.roomID ?? '';
const kept = () => keptTexts.get(roomID())?.message;

async function draftElsewhere(draftMessage: object | null): Promise<void> {
  await stage.server.knobs.emitAs(stage.server.accounts[0].id, 'draft', { roomID: roomID(), draftMessage });
  await stage.settle();
}

async function push(): Promise<void> {
  stage.passSeconds(7);
  await stage.settle();
}

function goOffline({ isSocketAlive = false } = {}): void {
  if (!isSocketAlive) socketIOManager.disconnect();
  offlineManager.showStatus = true;
  onTestFinished(() => {
    offlineManager.showStatus = false;
  });
}

async function returnOnline(): Promise<void> {
  offlineManager.showStatus = false;
  socketIOManager.connect();
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);
}

/** Of the page before, only its storage is left. */
const forgetPage = () => roomDrafts.start()();

async function serverDraft(chat = roomID()): Promise<ChatAttributes['draftMessage']> {
  const { knobs, accounts } = stage.server;
  const path = `GET /user/history/chat/${chat}`;
  const { list } = (await knobs.requestAs(accounts[0].id, path)) as { list: ChatAttributes[] };
  return list[0]?.draftMessage;
}

const draftOnServer = async (chat?: string) => (await serverDraft(chat))?.message;

const typeAndPush = (text: string) => keys(text).then(push);

test('three keys give one notice, are kept at once, become one draft after 7 s, and end the notice after 15', async () => {
  await keys('abc');
  stage.passSeconds(0.5);
  expect([notices(), kept()]).toEqual([[1], 'abc']);
  stage.passSeconds(6.4);
  expect(drafts()).toEqual([]);
  stage.passSeconds(8);
  expect([notices(), drafts(), kept()]).toEqual([[1], [{ message: 'abc' }], 'abc']);
  stage.passSeconds(0.1);
  await stage.settle();
  expect([notices(), kept()]).toEqual([[1, 0], undefined]);

  await typeAndPush('d{Backspace}');
  await typeAndPush('{Control>}a{/Control}{Delete}');
  field().blur();
  expect([notices(), drafts()]).toEqual([
    [1, 0, 1, 0],
    [{ message: 'abc' }, null],
  ]);
});

test("a reply that has just begun is there when its chat opens between the server's words on text and reply", async () => {
  const question = await stage.said('Lunch?');
  await keys('At');
  stage.passSeconds(7);
  reply(question);
  stage.open(stage.direct);
  eventBus.trigger(APP_EVENTS.DRAFT, { roomID: roomID(), draftMessage: { message: 'At' } });
  stage.open();
  for (const wait of [() => {}, stage.settle]) {
    await wait();
    expect([field().textContent, strip()]).toEqual(['At', 'Ben Okafor Lunch?']);
  }
});

test('formats, mentions and the reply are there again when the chat is', async () => {
  await expect.poll(() => stage.group.getChatUsers().length).toBe(12);
  const question = await stage.said('Lunch?');
  reply(question);
  expect(drafts()).toEqual([{ message: '', repliedMessageId: question.id }]);
  await keys('hi @ben{Enter}!');
  selectText(0, 2);
  await keys('{Control>}b{/Control}');
  const written = field().cloneNode(true);

  for (const wait of [() => {}, stage.settle]) {
    stage.open(stage.direct);
    expect([field().innerHTML, strip()]).toEqual(['', '']);
    await wait();
    stage.open();
    expect([field(), strip()]).toEqual([written, 'Ben Okafor Lunch?']);
  }
  expect(drafts()).toHaveLength(2);
  expect(drafts()[1].entities[1]).toEqual({
    type: 1,
    offset: 3,
    length: 11,
    userId: question.get('userID'),
    roomID: roomID(),
  });
});

test('a kept text wins over the older draft, is pushed, and belongs to its user alone', async () => {
  await typeAndPush('old');
  stage.open(stage.direct);
  keptTexts.set(roomID(), { message: 'old and new', entities: [{ type: 8, offset: 8, length: 3 }] });
  stage.open();
  expect(field().innerHTML).toBe('old and <b>new</b>');
  await push();
  expect([drafts().at(-1).message, kept()]).toEqual(['old and new', undefined]);

  keptTexts.set(roomID(), { message: 'private' });
  localStorageManager.deleteCredentials();
  await stage.signIn(stage.server.accounts[1]);
  expect(kept()).toBeUndefined();
  keptTexts.set(roomID(), { message: 'from Ben' });
  await stage.signIn();
  expect(kept()).toBe('private');
});

test('a draft from another device shows, but never over what was typed since the last push', async () => {
  const { id } = await stage.said('Lunch?');
  await draftElsewhere({ message: 'From the phone', repliedMessageId: id });
  expect([field().textContent, strip()]).toEqual(['From the phone', 'Ben Okafor Lunch?']);
  await draftElsewhere(null);
  expect([field().textContent, strip(), drafts()]).toEqual(['', '', []]);

  await keys('mine');
  await draftElsewhere({ message: 'theirs' });
  await push();
  expect([field().textContent, drafts()]).toEqual(['mine', [{ message: 'mine' }]]);

  await stage.said('mine', {}, 'anna');
  expect(field().textContent).toBe('');
});

test.each([
  ['nothing', undefined, 'old and new'],
  ['the end of the draft', null, 'old and new'],
  ['a newer draft', { message: 'From the phone' }, 'From the phone'],
])('a text that its writer could not push any more as a reader meets %s from another device', async (...given) => {
  const [, fromElsewhere, shown] = given;
  const { room } = stage.group.attributes;
  await typeAndPush('old');
  await keys(' and new');
  stage.group.set({ isReadOnly: 1, room: { ...room, userStatus: 0 } });
  stage.open(stage.direct);
  expect(kept()).toBe('old and new');
  stage.group.set({ isReadOnly: 0, room });
  if (fromElsewhere !== undefined) await draftElsewhere(fromElsewhere);
  stage.open();
  await push();
  expect([field().textContent, stage.group.get('draftMessage')?.message, kept()]).toEqual([shown, shown, undefined]);
});

const sendFromPhone = (roomID: string, message?: string, type = 2) => {
  const file = { file: { name: 'webdav/files/a', originalName: 'Part.jpg', mimeType: 'image/jpeg', size: 2048 } };
  const sent = { roomID, localID: `_ phone ${type}`, type, message, ...(type === 2 && { file }) };
  return stage.server.knobs.emitAs(stage.server.accounts[0].id, 'sendMessage', sent);
};

test.each([
  ['takes no half-written words along', false, undefined, 'The broken part'],
  ['ends them when they are its caption', false, 'The broken part', undefined],
  ['takes none along either while the line is down here', true, undefined, 'The broken part'],
  ['ends them also then when they are its caption', true, 'The broken part', undefined],
])('a photo that is sent from a phone %s', async (_name, isLineDown, caption, left) => {
  await typeAndPush('The broken part');
  if (isLineDown) goOffline();
  await sendFromPhone(roomID(), caption && encryptText(caption));
  if (isLineDown) await returnOnline();
  await stage.settle();
  await push();
  await expect.poll(async () => [field().textContent, await draftOnServer()]).toEqual([left ?? '', left]);
});

test('nor does it when the page loads anew as soon as the line is back', async () => {
  await typeAndPush('The broken part');
  goOffline();
  await sendFromPhone(roomID());
  connectivityChecker.events.trigger('up');
  await expect.poll(kept).toBe('The broken part');
  stage.open(stage.direct);
  forgetPage();
  stage.onClose(roomDrafts.start());
  await returnOnline();
  await expect.poll(draftOnServer).toBe('The broken part');
});

test.each([
  ['with the line up', false, false],
  ['while the line is down here', true, false],
  ['while the line is down here, also when it opens before the list has been asked', true, true],
])('nor does it in a chat that has not been opened since the start, %s', async (_name, isLineDown, opensAtOnce) => {
  const { direct, server } = stage;
  const room = direct.roomID ?? '';
  chats.reply(APP_EVENTS.IS_CHAT_DOWNLOADED, () => (id: string) => (id === room ? direct : null));
  onTestFinished(() => chats.stopReplying(APP_EVENTS.IS_CHAT_DOWNLOADED));
  // The session's first connection.
  channel('socket-channel').trigger(APP_EVENTS.SOCKET_CONNECT);
  const draftMessage = { message: 'The broken part' };
  await server.knobs.emitAs(server.accounts[0].id, 'draft', { roomID: room, draftMessage });
  await stage.settle();
  if (isLineDown) goOffline();
  await sendFromPhone(room);
  if (opensAtOnce) await server.knobs.answerWith({ path: '/user/history/1', status: 502, times: 1 });
  if (isLineDown) await returnOnline();
  else await expect.poll(() => direct.get('lastMessage')?.type).toBe(2);
  if (opensAtOnce) stage.open(direct);
  await push();
  await expect.poll(() => draftOnServer(room)).toBe('The broken part');
  stage.open(direct);
  expect(field().textContent).toBe('The broken part');
});

test('nor does it when the line goes right behind it, and the chat is left and opened again', async () => {
  await typeAndPush('The broken part');
  await sendFromPhone(roomID());
  await stage.settle();
  goOffline();
  stage.passSeconds(3);
  for (const chat of [stage.direct, stage.group]) stage.open(chat);
  expect(field().textContent).toBe('The broken part');
  await returnOnline();
  await expect.poll(draftOnServer).toBe('The broken part');
});

test('nor does it when the page is left while it asks what has been sent meanwhile', async () => {
  const asked = async () => (await stage.server.requests('/message/search')).length;
  await typeAndPush('The broken part');
  goOffline();
  await sendFromPhone(roomID());
  const before = await asked();
  await stage.server.knobs.hold('/message/search');
  await returnOnline();
  await expect.poll(asked).toBe(before + 1);
  pageReload.saveAll();
  expect(kept()).toBe('The broken part');
  await stage.server.knobs.release();
});

test.each([
  ['a photo: the words stay', undefined, undefined, 'The broken part'],
  ['a text: they go', 'The broken part', undefined, undefined],
  ['a text, but they have been written on: they stay', 'The broken part', '!', 'The broken part!'],
])(
  'behind an outage the server needs a second try to say that a phone has sent %s',
  async (_name, text, more, left) => {
    const asked = async () => (await stage.server.requests('/message/search')).length;
    await typeAndPush('The broken part');
    goOffline();
    await sendFromPhone(roomID(), text && encryptText(text), text ? 1 : 2);
    const before = await asked();
    await stage.server.knobs.answerWith({ path: '/message/search', status: text ? 502 : 429, times: 1 });
    await returnOnline();
    // Nobody knows how long the page will live.
    await expect.poll(draftOnServer).toBe('The broken part');
    for (const chat of [stage.direct, stage.group]) stage.open(chat);
    if (more) await keys(more);
    stage.passSeconds(1);
    if (!more) await expect.poll(asked).toBe(before + 2);
    await stage.settle();
    await push();
    expect([field().textContent, await draftOnServer()]).toEqual([left ?? '', left]);
  },
);

test('words that a phone has sent go also when the line drops again while the page asks what was sent', async () => {
  const { knobs } = stage.server;
  const asked = async () => (await stage.server.requests('/message/search')).length;
  await typeAndPush('The broken part');
  goOffline();
  await sendFromPhone(roomID(), encryptText('The broken part'), 1);
  const before = await asked();
  await knobs.hold('/message/search');
  await knobs.dropRequest({ path: '/message/search' });
  await returnOnline();
  await expect.poll(asked).toBe(before + 1);
  socketIOManager.disconnect();
  await knobs.answerWith({ path: '/message/search', status: 502, times: 9 });
  await knobs.release();
  const triedAgain = async () => {
    stage.passSeconds(10);
    return asked();
  };
  await expect.poll(triedAgain).toBe(before + 5);
  expect(field().textContent).toBe('The broken part');
  await knobs.behave();
  await returnOnline();
  await expect.poll(() => field().textContent).toBe('');
  await push();
  expect(await draftOnServer()).toBeUndefined();
});

test('what a phone has sent, and then begins anew in the same words, is no longer in doubt', async () => {
  const { knobs } = stage.server;
  await typeAndPush('Thanks');
  goOffline();
  await sendFromPhone(roomID(), encryptText('Thanks'), 1);
  await knobs.answerWith({ path: '/message/search', status: 502, times: 1 });
  await returnOnline();
  await expect.poll(draftOnServer).toBe('Thanks');
  for (const draftMessage of [null, { message: 'Thanks' }]) {
    await stage.settle();
    await draftElsewhere(draftMessage);
  }
  await push();
  expect([field().textContent, await draftOnServer()]).toEqual(['Thanks', 'Thanks']);
});

test('words that another computer has written on while the page asks what was sent can still be removed there', async () => {
  const { knobs } = stage.server;
  const asked = async () => (await stage.server.requests('/message/search')).length;
  await typeAndPush('The broken part');
  goOffline();
  await sendFromPhone(roomID());
  const before = await asked();
  await knobs.hold('/message/search');
  await returnOnline();
  await expect.poll(asked).toBe(before + 1);
  await draftElsewhere({ message: 'The broken part!' });
  await knobs.release();
  await stage.settle();
  await draftElsewhere(null);
  await push();
  expect([field().textContent, await draftOnServer()]).toEqual(['', undefined]);
});

test.each<[string, () => Promise<unknown>, string | undefined]>([
  ['sent as a text', () => sendFromPhone(roomID(), encryptText('The broken part'), 1), undefined],
  ['written on', () => draftElsewhere({ message: 'The broken part is the gear' }), 'The broken part is the gear'],
  [
    'removed',
    async () => {
      await stage.settle();
      await draftElsewhere(null);
    },
    undefined,
  ],
])('words that are %s elsewhere right behind such a photo are not given back', async (_name, goOn, left) => {
  await typeAndPush('The broken part');
  await sendFromPhone(roomID());
  await goOn();
  await stage.settle();
  await push();
  expect([field().textContent, await draftOnServer()]).toEqual([left ?? '', left]);
});

test('what is typed right behind such a photo outlives the words that another computer gives back', async () => {
  await typeAndPush('The broken part');
  await sendFromPhone(roomID());
  await stage.settle();
  await keys(' is it');
  stage.passSeconds(3);
  await draftElsewhere({ message: 'The broken part' });
  await push();
  expect([field().textContent, await draftOnServer()]).toEqual(['The broken part is it', 'The broken part is it']);
});

test('a message that leaves this page later does not take the draft out of the field', async () => {
  await typeAndPush('meanwhile');
  const late = buildMessage('text', { roomID: roomID(), message: 'as a finished upload does' });
  if (late) unsentMessages.send(late);
  await stage.settle();
  await push();
  expect([field().textContent, drafts()]).toEqual(['meanwhile', [{ message: 'meanwhile' }, { message: 'meanwhile' }]]);
});

test('a message that leaves later, as a converted document does, costs no draft of a chat that was left long ago', async () => {
  await typeAndPush('meanwhile');
  for (const chat of [stage.direct, stage.group, stage.direct]) stage.open(chat);
  await stage.settle();
  const late = buildMessage('text', { roomID: roomID(), message: 'as a converted document does' });
  if (late) unsentMessages.send(late);
  await stage.settle();
  expect(await draftOnServer()).toBe('meanwhile');
});

test('a draft that a dead line has swallowed stays kept, and in the field when the older one is fetched', async () => {
  await typeAndPush('old');
  await stage.server.knobs.swallowNext('draft');
  await typeAndPush(' and new');
  stage.passSeconds(60);
  await stage.group.fetch();
  expect([field().textContent, kept()]).toEqual(['old and new', 'old and new']);

  stage.open(stage.direct);
  await stage.settle();
  expect([stage.group.get('draftMessage')?.message, kept()]).toEqual(['old and new', undefined]);
});

test('uploads that end after their chat was left do not cost its draft', async () => {
  await FileUploadHelper.handleUpload([new File(['x'], 'a'), new File(['y'], 'b')]);
  button('Send')
    .element()
    .dispatchEvent(new MouseEvent('click', { bubbles: true }));
  pasteText('meanwhile');
  stage.open(stage.direct);
  await expect.poll(() => unsentMessages.inRoom(roomID())).toEqual([]);
  await stage.settle();
  await stage.group.fetch();
  stage.open();
  expect([stage.sent().length, field().textContent]).toEqual([2, 'meanwhile']);
});

test.each([
  ['leaves a later draft in the field', 'later', '', false, 'later'],
  ['leaves a later draft in a chat that is left at once', 'later', '', true, 'later'],
  ['leaves the same words in the field when they were typed again', 'failed', '', false, 'failed'],
  ['leaves them in the field when they were written on', 'failed', ' and new', false, 'failed and new'],
])('"Redo" in a chat that was opened again %s', async (_name, draft, more, isLeft, expected) => {
  await stage.server.knobs.swallowNext('sendMessage');
  await keys('failed{Enter}');
  stage.passSeconds(15);
  await typeAndPush(draft);
  stage.open();
  if (more) await typeAndPush(more);
  repeatMessage({ attributes: unsentMessages.inRoom(roomID())[0] ?? {} });
  if (isLeft) stage.open(stage.direct);
  await stage.settle();
  await push();
  stage.open();
  expect([unsentMessages.inRoom(roomID()), field().textContent]).toEqual([[], expected]);
});

test('a draft outlasts "Redo" when the line breaks before it is known that the message has arrived', async () => {
  const { knobs, accounts } = stage.server;
  await knobs.swallowNext('sendMessage');
  await keys('failed{Enter}');
  stage.passSeconds(15);
  await typeAndPush('later');
  for (const lost of ['newmessage', 'draft_self']) await knobs.withholdNext(lost, accounts[0].id);
  await knobs.swallowNext('draft');
  repeatMessage({ attributes: unsentMessages.inRoom(roomID())[0] ?? {} });
  await expect.poll(draftOnServer).toBeUndefined();
  goOffline();
  await returnOnline();
  await stage.group.fetch();
  await expect.poll(draftOnServer).toBe('later');
  expect(field().textContent).toBe('later');
});

test('a draft never leaves the field while two messages, sent one after the other, end it on the server', async () => {
  await typeAndPush('meanwhile');
  const shown: unknown[] = [];
  const look = () => shown.push(field().textContent);
  eventBus.on(APP_EVENTS.DRAFT, look);
  onTestFinished(() => void eventBus.off(APP_EVENTS.DRAFT, look));
  for (const message of ['a finished upload', 'another one']) {
    const late = buildMessage('text', { roomID: roomID(), message });
    if (late) unsentMessages.send(late);
    await Promise.resolve();
  }
  await stage.settle();
  expect(shown).toEqual(Array(4).fill('meanwhile'));
});

test('what another device writes just before a message arrives from here outlasts that', async () => {
  await stage.server.knobs.withholdNext('draft_self', stage.server.accounts[0].id);
  const draftMessage = { message: 'From the phone' };
  await draftElsewhere(draftMessage);
  pasteText('Yes');
  document.getElementById('send-message-btn')?.click();
  eventBus.trigger(APP_EVENTS.DRAFT, { roomID: roomID(), draftMessage });
  await stage.settle();
  expect([field().textContent, await draftOnServer()]).toEqual(['From the phone', 'From the phone']);
});

test.each([
  ['whole', 'failed', ''],
  ['in part', 'swal', 'lowed'],
])(
  'a draft that a failed message has left on the server %s does not stand in the field after a restart',
  async (...given) => {
    const [, pushed, rest] = given;
    await typeAndPush(pushed);
    await stage.server.knobs.swallowNext('sendMessage');
    await keys(`${rest}{Enter}`);
    stage.passSeconds(15);
    stage.open(stage.direct);
    forgetPage();
    await stage.group.fetch();
    stage.open();
    expect([await draftOnServer(), field().textContent]).toEqual([pushed, '']);
    await push();
    expect([unsentMessages.inRoom(roomID()).length, await draftOnServer()]).toEqual([1, undefined]);
  },
);

test.each([
  ['', () => {}],
  [' after the chat was left for a moment', () => [stage.direct, stage.group].forEach(stage.open)],
])('the late answer to a push does not bring back what has been sent%s', async (_name, leave) => {
  const question = await stage.said('Lunch?');
  await keys('Yes');
  reply(question);
  leave();
  document.getElementById('send-message-btn')?.click();
  await stage.settle();
  await push();
  expect([field().textContent, strip(), drafts().length, kept()]).toEqual(['', '', 1, undefined]);
});

test.each([
  ['is on its way', 0],
  ['has failed', 15],
])('a draft stays away when its chat is read while the message that it became %s', async (_name, wait) => {
  await typeAndPush('Yes');
  await stage.server.knobs.swallowNext('sendMessage');
  await keys('{Enter}');
  stage.passSeconds(wait);
  await stage.group.fetch();
  await push();
  expect([field().textContent, drafts().at(-1)]).toEqual(['', null]);
});

test.each([
  ['that the message has overtaken', true],
  ['that was on its way when the server told of its end', false],
])('a draft does not come back with an answer %s', async (_name, isEndUnheard) => {
  const { knobs, accounts } = stage.server;
  const path = `/user/history/chat/${roomID()}`;
  await typeAndPush('Yes');
  await knobs.answerWith({ path, body: { code: 1, data: await knobs.requestAs(accounts[0].id, `GET ${path}`) } });
  if (isEndUnheard) await knobs.withholdNext('draft_self');
  await keys('{Enter}');
  await expect.poll(() => unsentMessages.inRoom(roomID())).toEqual([]);
  await stage.settle();
  await stage.group.fetch();
  await stage.settle();
  expect(field().textContent).toBe('');
});

test('a draft that still waits for the line does not leave before the message that it has become', async () => {
  socketIOManager.disconnect();
  await keys('Yes');
  stage.passSeconds(7);
  await keys('{Enter}');
  stage.passSeconds(7);
  socketIOManager.connect();
  await expect.poll(() => unsentMessages.inRoom(roomID())).toEqual([]);
  const { events } = await stage.server.record();
  expect([drafts().length, events.filter(({ name }) => name === 'draft'), field().textContent]).toEqual([1, [], '']);
});

test.each([
  ['was on the server', () => typeAndPush('Yes').then(() => socketIOManager.disconnect())],
  [
    'had to wait, too',
    async () => {
      socketIOManager.disconnect();
      await keys('Yes');
      stage.passSeconds(7);
    },
  ],
])('another device may write while a message waits for the line whose draft %s', async (_name, write) => {
  await write();
  await keys('{Enter}');
  const { knobs, accounts } = stage.server;
  await knobs.emitAs(accounts[0].id, 'draft', { roomID: roomID(), draftMessage: { message: 'From the phone' } });
  await stage.group.fetch();
  stage.passSeconds(7);
  socketIOManager.connect();
  await expect.poll(() => unsentMessages.inRoom(roomID())).toEqual([]);
  const draftOnServer = async () => {
    stage.passSeconds(7);
    await stage.group.fetch();
    return stage.group.get('draftMessage')?.message;
  };
  await expect.poll(draftOnServer).toBe('From the phone');
  expect(field().textContent).toBe('From the phone');
});

test.each<[string, (message: MessageModel) => unknown]>([
  [
    'forward',
    (message) => chats.trigger(APP_EVENTS.MESSAGE_FORWARD_REQUEST, { forwardMessages: [message], draftText: 'Look' }),
  ],
  ['contact', () => chats.trigger(APP_EVENTS.CONTACT_SHARE_REQUEST, stage.direct)],
])('a %s that is sent right behind another message does not come back', async (_name, begin) => {
  const message = await stage.said('One');
  const send = button('Send').element() as HTMLElement;
  await typeAndPush('First');
  // Faster than the server tells that the message has ended its draft.
  send.click();
  begin(message);
  await Promise.resolve();
  send.click();
  await stage.settle();
  await keys('Next');
  expect([field().textContent, strip()]).toEqual(['Next', '']);
  await push();
  expect(await draftOnServer()).toBe('Next');
});

test('the words of a sent message may be written again on another device', async () => {
  socketIOManager.disconnect();
  await keys('Yes');
  stage.passSeconds(7);
  await keys('{Enter}');
  socketIOManager.connect();
  await expect.poll(() => unsentMessages.inRoom(roomID())).toEqual([]);
  const { knobs, accounts } = stage.server;
  await knobs.emitAs(accounts[0].id, 'draft', { roomID: roomID(), draftMessage: { message: 'Yes' } });
  await expect.poll(() => field().textContent).toBe('Yes');
});

test('a sent draft stays away also from a chat that was left and opened again', async () => {
  await typeAndPush('Yes');
  socketIOManager.disconnect();
  await keys('{Enter}');
  stage.open(stage.direct);
  stage.open();
  await stage.group.fetch();
  socketIOManager.connect();
  await expect.poll(() => unsentMessages.inRoom(roomID())).toEqual([]);
  await push();
  expect(field().textContent).toBe('');
});

test.each([
  ['leaves the server', 'open', undefined],
  ['leaves the server', 'left', undefined],
  ['gives way to what another device writes', 'open', 'From the phone'],
  ['gives way to what another device writes', 'left', 'From the phone'],
])('the draft of a text that was sent offline %s, its chat being %s', async (_name, chat, written) => {
  await typeAndPush('Yes');
  goOffline();
  await keys('{Enter}');
  if (chat === 'left') stage.open(stage.direct);
  const { knobs, accounts } = stage.server;
  const draft = { roomID: roomID(), draftMessage: { message: written } };
  if (written) await knobs.emitAs(accounts[0].id, 'draft', draft);
  await returnOnline();

  await expect.poll(draftOnServer).toBe(written);
  await expect.poll(kept).toBeUndefined();
  stage.passSeconds(7);
  await stage.group.fetch();
  if (chat === 'left') stage.open();
  expect([field().textContent, await draftOnServer()]).toEqual([written ?? '', written]);
});

test.each([
  ['ends with the next text, which is sent too', 'When?', undefined],
  ['gives way to the same words, written again', 'Yes', 'Yes'],
])('the draft of a text that was sent offline %s', async (_name, next, left) => {
  await typeAndPush('Yes');
  goOffline();
  await keys(', gladly{Enter}');
  await keys(next);
  stage.open(stage.direct);
  stage.open();
  if (!left) await keys('{Enter}');
  await returnOnline();
  await expect.poll(kept).toBeUndefined();
  expect(drafts().at(-1)?.message).toBe(left);
  await expect.poll(draftOnServer).toBe(left);
  expect(field().textContent).toBe(left ?? '');
});

test('the end of a draft is not entrusted to a socket that only seems alive', async () => {
  await typeAndPush('Yes');
  goOffline({ isSocketAlive: true });
  await stage.server.knobs.swallowNext('draft');
  await keys('{Enter}');
  socketIOManager.disconnect();
  await returnOnline();
  await expect.poll(draftOnServer).toBe(undefined);
});

test.each([
  ['though page storage has not heard of it', false],
  ['though the line goes while the server is asked whether it has it', true],
])('what left just before a crash does not leave again, %s', async (_case, isCut) => {
  const { knobs } = stage.server;
  const arrived = async () => (await stage.server.record()).events.filter(({ name }) => name === 'sendMessage').length;
  const questions = async () => (await stage.server.requests('/message/search')).map(({ status }) => status);
  socketIOManager.disconnect();
  await keys('One{Enter}Two{Enter}');
  const stored = { ...localStorage };
  await returnOnline();
  await expect.poll(arrived).toBe(2);
  await expect.poll(() => unsentMessages.all()).toEqual([]);

  socketIOManager.disconnect();
  stage.open(stage.direct);
  forgetPage();
  unsentMessages.start()();
  Object.assign(localStorage, stored);
  expect(unsentMessages.all()).toHaveLength(2);
  if (isCut) {
    await knobs.hold('/message/search');
    await knobs.dropRequest({ path: '/message/search' });
    await returnOnline();
    await expect.poll(async () => (await questions()).at(-1)).toBe(undefined);
    socketIOManager.disconnect();
    await knobs.release();
    await expect.poll(async () => (await questions()).at(-1)).toBe(0);
    await draftOnServer();
  }
  await returnOnline();
  await expect.poll(() => unsentMessages.all()).toEqual([]);
  expect(await arrived()).toBe(2);
});

test('after a start, a message that waits for "Redo" has no new one wait for the search of its chat', async () => {
  const arrived = async () => (await stage.server.record()).events.filter(({ name }) => name === 'sendMessage').length;
  goOffline();
  await keys('Failed{Enter}');
  expect(unsentMessages.all()).toMatchObject([{ isFailed: true }]);
  forgetPage();
  await stage.server.knobs.hold('/message/search');
  await returnOnline();
  await keys('New{Enter}');
  await expect.poll(arrived, { timeout: 5000 }).toBe(1);
  await stage.server.knobs.release();
});

test('a draft and its quote stay away also when the server took long to confirm them', async () => {
  const question = await stage.said('Lunch?');
  await keys('Yes');
  reply(question);
  stage.passSeconds(7);
  await stage.settle();
  socketIOManager.disconnect();
  await keys('{Enter}');
  await stage.group.fetch();
  expect([field().textContent, strip()]).toEqual(['', '']);
});

test('an older draft does not come back when its newer words have left', async () => {
  await typeAndPush('Old');
  socketIOManager.disconnect();
  await keys('{Control>}a{/Control}New');
  stage.passSeconds(7);
  await keys('{Enter}');
  await stage.group.fetch();
  expect(field().textContent).toBe('');
});

const ALL = '{Control>}a{/Control}{Delete}';

test.each([
  ['written on', 'open', ' and new', 'From the phone\nOld and new'],
  ['written on', 'left', ' and new', 'From the phone\nOld and new'],
  ['emptied', 'open', ALL, 'From the phone'],
  ['emptied', 'left', ALL, 'From the phone'],
])('a draft that was %s offline costs no words of another device, its chat being %s', async (...given) => {
  const [, chat, typed, expected] = given;
  await typeAndPush('Old');
  goOffline();
  await keys(typed);
  if (chat === 'left') stage.open(stage.direct);
  else stage.passSeconds(7);
  const { knobs, accounts } = stage.server;
  await knobs.emitAs(accounts[0].id, 'draft', { roomID: roomID(), draftMessage: { message: 'From the phone' } });
  await returnOnline();
  await expect.poll(draftOnServer).toBe(expected);
  stage.passSeconds(7);
  await expect.poll(kept).toBeUndefined();
  await stage.group.fetch();
  if (chat === 'left') stage.open();
  expect([field().textContent, await draftOnServer()]).toEqual([expected, expected]);
});

test.each([
  ['an outage', 'open'],
  ['a start', 'opened meanwhile'],
])('a draft that is sent right after %s does not come back by an entry that was read before', async (_name, chat) => {
  const { knobs, accounts } = stage.server;
  await typeAndPush('Old');
  if (chat === 'open') {
    goOffline();
    await keys(' and new');
  } else {
    await stage.settle();
    stage.open(stage.direct);
    forgetPage();
    goOffline();
    keptTexts.set(roomID(), { message: 'Old and new', gists: [gistOf({ message: 'Old' })] });
  }
  const path = `/user/history/chat/${roomID()}`;
  await knobs.answerWith({ path, body: { code: 1, data: await knobs.requestAs(accounts[0].id, `GET ${path}`) } });
  await knobs.hold(path);
  await returnOnline();
  if (chat !== 'open') stage.open();
  await keys('{Enter}');
  // Longer than a message waits for what it would end.
  stage.passSeconds(28);
  await expect.poll(draftOnServer).toBeUndefined();
  await stage.settle();
  await knobs.release();
  await stage.settle();
  await push();
  expect([field().textContent, await draftOnServer()]).toEqual(['', undefined]);
});

test('a text that only this page had stored joins what another device has written before the next start', async () => {
  await draftElsewhere({ message: 'From the phone' });
  stage.open(stage.direct);
  keptTexts.set(roomID(), { message: 'mine', gists: [gistOf({ message: 'm' })] });
  stage.open();
  expect(field().textContent).toBe('From the phone\nmine');
});

test.each([
  ['no draft', undefined],
  ['an older one', 'old'],
])('what page storage holds for a closed chat outlasts a message to it. The server holds %s', async (_name, older) => {
  if (older) await typeAndPush(older);
  stage.open(stage.direct);
  await stage.settle();
  forgetPage();
  stage.onClose(roomDrafts.start());
  goOffline();
  keptTexts.set(roomID(), { message: 'old and new', gists: [gistOf(older ? { message: older } : null)] });
  roomDrafts.of(stage.group);
  const comment = buildMessage('text', { roomID: roomID(), message: 'Look' });
  if (comment) unsentMessages.send(comment, { evenOffline: true });
  await Promise.resolve();
  expect(kept()).toBe('old and new');
  await returnOnline();
  await expect.poll(draftOnServer).toBe('old and new');
  await stage.settle();
  stage.open();
  expect(field().textContent).toBe('old and new');
});

test('a text that a start finds in page storage still answers its message', async () => {
  const question = await stage.said('Lunch?');
  const answer = (message: string) => ({ message, repliedMessageId: question.id });
  await draftElsewhere(answer('Yes'));
  stage.open(stage.direct);
  forgetPage();
  goOffline();
  keptTexts.set(roomID(), { ...answer('Yes, gladly'), gists: [gistOf(answer('Yes'))] });
  await returnOnline();
  await expect.poll(draftOnServer).toBe('Yes, gladly');
  await stage.group.fetch();
  stage.open();
  expect([field().textContent, strip()]).toEqual(['Yes, gladly', expect.stringContaining('Lunch?')]);
});

test('what is written while a draft is compared after an outage outlasts a list entry with words of another device', async () => {
  const question = await stage.said('Lunch?');
  const path = `/user/history/chat/${roomID()}`;
  await typeAndPush('Old');
  goOffline();
  await keys(' and');
  await stage.server.knobs.hold(path);
  await returnOnline();
  await keys(' mine');
  // The text need not wait for a pause any more.
  reply(question);
  // As the chat list has it, which asks at the same time.
  const draftMessage = { message: 'From the phone' };
  stage.group.set({ draftMessage });
  await new Promise(requestAnimationFrame);
  expect(field().textContent).toBe('Old and mine');
  const { knobs, accounts } = stage.server;
  await stage.server.knobs.withholdNext('draft_self', accounts[0].id);
  await knobs.emitAs(accounts[0].id, 'draft', { roomID: roomID(), draftMessage });
  await knobs.release();
  await expect.poll(() => field().textContent).toBe('From the phone\nOld and mine');
});

test.each<[string, (own: MessageModel) => unknown]>([
  ['is opened at once', () => {}],
  ['is opened at once for an edit', edit],
])('what a start finds in page storage still answers its message in a chat that %s', async (_name, begin) => {
  const question = await stage.said('Lunch?');
  const own = await stage.said('Mine', {}, 'anna');
  stage.open(stage.direct);
  forgetPage();
  goOffline();
  keptTexts.set(roomID(), { message: 'Yes', repliedMessageId: question.id, gists: [gistOf(null)] });
  await stage.server.knobs.hold(`/user/history/chat/${roomID()}`);
  await returnOnline();
  stage.open();
  begin(own);
  await stage.server.knobs.release();
  await expect.poll(async () => (await serverDraft())?.message).toBe('Yes');
  await stage.settle();
  if (stage.composer.keyboardType === KEYBOARD_TYPES.EDIT) await keys('{Escape}');
  await expect.poll(strip).toContain('Lunch?');
  await push();
  expect([field().textContent, strip()]).toEqual(['Yes', expect.stringContaining('Lunch?')]);
  expect(await serverDraft()).toMatchObject({ message: 'Yes', repliedMessageId: question.id });
});

test('what a start finds in page storage answers its message also when Enter comes before the quote', async () => {
  const question = await stage.said('Lunch?');
  stage.open(stage.direct);
  forgetPage();
  goOffline();
  keptTexts.set(roomID(), { message: 'Yes', repliedMessageId: question.id, gists: [gistOf(null)] });
  await stage.server.knobs.hold(`/user/history/chat/${roomID()}`);
  await returnOnline();
  stage.open();
  await keys('{Enter}');
  expect(stage.sent()).toMatchObject([{ message: 'Yes', repliedMessageId: question.id }]);
  await stage.server.knobs.release();
  await expect.poll(() => unsentMessages.inRoom(roomID())).toEqual([]);
});

test('a forward that a start finds in page storage leaves whole, also when Enter comes before its messages', async () => {
  const forwarded = await stage.said('Lunch?');
  stage.open(stage.direct);
  forgetPage();
  goOffline();
  keptTexts.set(roomID(), { message: 'Look', forwardMessageId: [forwarded.id], gists: [gistOf(null)] });
  await stage.server.knobs.hold(`/user/history/chat/${roomID()}`);
  await returnOnline();
  stage.open();
  await keys('{Enter}');
  expect([stage.sent(), field().textContent]).toEqual([[], 'Look']);
  await stage.server.knobs.release();
  await expect.poll(canSend).toBe(true);
  await keys('{Enter}');
  expect(stage.sent()).toMatchObject([{ message: 'Look' }]);
  expect(stage.emitted('forwardMessage')).toMatchObject([{ messageId: [forwarded.id] }]);
  await expect.poll(() => unsentMessages.inRoom(roomID())).toEqual([]);
});

test('a reply that was begun without a line, and a quit before its first word, cost no words of another device', async () => {
  const question = await stage.said('Lunch?');
  goOffline();
  reply(question);
  stage.open(stage.direct);
  forgetPage();
  const { knobs, accounts } = stage.server;
  await knobs.emitAs(accounts[0].id, 'draft', { roomID: roomID(), draftMessage: { message: 'From the phone' } });
  await returnOnline();
  await expect.poll(serverDraft).toMatchObject({ message: 'From the phone', repliedMessageId: question.id });
  await stage.settle();
  stage.open();
  await expect.poll(strip).toContain('Lunch?');
  expect(field().textContent).toBe('From the phone');
});

test('what waits for a group that was deleted meanwhile is read once more by its writer, and goes', async () => {
  const { knobs, accounts, roomId } = stage.server;
  socketIOManager.disconnect();
  await keys('See you at ten{Enter}');
  stage.open(stage.direct);
  await knobs.requestAs(accounts[0].id, `DELETE /room/${roomId}`);
  socketIOManager.connect();
  const notice = page.getByRole('dialog', { name: 'Not sent' });
  await expect.element(notice).toHaveTextContent('See you at ten');
  expect(unsentMessages.all()).toEqual([]);
  await notice.getByRole('button', { name: 'Close' }).click();
  const { events } = await stage.server.record();
  expect(events.filter(({ name }) => name === 'sendMessage')).toEqual([]);
});

test('of an answer to a message that has been deleted since, nothing is left when its words are', async () => {
  const question = await stage.said('Lunch?');
  stage.open(stage.direct);
  forgetPage();
  goOffline();
  keptTexts.set(roomID(), { message: 'Yes', repliedMessageId: question.id, gists: [gistOf(null)] });
  const { knobs, accounts } = stage.server;
  await knobs.emitAs(accounts[1].id, 'deleteMessage', { messageID: [question.id], delForAll: true });
  await returnOnline();
  stage.open();
  await push();
  expect(field().textContent).toBe('Yes');
  await keys(ALL);
  await push();
  expect(await serverDraft()).toBeUndefined();
});

test('while a forward looks for its target, a draft from another device waits in its chat', async () => {
  startForward(await stage.said('Lunch?'));
  await draftElsewhere({ message: 'From the phone' });
  await push();
  expect([field().textContent, drafts()]).toEqual(['', []]);
  await keys('{Escape}');
  expect([field().textContent, await draftOnServer()]).toEqual(['From the phone', 'From the phone']);
});

test('two chats in quick change keep what was typed and emptied in each, however late the answers come', async () => {
  await keys('one');
  stage.passSeconds(7);
  await keys('{Control>}a{/Control}{Delete}');
  stage.open(stage.direct);
  await keys('two');
  stage.open();
  stage.open(stage.direct);
  stage.open();
  await stage.settle();
  expect(field().textContent).toBe('');
  await push();
  await stage.group.fetch();
  expect([field().textContent, await draftOnServer()]).toEqual(['', undefined]);
  stage.open(stage.direct);
  expect(field().textContent).toBe('two');
});

test('what was typed just before the session ended is kept for its user', async () => {
  await keys('Half a thought');
  loginUserManager.clear();
  await stage.signIn();
  expect(kept()).toBe('Half a thought');
});

test('what waited for a pause when the session ended takes no place of newer words in the next one', async () => {
  stage.open(stage.direct);
  roomDrafts.of(stage.group).followComment('', { message: 'Old', entities: [] });
  stage.passSeconds(0.5);
  loginUserManager.clear();
  socketIOManager.disconnect();
  await stage.signIn();
  await returnOnline();
  await expect.poll(draftOnServer).toBe('Old');
  await draftElsewhere({ message: 'Old and newer' });
  await push();
  expect(await draftOnServer()).toBe('Old and newer');
});

test('what is typed while a draft is being compared after an outage outlasts the older one, which is sent elsewhere', async () => {
  const path = `/user/history/chat/${roomID()}`;
  await typeAndPush('Old');
  goOffline();
  await keys(' and');
  await stage.server.knobs.hold(path);
  await returnOnline();
  await keys(' new');
  stage.passSeconds(7);
  await draftElsewhere(null);
  expect(field().textContent).toBe('Old and new');
  await stage.server.knobs.release();
  await push();
  expect([field().textContent, await draftOnServer()]).toEqual(['Old and new', 'Old and new']);
});

test('what was begun after a text that was sent offline outlasts the session, beside the words of another device', async () => {
  await typeAndPush('Old');
  goOffline();
  await keys('{Enter}Next');
  stage.passSeconds(0.5);
  loginUserManager.clear();
  stage.open(stage.direct);
  forgetPage();
  await stage.signIn();
  const { knobs, accounts } = stage.server;
  const draftMessage = { message: 'From the phone' };
  await knobs.emitAs(accounts[0].id, 'draft', { roomID: roomID(), draftMessage });
  await stage.group.fetch();
  stage.open();
  expect(field().textContent).toBe('From the phone\nNext');
});

test('a file of before the quit, which arrives without a composer, does not take the draft of its chat along', async () => {
  const { knobs, accounts } = stage.server;
  const roomID = stage.direct.roomID ?? '';
  await knobs.emitAs(accounts[0].id, 'draft', { roomID, draftMessage: { message: 'And then' } });
  const message = buildMessage('text', { roomID, message: 'A file' }) as OutgoingMessage;
  const asked = () => stage.server.requests(`/user/history/chat/${roomID}`);
  const before = (await asked()).length;
  unsentMessages.keep(message, { isDone: false, repeat() {}, end() {} }, false);
  await expect.poll(async () => (await asked()).length).toBeGreaterThan(before);
  await stage.settle();
  unsentMessages.send(message);
  await expect.poll(() => draftOnServer(roomID)).toBe('And then');
  await expect.poll(() => unsentMessages.inRoom(roomID)).toEqual([]);
  await stage.settle();
  expect(await draftOnServer(roomID)).toBe('And then');
});

test.each([
  ['has been read', 'From the phone'],
  ['cannot be read for a long time', ''],
])('a message that has waited for the line leaves when the draft that it would end %s', async (_when, left) => {
  const { knobs, accounts } = stage.server;
  const arrived = async () => (await stage.server.record()).events.filter(({ name }) => name === 'sendMessage').length;
  await typeAndPush('Old');
  socketIOManager.disconnect();
  await keys('{Enter}');
  await knobs.emitAs(accounts[0].id, 'draft', { roomID: roomID(), draftMessage: { message: 'From the phone' } });
  const path = `/user/history/chat/${roomID()}`;
  const asked = async () => (await stage.server.requests(path)).length;
  const before = await asked();
  await knobs.hold(path);
  await returnOnline();
  await expect.poll(asked).toBeGreaterThan(before);
  // So long it can take on a slow line.
  stage.passSeconds(24);
  await draftOnServer();
  expect(await arrived()).toBe(0);
  if (left) await knobs.release();
  else stage.passSeconds(4);
  await expect.poll(arrived).toBe(1);
  await knobs.release();
  await expect.poll(() => draftOnServer()).toBe(left || undefined);
  await expect.poll(() => field().textContent).toBe(left);
});

test('after a line that came back for a moment only, drafts reach the server again', async () => {
  const { knobs } = stage.server;
  const path = `/user/history/chat/${roomID()}`;
  await typeAndPush('Old');
  goOffline();
  await keys(' and new');
  const asked = async () => (await stage.server.requests(path)).length;
  const before = await asked();
  await knobs.answerWith({ path, status: 500, times: 9 });
  await returnOnline();
  await expect.poll(asked).toBeGreaterThan(before);
  await keys('{Enter}');
  await expect.poll(() => unsentMessages.inRoom(roomID())).toEqual([]);
  socketIOManager.disconnect();
  await knobs.behave();
  await returnOnline();
  await keys('Next');
  await push();
  await expect.poll(draftOnServer).toBe('Next');
});

test('a draft that is too long for the server stays on this machine, and is not sent either', async () => {
  const log = 'x'.repeat(800_000);
  await typeAndPush('old');
  pasteText(log);
  await push();
  expect([drafts().length, kept()?.length]).toEqual([1, log.length + 3]);
  await keys('{Enter}');
  await expect.element(page.getByText('The message is too long')).toBeVisible();
  expect([stage.sent(), field().textContent?.length]).toEqual([[], log.length + 3]);
  stage.open(stage.direct);
  forgetPage();
  stage.open();
  expect(field().textContent).toHaveLength(log.length + 3);
});

test('what waited for the line in a chat goes with it when the chat is deleted', async () => {
  goOffline();
  await keys('for nobody');
  stage.open(stage.direct);
  expect(kept()).toBe('for nobody');
  eventBus.trigger(APP_EVENTS.DELETE_ROOM, { roomID: roomID() });
  stage.passSeconds(1);
  await returnOnline();
  const heard = async () =>
    (await stage.server.record()).events.map(({ name, payload }) => `${name} ${asRecord(payload).roomID}`);
  // Whatever had waited for the line leaves before this.
  await keys('x');
  await expect.poll(heard).toContain(`sendtyping ${stage.direct.roomID}`);
  expect([kept(), await heard()]).toEqual([undefined, expect.not.arrayContaining([`draft ${roomID()}`])]);
});

test('what one user has typed is not pushed or kept for the next one', async () => {
  await keys('private');
  await stage.signIn(stage.server.accounts[1]);
  stage.open(stage.direct);
  expect([drafts(), kept()]).toEqual([[], undefined]);
});

test('during an edit the text put aside is the draft', async () => {
  const own = await stage.said('Tpyo', {}, 'anna');
  await keys('aside');
  edit(own);
  await typeAndPush('!');
  await draftElsewhere({ message: 'aside, and more' });
  expect([field().textContent, drafts()]).toEqual(['Tpyo!', [{ message: 'aside' }]]);
  await keys('{Escape}');
  expect(field().textContent).toBe('aside, and more');
});

test('until it is back, what a forward had put aside is the draft, and another device may change it', async () => {
  const forwardMessages = [await stage.said('One')];
  await keys('aside');
  chats.trigger(APP_EVENTS.MESSAGE_FORWARD_REQUEST, { forwardMessages, draftText: 'Look' });
  await keys('{Enter}');
  await typeAndPush('Next');
  expect(await draftOnServer()).toBe('aside\nNext');
  await draftElsewhere({ message: 'aside, and more' });
  expect(field().textContent).toBe('Next');
  await keys('{Enter}');
  stage.passSeconds(2);
  expect(field().textContent).toBe('aside, and more');
});

test.each([
  ['a reply that is gone', { message: 'a', repliedMessageId: 'gone', forwardMessage: [null] }, 'a'],
  [
    'entities beyond the text',
    {
      message: 'ab',
      entities: [
        { type: 8, offset: 1, length: 9 },
        { type: 1, offset: 5, length: 2 },
      ],
    },
    'a<b>b</b>',
  ],
  [
    'rubbish for entities',
    { message: '<i>', entities: [null, 7, { type: 12, offset: 0, length: 3, url: 'javascript:x' }] },
    '&lt;i&gt;',
  ],
  ['no text', { message: 7 as never, entities: 'none' }, ''],
])('a draft with %s opens as a plain one', (_name, draftMessage, markup) => {
  stage.direct.set({ draftMessage });
  stage.open(stage.direct);
  expect([field().innerHTML, stage.composer.keyboardType]).toEqual([markup, KEYBOARD_TYPES.DEFAULT]);
});

test('only the deletion of this chat empties the field', async () => {
  await keys('stays');
  await stage.server.knobs.emitTo(stage.server.accounts[0].id, 'history_deleted', { roomID: stage.direct.roomID });
  await stage.settle();
  expect(field().textContent).toBe('stays');
  eventBus.trigger(APP_EVENTS.DELETE_DRAFT_MESSAGE, { roomID: roomID() });
  await push();
  expect([field().textContent, drafts(), kept()]).toEqual(['', [], undefined]);
});
