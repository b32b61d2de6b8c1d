/*
 * Tests a conference record together with its roster, its media members and the routing of call
 * events, with answers from the stage's server. Before each test a user is signed in, the noted
 * server time is forgotten, and `followConferenceEvents` begins; it is stopped when the stage
 * closes. A test builds its record with `make`, drives it through the event bus, the socket
 * channel or direct calls on the roster, and compares what the record then holds. Where a server
 * answer matters, it is queued with `answerWith` before the roster asks.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { serverTime } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { raise } from '../../core/bus/raise.fixture';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { stageWithServerEachTest } from '../../testing';
import type { Participant } from '../library';
import { ConferenceModel } from './ConferenceModel';
import { followConferenceEvents } from './followConferenceEvents';
import { livingConferences } from './livingConferences';
import type { ConferenceAttributes } from './records';

const stage = stageWithServerEachTest();
let me: string;

beforeEach(async () => {
  await stage.signIn();
  me = loginUserManager.getUserId() as string;
  serverTime.forget();
  runServerVersion('1.11.0');
  stage.onClose(followConferenceEvents());
});

/**
 * Later fields override the defaults, so a test can have a second record beside 'c', the id that
 * `onBus` and `onSocket` name. `livingConferences` is shared by the tests of this module, hence
 * each record is destroyed when its test finishes.
 */
function make(fields: ConferenceAttributes = {}): ConferenceModel {
  const conference = new ConferenceModel({ _id: 'c', roomID: '3-team', status: 1, ...fields });
  onTestFinished(() => void conference.destroy());
  return conference;
}

/**
 * Every property that is not listed in `streams` reads as false, so a participant without streams
 * needs no further set-up. Only `getId` is callable: any other method would be read as a boolean,
 * and calling it would throw.
 */
const participant = (id: string, streams: Partial<Record<keyof Participant, boolean>> = {}) =>
  new Proxy({} as Participant, {
    get: (_target, name) => (name === 'getId' ? () => id : () => streams[name as keyof Participant] ?? false),
  });
const onBus = (name: 'CONFERENCE_ANSWER_PARTICIPANT' | 'CONFERENCE_CANCEL_PARTICIPANT') =>
  eventBus.trigger(APP_EVENTS[name], { confId: 'c' });
/**
 * The event is spread last, so its own `conferenceId` can replace 'c' and address another
 * conference.
 */
const onSocket = (name: keyof typeof APP_EVENTS, event: object) =>
  raise(channel('socket-channel'), APP_EVENTS[name], { conferenceId: 'c', ...event });
const found = (room: string) => channel('conference-channel').request(`${room}:conference:model`);

test('a private call counts from its answer, by the clock of the server', () => {
  vi.useFakeTimers({ now: 2e12 });
  // The server's clock is set 306 seconds behind the local one. A duration that mixed the two
  // clocks would be wrong by that much.
  serverTime.note(Date.now() - 306_000);
  onTestFinished(() => {
    serverTime.forget();
    vi.useRealTimers();
  });
  const created = serverTime.now();
  const calls = [make({ created, typeUnion: 1 }), make({ _id: 'g', roomID: '3-other', created, typeUnion: 3 })];
  vi.advanceTimersByTime(27_000);
  for (const confId of ['c', 'g']) eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_PARTICIPANT, { confId });
  vi.advanceTimersByTime(10_000);
  // The private call counts the 10 seconds since its answer. The group call counts from `created`:
  // 27 + 10 = 37 seconds, although it was answered at the same moment.
  expect(calls.map((call) => call.duration())).toEqual([10_000, 37_000]);
});

