/*
 * Opens the delete question on a page and checks the buttons offered, what goes out over the
 * socket and what is announced on the bus. The socket's emit is replaced by a recorder, so the
 * tests read sent, which is emptied before each of them, and the user is anna, whose id the OWN
 * fields carry. The promise settles only when the question is answered or ended, so a test keeps
 * it in done, acts, and only then awaits it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { ChatModel } from '../../records/chats';
import { MessageModel } from '../../records/messages';
import { idAt, messageAt, ROOM } from '../../records/messages/messages.fixture';
import { stageEachTest } from '../../testing';
import { openDeleteConfirmationModal } from '..';

const stage = stageEachTest();
const OWN = { userID: 'anna' };

let sent: unknown[][];
beforeEach(() => {
  sent = [];
  vi.spyOn(loginUserManager, 'getUserId').mockReturnValue('anna');
  vi.spyOn(socketIOManager, 'emit').mockImplementation((...event) => void sent.push(event));
  stage.onClose(() => vi.restoreAllMocks());
});

const buttonElements = () => [
  ...document.querySelectorAll<HTMLElement>('.popup--confirmation button:not(.js-more-info)'),
];
const buttons = () => buttonElements().map(({ textContent }) => textContent?.trim());
const press = (name: string) => buttonElements()[buttons().indexOf(name)]?.click();
const title = () => document.querySelector('.popup__title')?.textContent;

const messagesOf = (...records: object[]) =>
  records.map((fields, minute) => new MessageModel(messageAt(minute, fields)));

// The last column maps each deleting button to the delForAll it must send. In a channel the single
// "Yes" sends true.
test.each<[string, object, object[], Record<string, boolean>]>([
  ['an own message', {}, [OWN], { Yes: false, 'Yes, for everyone': true }],
  ['an own and another’s', {}, [OWN, {}], { Yes: false }],
  ['another’s, by an administrator', { room: { userStatus: 2 } }, [{}], { Yes: false, 'Yes, for everyone': true }],
  ['in a channel', { room: { userStatus: 2, readOnly: 1 } }, [OWN], { Yes: true }],
  ['in the saved messages', { chatType: 4 }, [OWN], { Yes: false }],
])('deleting %s', async (_name, chat, records, choices) => {
  const openChat = new ChatModel({ roomID: ROOM, chatType: 3, ...chat });
  channel('chats-channel').reply(APP_EVENTS.CHAT_MODEL, openChat);
  // Left open in another section.
  appStateManager.updateCurrentChat(new ChatModel({ roomID: '3-news', chatType: 3, room: { readOnly: 1 } }));
  const onDeleted = vi.fn();
  const messages = messagesOf(...records);
  const messageID = messages.map(({ id }) => id);
  // The text speaks of "your own" only where deletion for everyone is offered as well; an own
  // message in a channel gets the plain wording.
  const areOwn = 'Yes, for everyone' in choices && records[0] === OWN;
  for (const [choice, delForAll] of Object.entries(choices)) {
    const done = openDeleteConfirmationModal(null, messages, onDeleted);
    // The first button is skipped, because the table lists only the answers that delete.
    expect([title()?.includes('these'), buttons().slice(1)]).toEqual([records.length > 1, Object.keys(choices)]);
    expect(document.querySelector('.popup--confirmation')?.textContent?.includes('your own')).toBe(areOwn);
    press(choice);
    await done;
    // pop takes the event out again, so a second one for the same answer would remain and fail the
    // check after the loop.
    expect(sent.pop()).toEqual(['deleteMessage', { messageID, userID: 'anna', delForAll }]);
  }
  expect([sent, onDeleted.mock.calls.length]).toEqual([[], Object.keys(choices).length]);
});

test.each([{ isFailed: true }, { isFileUploading: true }, { isSending: true }])(
  'a local copy with %j goes without a word to the server',
  async (state) => {
    const onGone = vi.fn();
    eventBus.on(APP_EVENTS.DELETE_MESSAGE, onGone);
    const done = openDeleteConfirmationModal(messagesOf({ ...OWN, _id: '_ 0', ...state })[0]);
    press('Yes');
    await done;
    expect([sent, onGone.mock.calls]).toEqual([[], [[{ messageID: '_ 0', roomID: ROOM }]]]);
  },
);

test('a message that arrives while the question stands is deleted on the server', async () => {
  const [message] = messagesOf({ ...OWN, _id: '_ 0', isFailed: true });
  const done = openDeleteConfirmationModal(message);
  // The merge gives the failed copy its server id while the question is open. What is sent must be
  // this id, not the "_ 0" it had when the question was asked.
  message?.merge(messageAt(0, OWN));
  press('Yes');
  await done;
  expect(sent).toMatchObject([['deleteMessage', { messageID: [idAt(0)] }]]);
});

test.each<[string, (ids: string[]) => void]>([
  [
    'they are deleted elsewhere',
    (ids) => {
      for (const messageID of ids) eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID });
    },
  ],
  ['the chat is deleted', () => eventBus.trigger(APP_EVENTS.DELETE_ROOM, { roomID: ROOM })],
  ['another chat opens', () => appStateManager.updateCurrentChat(new ChatModel({ roomID: '3-news', chatType: 3 }))],
])('the question goes with its messages when %s', async (_end, end) => {
  channel('chats-channel').reply(APP_EVENTS.CHAT_MODEL, new ChatModel({ roomID: ROOM, chatType: 3 }));
  const messages = messagesOf(OWN, OWN);
  const done = openDeleteConfirmationModal(null, messages);
  // The deletion of a message that is not among those asked about must leave the question
  // standing.
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: 'another' });
  expect(title()).toContain('these');
  end(messages.map(({ id }) => String(id)));
  await done;
  // The promise resolves although nobody answered, and nothing has been sent.
  expect([title(), sent]).toEqual([undefined, []]);
});
