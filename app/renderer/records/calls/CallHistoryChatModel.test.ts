/*
 * Runs call-history records against a staged server, with a fresh sign-in before each test.
 * Records are mostly built through `parse`, then changed by events on the socket channel and the
 * event bus or by server answers. The tests read the outcome from the record, its collection or
 * the server's log of requests.
 */
import Backbone from 'backbone';
import { beforeEach, expect, test, vi } from 'vitest';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { stageWithServerEachTest } from '../../testing';
import { CallHistoryChatModel } from '.';

const stage = stageWithServerEachTest();
const socket = channel('socket-channel');
const group = (room?: object) => ({
  _id: 'e',
  chatId: 'g',
  chatType: 3,
  missedCount: 3,
  lastConference: { status: 4 },
  room: { name: 'Team', usersCount: 2, ...room },
});
/**
 * With `parse: true` the constructor runs `parse`, which sets the `roomID` that the updates for
 * `3-g` are matched against. The spread keeps the literal apart from the model.
 */
const parsed = (record: object) => new CallHistoryChatModel({ ...record }, { parse: true });
let ownId: string;

beforeEach(async () => {
  ownId = (await stage.signIn()).user._id;
});

// Each row is an argument list, so `list` is `[record]` first and the bare record second. The
// answer itself has no `_id`, which sends `parse` to `listOfAnswer`.
test.each([[[group()]], [group()]])('a fetch takes the first of a list, or the one record', async (list) => {
  await stage.server.knobs.answerWith({ path: '/user/callHistory/chat/3-g', body: { code: 1, data: { list } } });
  const chat = new CallHistoryChatModel({ roomID: '3-g' });
  await chat.fetch();
  expect(chat.toJSON()).toMatchObject({ title: 'Team', usersCount: 2, missedCount: 3 });
  expect(chat.getChatInfo()).toMatchObject({ description: '2 participants', canOutgoingCall: true, isPhone: false });
});

test('it follows its room and its partner, takes no part in messages, and hears nothing once released', () => {
  const [chat, call] = [
    parsed(group()),
    parsed({ _id: 'p', chatId: 'ben', chatType: 1, user: { _id: 'ben', created: 1 } }),
  ];
  // Registered after both records exist, so the expected count of 1 covers just the events below.
  const told = vi.fn();
  eventBus.on(APP_EVENTS.UPDATE_CHAT_VIEW, told);

  socket.trigger(APP_EVENTS.UPDATE_CHAT, { roomID: '3-g', mobileOnlyMessageAccess: 1 });
  socket.trigger(APP_EVENTS.ONLINE_STATUS, { userId: 'ben', status: 1 });
  eventBus.trigger(APP_EVENTS.NEW_MESSAGE, { _id: 'm', roomID: '3-g', direction: 1 });
  // The later status 0 must not arrive: the description stays `online`.
  call.release();
  socket.trigger(APP_EVENTS.ONLINE_STATUS, { userId: 'ben', status: 0 });

  expect([chat.hasGuestActionsForbidden(), told.mock.calls.length, chat.has('lastMessage')]).toEqual([true, 1, false]);
  expect([call.roomID, call.getCallInfo().description]).toEqual([`1-ben-${ownId}`, 'online']);
});

// `parse` puts the room's link beside the room even when it is null. Without that key `set` would
// leave `live` in place, and the null would never be announced.
test('a link that came with an update goes, and another comes, when the chat is read again', () => {
  const chat = parsed(group());
  const read = (room: object) => chat.set(chat.parse(group(room)));
  const announced = vi.fn();
  chat.on('change:link', () => announced(chat.getLink()));

  socket.trigger(APP_EVENTS.UPDATE_CHAT, { roomID: '3-g', linkId: 'live', link: { url: 'live' } });
  read({ link: null });
  read({ link: { url: 'later' } });
  expect(announced.mock.calls).toEqual([[{ url: 'live' }], [null], [{ url: 'later' }]]);
});

// `userStatus` 0 is falsy, so `hasAdmin` searches `users` for the signed-in id.
test('a role of 0 is looked up among the members for an administrator, not for a speaker', () => {
  const chat = parsed(
    group({ userStatus: 0, readOnly: 1, supportedCallTypes: ['conference'], users: [{ id: ownId, status: 6 }] }),
  );
  expect([chat.hasAdmin(), chat.hasSpeaker(), chat.getChatType(), chat.canOutgoingCall()]).toEqual([
    true,
    false,
    -1,
    false,
  ]);
});

test('its chat record is a copy without the calls', () => {
  const call = parsed(group());
  const chat = call.toChatModel();
  // The spread in `toChatModel` is shallow, so this write would rename the call too if both shared
  // one room object.
  Object.assign(chat.get('room') ?? {}, { name: 'Changed' });
  expect([chat.get('roomID'), chat.has('missedCount'), chat.has('lastConference'), call.toJSON().title]).toEqual([
    '3-g',
    false,
    false,
    'Team',
  ]);
});

test('destroying it asks the server nothing; deleting its group does, and waits for the answer', async () => {
  const [dropped, deleted] = [parsed({ ...group(), _id: 'other' }), parsed(group())];
  const list = new Backbone.Collection([dropped, deleted]);
  // The refusal answers the first deletion, which leaves the row in the list; the second succeeds
  // and removes it. `destroy` adds no request, hence two in all.
  await stage.server.knobs.answerWith({ path: '/room/g', status: 403 });
  await stage.server.knobs.answerWith({ path: '/room/g', body: { code: 1, data: {} } });

  dropped.destroy();
  await deleted.deleteChatModel().catch(() => {});
  expect(list.pluck('_id')).toEqual(['e']);
  await deleted.deleteChatModel();

  const deletions = (await stage.server.record()).requests.filter(({ method }) => method === 'DELETE');
  expect([list.length, deletions.length]).toEqual([0, 2]);
});

// On 500 the error callback resolves with the still empty collection, so awaiting it neither hangs
// nor throws.
test.each([200, 500])('the promise of its members settles when the server answers %i', async (status) => {
  const body = { code: 1, data: { list: [{ _id: 'ben' }], total: 1 } };
  await stage.server.knobs.answerWith({ path: '/room/g/users', status, body });
  expect((await parsed(group()).getChatUsers({}, true)).length).toBe(status === 200 ? 1 : 0);
});