test('tells its duration once a second while it is talked, under the room where it is', () => {
  vi.useFakeTimers({ now: 100_000 });
  onTestFinished(() => void vi.useRealTimers());
  const heard: unknown[] = [];
  for (const room of ['3-team', '3-new'])
    channel('conference-channel').on(`${room}:conference:duration`, (duration) => heard.push([room, duration]));
  const conference = make({ created: 95_000 });
  vi.advanceTimersByTime(2000);
  // Two seconds after 100,000 the conference is 102,000 - 95,000 = 7000 ms old, but the user has
  // not answered: nothing is told and the call's own duration is null.
  expect([heard, conference.duration(), conference.toJSON()]).toEqual([
    [],
    null,
    expect.objectContaining({ conferenceDuration: 7000, callDuration: null }),
  ]);

  onBus('CONFERENCE_ANSWER_PARTICIPANT');
  vi.advanceTimersByTime(1000);
  // A repeated answer must neither move `callStarted`, which stays at 102,000, nor start a second
  // ticker: one more second brings exactly one more entry. That entry, 104,000 - 95,000 = 9000,
  // already goes to the new room, and the old room no longer finds the conference.
  onBus('CONFERENCE_ANSWER_PARTICIPANT');
  conference.set({ roomID: '3-new' });
  vi.advanceTimersByTime(1000);
  expect([heard, conference.get('callStarted'), found('3-team'), found('3-new')]).toEqual([
    [
      ['3-team', 8000],
      ['3-new', 9000],
    ],
    102_000,
    undefined,
    conference,
  ]);

  // The next call takes over the room before the old one ends. The end of the old one must stop
  // its ticks without taking away the successor's reply for the same room.
  const successor = make({ _id: 'next', roomID: '3-new' });
  onBus('CONFERENCE_CANCEL_PARTICIPANT');
  vi.advanceTimersByTime(5000);
  expect([heard.length, found('3-new'), livingConferences.size]).toEqual([2, successor, 1]);
});

test("reads the server's entry as the signed-in user sees it", () => {
  // Ben's entry comes first and has no details, so the values can only come from the entry whose
  // id is the signed-in user's.
  const entry = { _id: 'c', users: [{ id: 'ben' }, { id: me, start: 5, veskoConfId: 'v', typeDirection: 2 }] };
  expect(new ConferenceModel(entry, { parse: true }).attributes).toMatchObject({
    ...{ status: 2, callStarted: 5, veskoConfId: 'v', direction: 2 },
  });
  // This record was not built by `make`, so the test has to destroy it itself.
  for (const { id } of livingConferences.all() as ConferenceModel[]) expect(id).toBe('c');
  for (const conference of livingConferences.all() as ConferenceModel[]) conference.destroy();
});

// Listening only needs the call type 'conference' and no right to speak: role bit 2, role bit 4 or
// a temporary speaker's flag is each enough to lift it.
test.each([
  [{ callType: 'regular_call' }, false],
  [{ callType: 'conference' }, true],
  [{ callType: 'conference', userStatus: 2 }, false],
  [{ callType: 'conference', userStatus: 4 }, false],
  [{ callType: 'conference', isTempSpeaker: true }, false],
])('in %j the user only listens: %s', (fields, isAttendee) => {
  expect(make(fields).isCurrentUserAttendees()).toBe(isAttendee);
});

