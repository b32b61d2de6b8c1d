/*
 * Plays server events into registerServerEvents through a plain emitter and compares what the page
 * gets to hear. Both the event bus and "socket-channel" write into the one list `raised`, so a
 * test checks the place, the payload and the order across the two. Before each test a user with
 * the id 'me' is signed in, which decides what counts as own, and the recorders are attached
 * before the handlers. Payloads are copied on the way in and out, because some handlers write into
 * them.
 */
import { beforeEach, expect, test } from 'vitest';
import { APP_EVENTS, channel, createEvents, eventBus } from '../../core/bus';
import { log } from '../../core/logging';
import { stageEachTest } from '../../testing';
import { loginUserManager as session } from '../session';
import type { SocketConnection } from '.';
import { registerServerEvents } from './serverEvents';

stageEachTest();

type Raised = [name: string, payload?: unknown];
let server: ReturnType<typeof createEvents>;
let raised: Raised[];

/**
 * Builds an expected entry in the form the recorder writes: the place, a space and the event's
 * name, then the payload. Called without a payload it gives a list of one, as for FORCED_LOGOUT.
 */
const bus = (key: keyof typeof APP_EVENTS, ...payload: unknown[]) => [`bus ${APP_EVENTS[key]}`, ...payload];
const socket = (key: keyof typeof APP_EVENTS, ...payload: unknown[]) => [`socket ${APP_EVENTS[key]}`, ...payload];

beforeEach(() => {
  session.setUser({ _id: 'me', name: 'Anna' });
  server = createEvents();
  raised = [];
  // The copy freezes a payload as it was when raised. A service message is announced first and
  // gets its direction afterwards, on the same object; without the copy both entries would show
  // direction 1.
  const note =
    (place: string) =>
    (name: string, ...payload: unknown[]) =>
      raised.push([`${place} ${name}`, ...structuredClone(payload)] as Raised);
  eventBus.on('all', note('bus'));
  channel('socket-channel').on('all', note('socket'));
  registerServerEvents(server as unknown as SocketConnection, log);
});

const own = { direction: 2, isSending: false, isFailed: false, isFileUploading: false };
/**
 * Makes a whole table row. The numbers differ by action: typing gives 1 for start and 0 for stop,
 * an upload 3 and 4. The expected payload holds the sender twice, as userId and as userID, because
 * the handler adds the second and keeps the first.
 */
const typing = (action: string, command: string, type: number) => {
  const payload = { action, command, userId: 'u' };
  return ['history_action', payload, [bus('MESSAGE_TYPING', { ...payload, type, userID: 'u' })]] as const;
};
const shared = { callId: 'call', conferenceId: 'conf', userId: 'u', veskoUserId: 'v' };

// Each row holds a server event, its payload and all that it may raise, in order. An empty list
// means that the event must be swallowed, as with a logout meant for another user.
test.each<readonly [string, unknown, readonly unknown[]]>([
  ['read_message', { roomID: 'r' }, [bus('READ_MESSAGES', { roomID: 'r' })]],
  ['guests_detected', { roomID: 'r' }, [socket('GUESTS_DETECTED', { roomID: 'r' })]],
  ['callHistory_deleted', undefined, [bus('CALLHISTORY_DELETE', undefined)]],
  ['onlinestatus', { status: 1 }, [socket('ONLINE_STATUS', { status: 1 })]],
  ['incallstatus', null, []],
  ['new_room', { conversation: { _id: 'c' } }, [bus('NEW_ROOM', { roomID: '3-c', conversation: { _id: 'c' } })]],
  ['new_room', { conversation: {}, roomID: 'r' }, [bus('NEW_ROOM', { roomID: 'r', conversation: {} })]],
  ['new_room', { roomID: 'r' }, []],
  ['added_to_chat', { roomID: 'r', more: 1 }, [bus('NEW_ROOM', { roomID: 'r' })]],
  [
    'history_deleted',
    { roomID: 'r' },
    [bus('DELETE_DRAFT_MESSAGE', { roomID: 'r' }), bus('DELETE_ROOM', { roomID: 'r' })],
  ],
  typing('typing', 'start', 1),
  typing('typing', 'stop', 0),
  typing('send_image', 'start', 3),
  typing('send_file', 'stop', 4),
  ['history_action', { action: 'dance' }, []],
  ['newmessage', { userID: 'me' }, [bus('NEW_MESSAGE', { userID: 'me', ...own })]],
  [
    'newmessage',
    { serviceMessage: null },
    [bus('NEW_SERVICE_MESSAGE', { serviceMessage: null }), bus('NEW_MESSAGE', { serviceMessage: null, direction: 1 })],
  ],
  [
    'updatemessages',
    { messageList: [{ deleted: 5 }, { _id: 'm' }] },
    [bus('DELETE_MESSAGE', { deleted: 5 }), bus('UPDATE_MESSAGE', { _id: 'm' })],
  ],
  [
    'message_deleted',
    [{ _id: 'a' }, { _id: 'b' }],
    [bus('DELETE_MESSAGE', { _id: 'a' }), bus('DELETE_MESSAGE', { _id: 'b' })],
  ],
  [
    'reactions_changed',
    { roomId: 'r', messages: [{ messageId: 'm' }] },
    [socket('REACTIONS_CHANGED', { messageId: 'm', roomId: 'r' })],
  ],
  [
    'messagesPinned',
    { ids: ['a', 'b'], chatId: 'c', pinnedForAll: 1 },
    ['a', 'b'].map((messageId) => socket('MESSAGES_PINNED', { messageId, chatId: 'c', pinnedForAll: 1 })),
  ],
  ['messagesUnpinned', { ids: ['a'], chatId: 'c' }, [socket('MESSAGES_UNPINNED', { messageId: 'a', chatId: 'c' })]],
  ['logout', { userId: 'me' }, [bus('FORCED_LOGOUT')]],
  ['logout', { userId: 'other' }, []],
  ['conference_request', { confId: 'c' }, []],
  [
    'conference_answer_mine',
    { confId: 'c' },
    [bus('CONFERENCE_ANSWER_MINE', { confId: 'c' }), bus('SIDEBAR_CALL_NOTIFICATION_HIDE')],
  ],
  ['conference_deleted', { ids: ['a'] }, [bus('CONFERENCE_DELETE', ['a'])]],
  [
    'conference_doc_sharing_started',
    shared,
    [
      socket('CONFERENCE_SPOTLITE_PARTICIPANT', { conferenceId: 'call', userId: 'u', veskoUserId: 'v' }),
      socket('NERLODOCUMENT_SHARING_START', shared),
    ],
  ],
])('%s with %j', (name, payload, expected) => {
  // The handlers of newmessage and history_action add fields to the payload they get, so the row's
  // own objects stay out of their reach.
  server.trigger(name, structuredClone(payload));
  expect(raised).toEqual(expected);
});

