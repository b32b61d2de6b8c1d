import Backbone from 'backbone';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PageNotice } from '../../shared/records';
import { loginUserManager } from '../connection/session';
import { socketIOManager } from '../connection/socket';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../core/bus';
import { MESSAGE_DIRECTION } from '../core/consts';
import { localizationManager } from '../core/i18n';
import { injector } from '../core/injector';
import { router } from '../core/navigation';
import { soundManager } from '../core/sounds';
import { localStorageManager } from '../core/storage';
import { ChatModel } from '../records/chats';
import { onBus, ownId } from '../records/chats/chats.fixture';
import { CARD, DOCUMENT, messageAt, person, ROOM, saying, withFile } from '../records/messages/messages.fixture';
import { layDialog, stageWithServerEachTest } from '../testing';
import { NonPersistenceNotification } from './display/NonPersistenceNotification';
import { PersistenceNotification } from './display/PersistenceNotification';
import { NotificationManager } from './notificationManager';

const MARKUP = '<img src=x onerror=alert(1)>';
const PRIVATE = { roomID: '1-anna-ben' };
const stage = stageWithServerEachTest();
const chats = new Backbone.Model();
let manager: NotificationManager;

class EngineNotification extends EventTarget {
  static permission = 'granted';
  static requestPermission = vi.fn();
  static standing = new Set<EngineNotification>();
  readonly title: string;
  readonly options: NotificationOptions;

  constructor(title: string, options: NotificationOptions) {
    super();
    this.title = title;
    this.options = options;
    EngineNotification.standing.add(this);
  }

  close(): void {
    EngineNotification.standing.delete(this);
  }
}

const start = () => manager.init(socketIOManager, localizationManager, undefined, localStorageManager, appStateManager);
const arrive = (fields: object = {}) =>
  onBus('NEW_MESSAGE', messageAt(1, { direction: MESSAGE_DIRECTION.INCOMING, ...fields }));
const shown = () => stage.host.sentOn('ipc-show-notification').map(([notice]) => notice as PageNotice);
const closings = () => stage.host.sentOn('ipc-close-notification').length;
const soundCount = () => vi.mocked(soundManager.notification).mock.calls.length;
const mention = (userId?: string) => ({ entities: [{ type: 1, offset: 0, length: 1, userId }] });
const mute = () => loginUserManager.toggleMuteChat({ action: 'mute', chatId: 'weekly', roomID: ROOM });
const doNotDisturb = () => loginUserManager.updateUser({ doNotDisturb: true });

async function firstShown(): Promise<PageNotice> {
  await expect.poll(shown).not.toEqual([]);
  return shown()[0] as PageNotice;
}

/** The host's notification stands on. */
function reloadPage(): void {
  injector.get('notification.client').strategy = new NonPersistenceNotification();
}