test('follows hands and temporary speakers in the record, the roster and the media session', async () => {
  const conference = make({ callType: 'conference', myVeskoUserId: 'v-me' });
  const { conferenceParticipants: roster, members } = conference;
  const list = (...ids: string[]) => ids.map((_id) => ({ _id, veskoUserId: `v-${_id}`, type: 1 }));
  const data = { participants: { innerOnline: list('me', 'ben', 'vera') }, allParticipants: true };
  // The roster is filled through its own `parse`, without a request. Only Ben also gets a media
  // member, so Vera shows that a hand reaches the roster without one.
  roster.set(roster.parse({ data }));
  members.setNewMember('v-ben', participant('v-ben'));
  const hands = () => roster.getAllParticipants().map((entry) => entry.get('handRaisedAt') ?? 0);

  onSocket('CONFERENCE_HAND_RAISED', { veskoUserId: 'v-ben', handRaisedAt: 7 });
  onSocket('CONFERENCE_HAND_RAISED', { veskoUserId: 'v-vera', handRaisedAt: 8 });
  // This event names another conference, so the hand of 'v-me' stays at 0 in the list below.
  onSocket('CONFERENCE_HAND_RAISED', { conferenceId: 'other', veskoUserId: 'v-me', handRaisedAt: 9 });
  expect([hands(), members.get('v-ben')?.get('handRaisedAt')]).toEqual([[0, 7, 8], 7]);
  onSocket('CONFERENCE_HANDE_LOWERED', { veskoUserId: 'v-ben' });
  expect(hands()).toEqual([0, 0, 8]);
  onSocket('CONFERENCE_HANDE_LOWERED_ALL', {});
  expect(hands()).toEqual([0, 0, 0]);

  onSocket('CONFERENCE_SET_AS_TEMP_SPEAKER', { userId: 'ben', veskoUserId: 'v-ben' });
  // Ben's turn moves his roster entry to the speakers but leaves the record's `isTempSpeaker`
  // alone, since that flag speaks for the signed-in user.
  expect([conference.get('isTempSpeaker'), roster.speakers.pluck('_id')]).toEqual([undefined, ['ben']]);
  onSocket('CONFERENCE_SET_AS_TEMP_SPEAKER', { userId: me, veskoUserId: 'v-me' });
  onSocket('CONFERENCE_UNSET_AS_TEMP_SPEAKER', { userId: 'ben', veskoUserId: 'v-ben' });
  expect([conference.get('isTempSpeaker'), roster.speakers.pluck('_id')]).toEqual([true, ['me']]);

  // Whoever leaves stays where he is, whatever becomes of his role.
  roster.onParticipantDisconnected(participant('v-ben'));
  // Role 2 would place him among the moderators, but while he is away he stays in `notConnected`.
  // The role is kept all the same: on his return he appears in `moderators`.
  roster.getUser('ben')?.setUserStatus(2);
  channel('socket-channel').trigger(APP_EVENTS.ONLINE_STATUS, { userId: 'ben', status: 1 });
  expect([roster.notConnected.pluck('_id'), roster.getUser('ben')?.get('onlineStatus')]).toEqual([['ben'], 1]);
  // Back in the call he is so at once, also when the server is out of reach.
  roster.onParticipantJoined(participant('v-ben'));
  expect([roster.notConnected.length, roster.moderators.pluck('_id')]).toEqual([0, ['ben']]);
  roster.removeParticipant('ben');
  expect([roster.getParticipantsCount(), roster.getUser('ben')]).toEqual([2, undefined]);
});

test('a hand that goes up while the server is being asked stays up, whatever the older answer says', async () => {
  const { conferenceParticipants: roster, members } = make();
  const path = '/conference/c/participants';
  // The answers are queued in this order: the older one knows of no raised hand, the next one
  // does.
  for (const handRaisedAt of [null, 7]) {
    const participants = { innerOnline: [{ _id: 'ben', veskoUserId: 'v-ben', handRaisedAt }] };
    await stage.server.knobs.answerWith({ path, body: { code: 1, data: { participants }, time: 1 } });
  }
  members.setNewMember('v-ben', participant('v-ben'));
  const member = members.get('v-ben');

  // Not awaited on purpose: the hand has to go up while the request is still under way.
  roster.fetch();
  onSocket('CONFERENCE_HAND_RAISED', { veskoUserId: 'v-ben', handRaisedAt: 7 });
  // The member gets outdated details too, and its null must not lower the hand either.
  member?.setMemberInfo({ _id: 'ben', handRaisedAt: null });

  await expect.poll(() => roster.getUser('ben')?.get('handRaisedAt')).toBe(7);
  expect(member?.get('handRaisedAt')).toBe(7);
});