const person = (name: string) => ({ name, avatar: { thumbnail: { nameOnServer: `${name}.png` } } });
/**
 * Team, Caller and Callee have different names and pictures, so a result shows at once which of
 * the three it was taken from.
 */
const info = { ...person('Team'), usersCount: 7, initiator: person('Caller'), user: person('Callee') };

// The kinds follow typeUnion: 1 is a private call, 3 and -1 take the room's branch, and 0 matches
// none, so neither targetID nor avatar is set. Only private calls replace the usersCount of 7 with
// 1.
test.each([
  [
    { typeUnion: 1, targetId: 'me', info },
    { targetID: 'me', name: 'Caller', avatar: 'user/Caller.png', usersCount: 1 },
  ],
  [
    { typeUnion: 1, userID: 'u', info },
    { targetID: 'u', name: 'Callee', avatar: 'user/Callee.png', usersCount: 1 },
  ],
  [
    { typeUnion: 1, targetId: 'me' },
    { targetID: 'me', name: '', avatar: null, usersCount: 1 },
  ],
  [
    { typeUnion: 3, targetId: 't', info },
    { targetID: 't', name: 'Team', avatar: 'room/Team.png', usersCount: 7 },
  ],
  [
    { typeUnion: -1, roomID: 'own' },
    { targetID: 'own', name: '', avatar: null, usersCount: null },
  ],
  [
    { typeUnion: 0, info },
    { name: 'Team', usersCount: 7 },
  ],
])('an incoming call %# names whom the user will talk to', (conference, expected) => {
  // The empty deletedFor is there to be dropped: it may survive inside confInfo, but would fail
  // the comparison at the top of the call record.
  const payload = { confId: 'c', roomID: 'r', userStatus: 2, confInfo: { ...conference, deletedFor: [] } };
  server.trigger('conference_request', payload);
  // Repeats the spread order of toIncomingCall, with the payload last. The undefined info stands
  // for a field that must be gone, since toEqual treats both alike.
  const call = { ...conference, info: undefined, id: 'c', ...expected, ...payload };
  expect(raised).toEqual([bus('START_INCOMING_CALL', call)]);
});

test('muting on another device reaches the mute list before it is announced', () => {
  // Runs while the event is being raised, so it sees the mute list as any other listener would at
  // that moment.
  eventBus.on(APP_EVENTS.CHAT_MUTE_TOGGLED, ({ chatId, muted }) =>
    expect(session.isChatMuted(String(chatId))).toBe(muted === 1),
  );
  // Here the chat has to be worked out from the room: '1-me-ben' without the own id leaves 'ben'.
  // The "mute" event below names its target directly, so its announcement has no roomId.
  server.trigger('history_notifications', { roomID: '1-me-ben', action: 'mute' });
  server.trigger('mute', { target: 'ben', action: 'unmute', type: 1 });
  expect(raised).toEqual([
    bus('CHAT_MUTE_TOGGLED', { roomId: '1-me-ben', chatId: 'ben', muted: 1 }),
    bus('CHAT_MUTE_TOGGLED', { chatId: 'ben', muted: 0 }),
  ]);
});

test("changes of the own user last over a restore; those of others' don't touch it", () => {
  // The nested _id must not replace the user's identity: the name changes, while the id is still
  // 'me' at the end.
  server.trigger('user_updated', { _id: 'me', user: { _id: 'forged', name: 'Anna B.' } });
  server.trigger('user_updated', { _id: 'ben', user: { name: 'Ben' } });
  server.trigger('set_donotdisturb_self', { state: true });
  session.restore();
  expect(session.getUserJSON()).toEqual({ _id: 'me', name: 'Anna B.', doNotDisturb: true });
  // Both user_updated events are announced, whoever they are about. The do-not-disturb change only
  // goes into the session and raises nothing.
  expect(raised).toHaveLength(2);
});

test('no payload, however odd, breaks a handler', () => {
  const names: string[] = [];
  // Only gathers the names. push answers the new length, which is never 0, so `on` always returns
  // the collector and chained calls work.
  const collector = { on: (name: string) => names.push(name) && collector };
  registerServerEvents(collector as unknown as SocketConnection, log);
  const oddFields = {
    messageList: [null],
    messages: [null],
    ids: 5,
    roomID: 5,
    confInfo: 'x',
    conversation: 1,
    user: null,
  };
  // Without this, an empty list of names would let the loop below pass without trying anything.
  expect(names).toContain('newmessage');
  for (const name of names) {
    for (const payload of [undefined, null, 'text', [null], {}, oddFields]) {
      expect(() => server.trigger(name, structuredClone(payload)), name).not.toThrow();
    }
  }
});