beforeEach(async () => {
  await stage.signIn();
  EngineNotification.permission = 'granted';
  vi.stubGlobal('Notification', EngineNotification);
  vi.spyOn(soundManager, 'notification');
  channel('chats-channel').reply(APP_EVENTS.CHATS_STATE_REQUEST, () => chats);
  chats.clear();
  manager = new NotificationManager();
  start();
});
afterEach(() => {
  manager.stopListening();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test.each<[string, object]>([
  [MARKUP, { ...PRIVATE, ...saying(MARKUP) }],
  ['Name of ben: Hi', saying('Hi')],
  ['no cipher', { message: 'no cipher', user: { _id: 'ben' } }],
  ['Name of ben: [Picture] - Plan.bin', { ...PRIVATE, ...withFile('image/png') }],
  ['Name of ben: [File] - Plan.bin', withFile('application/zip')],
  ['Name of ben: [Document] - Budget', { type: 7, nerloDocument: DOCUMENT }],
  ['Name of ben: [Location] - Old Town', { type: 3, ...saying('Old Town') }],
  ['Name of ben: [Contact] - Vera Lind', { type: 4, message: CARD }],
  ['Name of ben: [Sticker]', { type: 5 }],
])('a notification reads "%s"', async (body, fields) => {
  arrive(fields);
  expect(await firstShown()).toMatchObject({ title: 'Nerlo-Cordo', body });
});

test.each<[string, () => unknown, () => object, { isMissed: boolean; isTold: boolean }]>([
  ['an own message', () => {}, () => ({ direction: MESSAGE_DIRECTION.OUTGOING }), { isMissed: false, isTold: false }],
  ['a service message', () => {}, () => ({ type: 6 }), { isMissed: false, isTold: false }],
  ['a saved message', () => {}, () => ({ roomID: '4-ben' }), { isMissed: false, isTold: false }],
  ['a message without a room', () => {}, () => ({ roomID: undefined }), { isMissed: false, isTold: false }],
  ['an unknown kind', () => {}, () => ({ type: 0 }), { isMissed: true, isTold: false }],
  ['a muted chat', mute, () => mention('vera'), { isMissed: false, isTold: false }],
  ['a chat muted elsewhere', () => {}, () => ({ muted: true }), { isMissed: false, isTold: false }],
  ['a mention in a muted chat', mute, () => mention(ownId()), { isMissed: true, isTold: true }],
  ['do not disturb', doNotDisturb, () => PRIVATE, { isMissed: false, isTold: false }],
  ['a mention of all despite do not disturb', doNotDisturb, () => mention(), { isMissed: true, isTold: true }],
  ['any open chat', () => chats.set({ activeRoomID: '3-other' }), () => ({}), { isMissed: true, isTold: false }],
])('%s', async (_name, prepare, fields, { isMissed, isTold }) => {
  const missed = vi.fn();
  eventBus.on(APP_EVENTS.NEW_MISSED_MESSAGE, missed);
  prepare();
  arrive(fields());
  await new Promise((resolve) => setTimeout(resolve));
  expect([missed.mock.calls.length, soundCount(), shown().length]).toEqual([isMissed, isTold, isTold].map(Number));
});

test('with a chat open it notifies while that is hidden or covered, and from a loss of focus until the next click or key', () => {
  chats.set({ activeRoomID: ROOM });
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  expect(manager.needToShowNotification()).toBe(true);
  hidden.mockReturnValue(false);
  layDialog(true);
  expect(manager.needToShowNotification()).toBe(true);
  layDialog(false);
  expect(manager.needToShowNotification()).toBe(false);
  for (const act of ['click', 'keydown']) {
    window.dispatchEvent(new Event('blur'));
    window.dispatchEvent(new Event('focus'));
    expect(manager.needToShowNotification()).toBe(true);
    document.body.dispatchEvent(new Event(act, { bubbles: true }));
    expect(manager.needToShowNotification()).toBe(false);
  }
  // Of a page that has loaded anew behind another window.
  vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  expect(manager.needToShowNotification()).toBe(true);
});

test('a later message overtakes one whose avatar is loading; the avatar arrives as a PNG, a long text cut', async () => {
  const senderChat = { name: 'Weekly', avatar: person('weekly').avatar };
  arrive({ senderChat, silent: 1 });
  arrive({ senderChat, silent: 1, ...PRIVATE, ...saying(`a${'🙂'.repeat(2000)}`) });
  const { title, body } = await firstShown();
  expect([title, body, soundCount()]).toEqual(['Weekly', `a${'🙂'.repeat(499)}`, 0]);

  // A loaded machine may miss the first picture's moment.
  await expect
    .poll(() => {
      if (!shown().at(-1)?.iconBase64) arrive({ senderChat });
      return atob(shown().at(-1)?.iconBase64 ?? '').slice(1, 4);
    })
    .toBe('PNG');
});

test.each<[string, () => unknown]>([
  ["the user's reading in any chat", () => onBus('READ_MESSAGES', { roomID: '3-other', unreadCount: 2 })],
  ['the deletion of its message', () => onBus('DELETE_MESSAGE', { messageID: messageAt(1)._id })],
  ['a logout', () => loginUserManager.clear()],
])('%s closes it', async (_name, close) => {
  arrive();
  await firstShown();
  close();
  expect(closings()).toBe(1);
});

test('it stands when others read what the user wrote', async () => {
  arrive();
  await firstShown();
  for (const roomID of ['3-other', ROOM]) onBus('READ_MESSAGES', { roomID, maxMessageId: messageAt(2)._id });
  expect(closings()).toBe(0);
});

test.each([
  ['', () => {}],
  [', also behind a reload of the page', reloadPage],
])('its chat opens, read on another device while the line was down: it goes%s', async (_name, meanwhile) => {
  arrive();
  await firstShown();
  meanwhile();
  const open = (roomID: string) => {
    chats.set({ activeRoomID: roomID });
    onBus('APP_CURRENT_CHAT', new ChatModel({ roomID }));
  };
  open('3-other');
  onBus('CONFERENCE_CANCEL_PARTICIPANT', {});
  expect(closings()).toBe(0);
  open(ROOM);
  expect(closings()).toBe(1);
});

test('the open chat comes out from under a photo: its notification goes', async () => {
  chats.set({ activeRoomID: ROOM });
  layDialog(true);
  arrive();
  await firstShown();
  expect(closings()).toBe(0);
  layDialog(false);
  await expect.poll(closings).toBe(1);
});

test('the open chat is read behind another window: its notification stands until the user is back', async () => {
  chats.set({ activeRoomID: ROOM });
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false);
  window.dispatchEvent(new Event('blur'));
  arrive();
  await firstShown();
  onBus('READ_MESSAGES', { roomID: ROOM, unreadCount: 0 });
  expect(closings()).toBe(0);

  hasFocus.mockReturnValue(true);
  window.dispatchEvent(new Event('focus'));
  expect(closings()).toBe(1);
});

test.each([
  ['reaches the message', { maxMessageId: messageAt(3)._id, unreadCount: 1 }],
  ['leaves nothing unread, as the message has been deleted', { maxMessageId: messageAt(2)._id, unreadCount: 0 }],
])('a reading that ends before a message leaves its notification, and one that %s does not', async (_name, reading) => {
  arrive(messageAt(3));
  await firstShown();
  onBus('READ_MESSAGES', { roomID: ROOM, maxMessageId: messageAt(2)._id, unreadCount: 1 });
  expect(closings()).toBe(0);
  onBus('READ_MESSAGES', { roomID: ROOM, ...reading });
  expect(closings()).toBe(1);
});

test('the first reading closes what the page showed before its reload', () => {
  for (const _notice of [1, 2]) onBus('READ_MESSAGES', { roomID: ROOM, unreadCount: 0 });
  expect(closings()).toBe(1);
});

test.each(['chats', 'contacts'])('a click opens the chat at the message, from the %s', async (currentPage) => {
  vi.spyOn(router, 'showParams', 'get').mockReturnValue({ currentPage });
  const navigate = vi.spyOn(router, 'navigate').mockImplementation(() => {});
  const opened = vi.fn();
  channel('chats-channel').on(APP_EVENTS.ROOM_NAVIGATE_REQUEST, opened);
  arrive();
  stage.host.emit('ipc-notification-clicked', (await firstShown()).subject);

  const { created, localID, _id, userID } = messageAt(1);
  expect(stage.host.sentOn('app-focus')).toEqual([['true']]);
  expect(appStateManager.getChatScrollPosition(ROOM)).toEqual({ created, localID, _id, userID });
  expect([opened.mock.calls, navigate.mock.calls, appStateManager.getCurrentChatID()]).toEqual(
    currentPage === 'chats' ? [[[{ roomID: ROOM }]], [], undefined] : [[], [['#chats']], ROOM],
  );
});

test("where the host shows none, the engine's own serves; a click on a call only announces itself", async () => {
  stage.host.answer('ipc-show-notification', () => Promise.reject(new Error('No notifications here')));
  const heard = vi.fn();
  channel('sw-channel').once('client:message', heard);
  const conference = new Backbone.Model({ name: 'Ben', roomID: ROOM });
  manager.handleIncomingCallRequest(conference);

  await expect.poll(() => EngineNotification.standing.size).toBe(1);
  const [notification] = EngineNotification.standing;
  expect(notification?.options).toEqual({
    body: 'Incoming call',
    tag: 'call',
    data: { roomID: ROOM },
    requireInteraction: true,
  });
  notification?.dispatchEvent(new Event('click'));
  expect([heard.mock.calls, stage.host.sentOn('app-focus')]).toEqual([[[{ action: 'call.accept' }]], []]);
  conference.trigger('destroy');
  expect(EngineNotification.standing.size).toBe(0);
});

test('the notice of a call goes when it rings no longer, not at a reading, and no call takes that of a message away', async () => {
  const conference = new Backbone.Model({ name: 'Weekly sync', roomID: ROOM, status: 1 });
  manager.handleIncomingCallRequest(conference);
  await firstShown();
  onBus('READ_MESSAGES', { roomID: ROOM, unreadCount: 0 });
  expect(closings()).toBe(0);
  conference.set({ status: 2 });
  expect(closings()).toBe(1);
  arrive();
  await expect.poll(() => shown().length).toBe(2);
  conference.trigger('destroy');
  for (const name of ['ANSWER_MINE', 'ANSWER_MINE_ANOTHER', 'CANCEL_PARTICIPANT'] as const) {
    onBus(`CONFERENCE_${name}`, {});
  }
  expect(closings()).toBe(1);
});

test('a call has buttons only through the worker', () => {
  const strategy = new PersistenceNotification();
  const show = vi.spyOn(strategy, 'show').mockResolvedValue();
  injector.get('notification.client').strategy = strategy;
  manager.handleIncomingCallRequest(new Backbone.Model({ name: 'Ben', avatar: 'user/ben.png' }));
  expect(show.mock.calls[0]?.[0].options).toMatchObject({
    icon: `${stage.server.address}/api/v2/avatar/user/ben.png`,
    actions: [
      { action: 'call.cancel', title: 'Reject' },
      { action: 'call.accept', title: 'Answer' },
    ],
  });
});

test('a refused permission is noted, and then neither notification nor sound comes', async () => {
  EngineNotification.permission = 'denied';
  EngineNotification.requestPermission.mockResolvedValue('denied');
  start();
  arrive();
  await expect.poll(() => localStorageManager.getFromJson('notification.alert.permission')).toBe(true);
  expect([shown(), soundCount()]).toEqual([[], 0]);
});

test('a permission that is withdrawn counts as soon as the engine tells of it, which is asked for no notice', async () => {
  const status = new EventTarget();
  vi.spyOn(navigator.permissions, 'query').mockResolvedValue(status as PermissionStatus);
  start();
  await Promise.resolve();
  EngineNotification.permission = 'denied';
  expect(manager.needToShowNotification()).toBe(true);
  status.dispatchEvent(new Event('change'));
  expect(manager.needToShowNotification()).toBe(false);
});