test('a microphone that goes off while the server is being asked is shown off, whatever the older answer says', async () => {
  const { conferenceParticipants: roster } = make();
  const participants = { innerOnline: [{ _id: 'ben', veskoUserId: 'v-ben', media: { audio: 1, video: 1 } }] };
  const body = { code: 1, data: { participants }, time: 1 };
  await stage.server.knobs.answerWith({ path: '/conference/c/participants', body });

  roster.fetch();
  // Ben is not in the roster yet, so the change has to be remembered until the answer brings him.
  // The participant streams video but no audio, which must win over the answer's `audio: 1`.
  roster.onParticipantMediaChanged(participant('v-ben', { isStreamingVideo: true }));

  await expect.poll(() => roster.getUser('ben')?.get('media')).toEqual({ audio: false, video: true });
});

test('what came while a request for the roster failed is not held against the answer to the next', async () => {
  const { conferenceParticipants: roster } = make();
  const path = '/conference/c/participants';
  const participants = { innerOnline: [{ _id: 'ben', veskoUserId: 'v-ben', media: { audio: 1, video: 1 } }] };
  await stage.server.knobs.answerWith({ path, status: 500 });
  await stage.server.knobs.answerWith({ path, body: { code: 1, data: { participants }, time: 1 } });

  // The promise resolves through the error callback. Waiting for it makes the next `fetch` a new
  // request, not one that joins the failing one.
  const failed = new Promise((resolve) => roster.fetch({ error: resolve }));
  roster.onParticipantMediaChanged(participant('v-ben'));
  roster.onParticipantDisconnected(participant('v-ben'));
  await failed;
  // By now he is back.
  await roster.fetch();
  expect([roster.innerOnline.pluck('_id'), roster.notConnected.length]).toEqual([['ben'], 0]);
});

test('all who ask for the roster during a fetch share one of the whole afterwards', async () => {
  const { conferenceParticipants: roster } = make();
  const isFetching: boolean[] = [];
  roster.on('change:isFetching', (is) => isFetching.push(is));
  const path = '/conference/c/participants';
  const answer = (participants: object) =>
    stage.server.knobs.answerWith({ path, body: { code: 1, data: { participants }, time: 1 } });
  await answer({ innerOnline: [{ _id: 'ben', veskoUserId: 'v-ben' }] });
  await answer({ innerOnline: [{ _id: 'vera', veskoUserId: 'v-vera' }] });

  // The following calls arrive while the roster is being read. The server must see two requests in
  // all, and `isFetching` must go up and down twice, not once per call.
  roster.onInfoPanelStateChanged(true);
  roster.onParticipantJoined(participant('v-ben'));
  roster.onParticipantJoined(participant('v-vera'));
  roster.onParticipantDisconnected(participant('v-ben'));
  await roster.fetch();
  expect((await stage.server.requests(path)).length).toBe(2);
  // Vera comes from the second answer, so the awaited `fetch` covers the later round as well. Ben
  // is missing from that answer, yet he remains listed as someone who left.
  expect([isFetching, roster.innerOnline.pluck('_id'), roster.notConnected.pluck('_id')]).toEqual([
    [true, false, true, false],
    ['vera'],
    ['ben'],
  ]);
});

test("chooses whose picture to show: a screen, then a camera, then one's own, then anybody", () => {
  const { members } = make();
  const mine = participant('me', { isStreamingVideo: true }) as never;
  const choice = () => members.findFirstWithStreamingVideo(mine)?.id;
  members.setNewMember('me', mine, true);
  expect(choice()).toBe('me');
  members.setNewMember('quiet', participant('quiet'));
  // A member without a picture does not displace the user's own camera.
  expect(choice()).toBe('me');
  members.setNewMember('camera', participant('camera', { isStreamingVideo: true }));
  expect(choice()).toBe('camera');
  members.setNewMember('screen', participant('screen', { isStreamingSecondaryVideo: true }));
  expect(choice()).toBe('screen');
  members.remove(['camera', 'screen']);
  // Without a participant the user's own member has no picture to offer, and the one passed below
  // streams nothing. The choice then falls on 'quiet', though he has no picture either.
  members.get('me')?.set({ participant: undefined });
  expect(members.findFirstWithStreamingVideo(participant('me') as never)?.id).toBe('quiet');
});
