import { beforeEach, expect, test, vi } from 'vitest';
import type { ConfirmModalOptions } from '../../components/popup';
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

let question: ConfirmModalOptions;
let sent: unknown[][];
beforeEach(() => {
  sent = [];
  vi.spyOn(loginUserManager, 'getUserId').mockReturnValue('anna');
  vi.spyOn(socketIOManager, 'emit').mockImplementation((...event) => void sent.push(event));
  stage.onClose(() => vi.restoreAllMocks());
  channel('app-channel').on(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, (options) => {
    question = options;
  });
});

const messagesOf = (...records: object[]) =>
  records.map((fields, minute) => new MessageModel(messageAt(minute, fields)));

test.each<[string, object, object[], Record<string, boolean>]>([
  ['an own message', {}, [OWN], { Yes: false, 'Yes, for everyone': true }],
  ['an own and another’s', {}, [OWN, {}], { Yes: false }],
  ['another’s, by an administrator', { room: { userStatus: 2 } }, [{}], { Yes: false, 'Yes, for everyone': true }],
  ['in a channel', { room: { userStatus: 2, readOnly: 1 } }, [OWN], { Yes: true }],
  ['in the saved messages', { chatType: 4 }, [OWN], { Yes: false }],
])('deleting %s', (_name, chat, records, choices) => {
  const openChat = new ChatModel({ roomID: ROOM, chatType: 3, ...chat });
  channel('chats-channel').reply(APP_EVENTS.CHAT_MODEL, openChat);
  // Left open in another section.
  appStateManager.updateCurrentChat(new ChatModel({ roomID: '3-news', chatType: 3, room: { readOnly: 1 } }));
  const onDeleted = vi.fn();
  const messages = messagesOf(...records);
  openDeleteConfirmationModal(null, messages, onDeleted);
  expect([sent, question.title?.includes('these')]).toEqual([[], records.length > 1]);

  for (const { action } of question.submits ?? []) action?.();
  const messageID = messages.map(({ id }) => id);
  expect(question.submits?.map(({ title }) => title)).toEqual(Object.keys(choices));
  expect(sent).toEqual(
    Object.values(choices).map((delForAll) => ['deleteMessage', { messageID, userID: 'anna', delForAll }]),
  );
  expect(onDeleted).toHaveBeenCalledTimes(sent.length);
});

test.each([{ isFailed: true }, { isFileUploading: true }, { isSending: true }])(
  'a local copy with %j goes without a word to the server',
  (state) => {
    const onGone = vi.fn();
    eventBus.on(APP_EVENTS.DELETE_MESSAGE, onGone);
    openDeleteConfirmationModal(messagesOf({ ...OWN, _id: '_ 0', ...state })[0]);
    question.submits?.[0]?.action?.();
    expect([sent, onGone.mock.calls]).toEqual([[], [[{ messageID: '_ 0', roomID: ROOM }]]]);
  },
);

test('a message that arrives while the question stands is deleted on the server', () => {
  const [message] = messagesOf({ ...OWN, _id: '_ 0', isFailed: true });
  openDeleteConfirmationModal(message);
  message?.merge(messageAt(0, OWN));
  question.submits?.[0]?.action?.();
  expect(sent).toMatchObject([['deleteMessage', { messageID: [idAt(0)] }]]);
});
