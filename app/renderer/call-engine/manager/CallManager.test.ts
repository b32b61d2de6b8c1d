import { page } from '@vitest/browser/context';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { loginUserManager, mediaCheck } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { CHAT_TYPES, CONFERENCE_STATE, MUTE } from '../../core/consts';
import { injector } from '../../core/injector';
import { soundManager } from '../../core/sounds';
import { localStorageManager } from '../../core/storage';
import type { OutgoingCall } from '../../records/calls';
import { conferenceOf } from '../../records/chats';
import { loginByLinkState } from '../../records/rooms';
import { watchReload } from '../../testing';
import type { ConferenceAttributes } from '../conference/records';
import { callStageEachTest, type PlainWindow } from '../testing/callStage';
import { PATIENTLY } from '../testing/sights';
import { callManager } from './CallManager';

const stage = callStageEachTest();
const sees = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();
const ben = () => stage.idOf('benjamin');
const team = () => `3-${stage.server.roomId}`;

/** What the page has told the server, such as "conference_reject 3", without what is no matter of calls. */
let told: string[];

beforeEach(() => {
  told = [];
  const emit = socketIOManager.emit.bind(socketIOManager);
  vi.spyOn(socketIOManager, 'emit').mockImplementation((name, payload) => {
    const { rejectType = '' } = { ...(payload as { rejectType?: number }) };
    if (name.startsWith('conference')) told.push(`${name.replace('conference_', '')} ${rejectType}`.trim());
    emit(name, payload);
  });
  return () => void vi.restoreAllMocks();
});

const state = () => ({
  isCalling: callManager.isCalling,
  rings: stage.request()?.isRendered ?? false,
  inCallOf: callManager.getActiveCallRoomId(),
});
const IDLE = { isCalling: false, rings: false, inCallOf: null };
const isIdle = () => expect.poll(state, PATIENTLY).toEqual(IDLE);
const as = (login: string, event: string, payload?: object) =>
  stage.server.knobs.emitAs(stage.idOf(login), event, { confId: callManager.conference?.id, ...payload });

const eventNames = async () => (await stage.server.record()).events.map(({ name }) => name);

/** Ben calls Anna, or the whole team, from a device that is no part of this test. */
async function ringFrom(login: string, wish: object): Promise<string> {
  const { confId } = (await stage.server.knobs.requestAs(stage.idOf(login), 'POST /conference', wish)) as {
    confId: string;
  };
  await as(login, 'conference_create', { confId });
  return confId;
}
const toAnna = () => ({ type: CHAT_TYPES.PRIVATE, target: stage.idOf('anna') });
const toTeam = () => ({ type: CHAT_TYPES.ROOM, target: stage.server.roomId });

test('a call that is answered opens the window, ends for both, and leaves the way free for the next', async () => {
  for (const round of [1, 2]) {
    await stage.call(ben());
    expect(state()).toEqual({ isCalling: true, rings: true, inCallOf: null });
    await expect.poll(() => told).toContain('create');
    await as('benjamin', 'conference_answer');
    await expect.poll(state, PATIENTLY).toMatchObject({ rings: false, inCallOf: expect.stringMatching(/^1-/) });
    const { conference } = callManager;
    expect([conference?.get('status'), conference?.duration(), conference?.members.length]).toEqual([
      2,
      expect.any(Number),
      1,
    ]);

    const statuses: unknown[] = [];
    conference?.on('change:status', (_conference, status) => statuses.push(status));
    if (round === 1) callManager.finishConference({ roomID: conference?.roomID });
    else await as('benjamin', 'conference_exit');
    await isIdle();
    await expect.poll(() => callManager.conferenceCollection.length).toBe(0);
    // Never again "talking", for which the chat would offer to join.
    expect(statuses).toEqual([-1]);
  }
  expect(told).toEqual(['create', 'exit', 'create']);
  // Meanwhile the host never takes the window out of the task bar.
  expect(stage.host.sentOn('conference-under-way').flat()).toEqual([true, false, true, false]);
});

test('a ringing call can be taken, and what concerns another call changes nothing in it', async () => {
  let canTake = false;
  // At this the controls that join it are drawn.
  channel('call-radio').once('change', () => {
    canTake = callManager.canCall(callManager.conference?.roomID);
  });
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()?.isRendered).toBe(true);
  expect(canTake).toBe(true);
  const { conference } = callManager;
  const other = { confId: 'other', participantToken: 'wrong', status: 1 };
  for (const name of ['CONFERENCE_ANSWER_MINE', 'CONFERENCE_RECORD', 'CONFERENCE_CANCEL_MINE'] as const) {
    eventBus.trigger(APP_EVENTS[name], other);
    eventBus.trigger(APP_EVENTS[name], {});
  }
  const wish = { targetID: 'x', typeMedia: 1, typeUnion: 1, roomID: '1-x-y' } satisfies OutgoingCall;
  eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, wish);
  expect([callManager.conference, conference?.get('recording')]).toEqual([conference, false]);

  stage.request()?.startIncomingAudioCall();
  await expect.poll(() => state().inCallOf, PATIENTLY).toBe(conference?.roomID);
  // Joining a group by link asks something, but the call goes on.
  eventBus.trigger(APP_EVENTS.OPEN_JOIN_GROUP_MODAL, '3-other');
  eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, { ...wish, roomID: conference?.roomID });
  eventBus.trigger(APP_EVENTS.CONFERENCE_REJECT_MINE_ANOTHER, { confId: String(conference?.id) });
  expect(state()).toEqual({ isCalling: true, rings: false, inCallOf: conference?.roomID });
  expect((await stage.server.requests('/conference')).filter(({ method }) => method === 'POST')).toEqual([]);

  await ringFrom('vera', toAnna());
  await expect.poll(() => told).toEqual(['received', 'answer', 'reject 2']);
  expect(callManager.conference).toBe(conference);
});

test.each<[string, () => unknown, string[]]>([
  ['in a muted chat', () => loginUserManager.toggleMuteChat({ action: MUTE.MUTE, chatId: ben() }), ['received']],
  ['while the user is not to be disturbed', () => loginUserManager.updateUser({ doNotDisturb: true }), ['received']],
  ['of the user from another device', () => loginUserManager.setUser({ _id: ben() }), []],
])('a call %s does not ring', async (_case, prepare, answers) => {
  prepare();
  eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, {
    ...{ id: 'c', confId: 'c', roomID: '1-a-b', typeUnion: CHAT_TYPES.PRIVATE, userInitiate: ben(), targetID: 'anna' },
  });
  expect([state(), told]).toEqual([IDLE, answers]);
});

test.each(['ANSWER_MINE_ANOTHER', 'REJECT_MINE_ANOTHER', 'CANCEL_PARTICIPANT'] as const)(
  'a call that has found its end elsewhere (%s) stops ringing, and the next one rings',
  (event) => {
    for (const id of ['first', 'second']) {
      eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, { id, roomID: '3-x', typeUnion: 3, userInitiate: ben() });
      expect(state().rings).toBe(true);
      eventBus.trigger(APP_EVENTS[`CONFERENCE_${event}`], { confId: id });
      expect(state()).toEqual(IDLE);
    }
    expect(told).toEqual(['received', 'received']);
  },
);

test('a private call that goes on on another device follows it into a group', () => {
  eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, { id: 'p', roomID: '1-a-b', typeUnion: 1, userInitiate: ben() });
  eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER, { confId: 'p' });
  expect(conferenceOf('1-a-b')?.id).toBe('p');
  const confInfo = { targetId: stage.server.roomId, info: { name: 'Meeting' } };
  eventBus.trigger(APP_EVENTS.CONFERENCE_MOVED, { confId: 'p', roomID: team(), confInfo });
  expect([conferenceOf('1-a-b'), conferenceOf(team())?.get('name')]).toEqual([undefined, 'Meeting']);
});

test('whoever hangs up while a call still rings refuses it, or the caller would wait on', () => {
  eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, { id: 'p', roomID: '1-a-b', typeUnion: 1, userInitiate: ben() });
  callManager.finishConference({ roomID: '1-a-b' });
  expect([state(), told]).toEqual([IDLE, ['received', 'reject 3']]);
});

test('whoever follows a link into a group hears the call that comes then, and opening a link silences none', async () => {
  loginByLinkState.merge({ isJoinGroupByLinkCompleted: false });
  await ringFrom('benjamin', toTeam());
  await expect.poll(() => state().rings).toBe(true);
  eventBus.trigger(APP_EVENTS.OPEN_JOIN_GROUP_MODAL, '3-other');
  expect(state().rings).toBe(true);
  expect(stage.host.sentOn('conference-under-way')).toEqual([]);
  stage.request()?.close();

  // Left ringing, it would be answered by somebody who then waits alone.
  await stage.call(stage.idOf('vera'));
  eventBus.trigger(APP_EVENTS.OPEN_JOIN_GROUP_MODAL, '3-other');
  expect([state(), told]).toEqual([IDLE, ['received', 'reject 3', 'create', 'cancel']]);
});

test('an unanswered group call is refused after 20 seconds, a private one rings on', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const call = { userInitiate: ben(), targetID: 'x' };
  eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, { ...call, id: 'p', roomID: '1-a-b', typeUnion: 1 });
  vi.advanceTimersByTime(60_000);
  expect(state().rings).toBe(true);
  stage.request()?.close();
  eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, { ...call, id: 'g', roomID: '3-x', typeUnion: 3 });
  vi.advanceTimersByTime(19_999);
  expect(state().rings).toBe(true);
  vi.advanceTimersByTime(1);
  expect([state(), told]).toEqual([IDLE, ['received', 'reject 3', 'received', 'reject 3']]);
  // It goes on without Anna, so nothing says any longer that it rings.
  expect(callManager.conferenceCollection.get('g')?.get('status')).toBe(2);
});

test.each([
  ['that rings', () => ringFrom('benjamin', toAnna()), ['received']],
  ['that is dialled', () => stage.call(ben()), ['create', 'cancel']],
])(
  'a private call %s ends by itself when its end has gone by unheard, also without a line',
  async (_case, begin, commands) => {
    vi.useFakeTimers({
      toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
      shouldAdvanceTime: true,
    });
    onTestFinished(() => void vi.useRealTimers());
    await begin();
    await expect.poll(() => state().rings).toBe(true);
    await expect.poll(async () => (await eventNames()).join()).toMatch(/conference_(received|create)/);
    const listed = await stage.server.requests('/conference');
    vi.advanceTimersByTime(50_000);
    await expect.poll(async () => (await stage.server.requests('/conference')).length).toBeGreaterThan(listed.length);
    expect(state().rings).toBe(true);
    await stage.server.knobs.cutLine();
    vi.advanceTimersByTime(50_000);
    await isIdle();
    expect(told).toEqual(commands);
    await stage.server.knobs.restoreLine();
  },
);

test.each([
  ['rings nobody, and leaves nobody busy', false, ['cancel']],
  ['rings when the user has thought again', true, ['create']],
])('a call that is taken back before the server has made it %s', async (_case, isWishedAgain, commands) => {
  const call = () => eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, { targetID: ben(), typeMedia: 1, typeUnion: 1 });
  await stage.server.knobs.hold('/conference');
  call();
  await sees('Connecting to the call');
  await page.getByRole('button', { name: 'Close' }).click();
  await isIdle();
  if (isWishedAgain) call();
  await stage.server.knobs.release();
  await expect.poll(eventNames).toContain(`conference_${commands[0]}`);
  expect([state().rings, told]).toEqual([isWishedAgain, commands]);
});

test('a window that fails, and fails again as it goes, keeps no later call from opening', async () => {
  async function takeCall(): Promise<void> {
    await ringFrom('benjamin', toAnna());
    await expect.poll(() => stage.request()).not.toBeNull();
    stage.request()?.startIncomingAudioCall();
  }
  await takeCall();
  await expect.poll(() => state().inCallOf, PATIENTLY).toMatch(/^1-/);
  callManager.finishConference(callManager.conference?.attributes ?? {});
  await isIdle();

  const view = callManager.conferenceView as PlainWindow;
  const fail = () => {
    throw new Error('broken');
  };
  vi.spyOn(view, 'render').mockImplementation(fail);
  vi.spyOn(view, 'remove').mockImplementation(fail);
  await takeCall();
  await expect.poll(() => told.filter((name) => name === 'exit').length, PATIENTLY).toBe(2);
  await isIdle();
  await takeCall();
  await expect.poll(() => state().inCallOf, PATIENTLY).toMatch(/^1-/);
});

test.each([
  [500, 'Error creating a conference'],
  [403, 'Error creating a conference'],
  [404, undefined],
])('a call that the server refuses with %i ends at once', async (status, title) => {
  const body = { errCode: 4100002, message: 'No calls today' };
  await stage.server.knobs.answerWith({ path: '/conference', method: 'POST', status, body });
  const wish = { targetID: ben(), typeMedia: 1, typeUnion: 1, roomID: '1-a-b' };
  eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, wish);
  expect(callManager.isCalling).toBe(true);
  await isIdle();
  if (title) await sees(title);
  else expect(document.querySelector('#main-modal .popup')).toBeNull();
});

test.each<[string, () => unknown, number]>([
  ['is taken back when the line is there again', () => {}, 0],
  [
    'is left to the device on which she has dialled it since',
    async () => {
      const anna = stage.idOf('anna');
      const { confId } = (await stage.server.knobs.requestAs(anna, 'POST /conference', toTeam())) as { confId: string };
      await as('anna', 'conference_create', { confId });
    },
    1,
  ],
])('a call that the server made although the line broke as Anna dialled %s', async (_case, goOn, left) => {
  const { knobs } = stage.server;
  const running = async () => {
    const answer = await knobs.requestAs(stage.idOf('anna'), 'GET /conference');
    return (answer as { list: unknown[] }).list.length;
  };
  await knobs.hold('/conference');
  const wish = { targetID: stage.server.roomId, typeMedia: 1, typeUnion: CHAT_TYPES.ROOM, roomID: team() };
  eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, wish);
  const asked = async () => (await stage.server.requests('/conference')).some(({ method }) => method === 'POST');
  await expect.poll(asked).toBe(true);
  await knobs.cutLine();
  await isIdle();
  await knobs.release();
  await expect.poll(running).toBe(1);
  await goOn();
  await knobs.restoreLine();
  const isLookedUp = async () =>
    (await stage.server.record()).requests.some(({ path, status }) => path.includes('/user/conference/') && status);
  await expect.poll(isLookedUp, PATIENTLY).toBe(true);
  // Behind that answer.
  await callManager.conferenceCollection.fetch();
  expect(told).toEqual(left ? [] : ['cancel']);
  await expect.poll(running).toBe(left);
});

test('an answered call says that it connects also before the server has confirmed the answer', async () => {
  await stage.server.knobs.withholdNext('conference_answer_mine');
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  stage.request()?.startIncomingAudioCall();
  await sees('Connecting to the call');
  await as('benjamin', 'conference_cancel');
  await isIdle();
  await expect.poll(() => page.getByText('Connecting to the call').elements()).toEqual([]);
});

test.each<[string, () => void, string[]]>([
  ['declines it where it rang a moment ago', () => stage.request()?.close(), ['received', 'answer', 'exit']],
  [
    'has declined it on another device',
    () => eventBus.trigger(APP_EVENTS.CONFERENCE_REJECT_MINE_ANOTHER, { confId: String(callManager.conference?.id) }),
    ['received', 'answer'],
  ],
])('whoever has taken a call and %s is never left in it for the others alone', async (_case, decline, commands) => {
  const confId = await ringFrom('benjamin', toTeam());
  await expect.poll(() => stage.request()?.isRendered).toBe(true);
  callManager.handleOutgoingCallRequest({ targetID: 'x', typeMedia: 1, typeUnion: 3, roomID: team() });
  decline();
  const isInCall = async () => {
    const { users } = (await stage.server.knobs.requestAs(ben(), `GET /conference/${confId}`)) as {
      users: { id: string; status: number }[];
    };
    return users.find(({ id }) => id === stage.idOf('anna'))?.status === 2;
  };
  await expect
    .poll(async () => (await eventNames()).filter((name) => /_(answer|exit)$/.test(name)))
    .toHaveLength(commands.length - 1);
  await expect.poll(async () => (await isInCall()) === callManager.isCalling).toBe(true);
  expect(told).toEqual(commands);
});

test('whoever leaves a group call and joins it again at once stays in it, also when the line is slow', async () => {
  const conference = await stage.joinGroupCall(1);
  await stage.server.knobs.withholdNext('conference_exit_mine');
  callManager.finishConference(conference.attributes);
  await expect.poll(eventNames).toContain('conference_exit');
  await stage.server.knobs.withholdNext('conference_answer_mine');
  await stage.call(team());
  await expect.poll(() => callManager.phase.name).toBe('answered');
  eventBus.trigger(APP_EVENTS.CONFERENCE_EXIT_MINE, { confId: String(conference.id) });
  expect(callManager.phase.name).toBe('answered');
});

test('a call that ends while its window still opens joins nothing, and the next one works', async () => {
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  const mediaPath = `/${callManager.conference?.get('veskoConfId')}/`;
  await stage.server.knobs.hold(mediaPath);
  stage.request()?.startIncomingAudioCall();
  await expect.poll(async () => (await stage.server.requests(mediaPath)).length).toBeGreaterThan(0);
  // Meanwhile the page tells what it does, and offers to hang up.
  await sees('Connecting to the call');
  expect(callManager.isInCallOf(callManager.conference?.roomID)).toBe(true);
  await as('benjamin', 'conference_cancel');
  await isIdle();
  await expect.poll(() => page.getByText('Connecting to the call').elements()).toEqual([]);
  await callManager.conferenceChainPromise;
  expect((callManager.conferenceView as PlainWindow).session).toBeUndefined();
  await stage.server.knobs.release();

  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  stage.request()?.startIncomingAudioCall();
  await expect.poll(() => state().inCallOf, PATIENTLY).toMatch(/^1-/);
  expect(told).toEqual(['received', 'answer', 'received', 'answer']);
});

test.each<[string, boolean, object, string[]]>([
  ['meet in one call', false, { rings: false, inCallOf: expect.stringMatching(/^1-/) }, ['answer']],
  ['still hear each other when the server refuses one of them', true, { rings: true, inCallOf: null }, ['received']],
])('two who call each other at the same moment %s', async (_case, isRefused, outcome, commands) => {
  const { knobs } = stage.server;
  await knobs.hold('/conference');
  if (isRefused) await knobs.answerWith({ path: '/conference', method: 'POST', status: 500 });
  const placing = stage.call(ben());
  await expect.poll(() => callManager.isCalling).toBe(true);
  await ringFrom('benjamin', toAnna());
  await expect.poll(eventNames).toContain('conference_request');
  await knobs.release();
  await placing;
  await expect.poll(state, PATIENTLY).toMatchObject(outcome);
  expect(told).toEqual(commands);
});

async function takeAndLose(lose: () => Promise<unknown>): Promise<void> {
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  await lose();
  stage.request()?.startIncomingAudioCall();
  await expect.poll(eventNames).toContain('conference_answer');
  await stage.server.knobs.cutLine();
}

test.each<[string, () => Promise<unknown>, string[]]>([
  [
    'Ben has taken',
    async () => {
      await stage.call(ben());
      await expect.poll(() => told).toEqual(['create']);
      await stage.server.knobs.cutLine();
      await as('benjamin', 'conference_answer');
    },
    ['create'],
  ],
  [
    'Anna has taken, and whose answer is lost,',
    () => takeAndLose(() => stage.server.knobs.swallowNext('conference_answer')),
    ['received', 'answer', 'answer'],
  ],
  [
    'Anna has taken, and whose confirmation is lost,',
    () => takeAndLose(() => stage.server.knobs.withholdNext('conference_answer_mine')),
    ['received', 'answer', 'answer'],
  ],
])('a call that %s opens once the line is back', async (_case, loseAnswer, commands) => {
  await loseAnswer();
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
  expect(state().inCallOf).toBeNull();
  await stage.server.knobs.restoreLine();
  await expect.poll(() => state().inCallOf).toMatch(/^1-/);
  expect(told).toEqual(commands);
});

test.each<[string, (confId: string) => Promise<unknown>]>([
  ['talks on', (confId) => stage.server.knobs.joinCall(confId, stage.idOf('anna'))],
  ['has left it on', (confId) => leaveOnAnotherDevice(confId)],
  ['has refused it on', (confId) => as('anna', 'conference_reject', { confId, rejectType: 3 })],
])(
  'a group call whose answer is lost with the line is left to the device that the user %s since',
  async (_case, act) => {
    const { knobs } = stage.server;
    const confId = await ringFrom('benjamin', toTeam());
    await expect.poll(() => stage.request()).not.toBeNull();
    await knobs.swallowNext('conference_answer');
    stage.request()?.startIncomingAudioCall();
    await expect.poll(eventNames).toContain('conference_answer');
    await knobs.cutLine();
    await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
    await act(confId);
    await knobs.restoreLine();
    await isIdle();
    expect(told).toEqual(['received', 'answer']);
  },
);

async function leaveOnAnotherDevice(confId: string): Promise<void> {
  await as('anna', 'conference_answer', { confId });
  await as('anna', 'conference_exit', { confId });
}

test('a call that was dialled on a dead line rings once there is another', async () => {
  const { knobs } = stage.server;
  await knobs.swallowNext('conference_create');
  await stage.call(ben());
  await expect.poll(eventNames, PATIENTLY).toContain('conference_create');
  await knobs.cutLine();
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
  await knobs.restoreLine();
  await expect.poll(() => told, PATIENTLY).toEqual(['create', 'create']);
});

test('a call that was taken on another device while the line was down rings here no longer', async () => {
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  await stage.server.knobs.cutLine();
  await as('anna', 'conference_answer');
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
  expect(state().rings).toBe(true);
  await stage.server.knobs.restoreLine();
  await expect.poll(state).toEqual(IDLE);
  expect(told).toEqual(['received']);
});

test.each<[string, string, object]>([
  ['taken', 'conference_answer', {}],
  ['refused', 'conference_reject', { rejectType: 3 }],
])(
  'an answer without a line changes nothing once the user has %s the call on another device',
  async (_case, ...word) => {
    const confId = await ringFrom('benjamin', toTeam());
    await expect.poll(() => stage.request()).not.toBeNull();
    await stage.server.knobs.cutLine();
    await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
    stage.request()?.startIncomingAudioCall();
    await as('anna', ...word);
    await stage.server.knobs.restoreLine();
    await isIdle();
    await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(true);
    expect((await eventNames()).filter((name) => /_(answer|exit|reject)$/.test(name))).toEqual([]);
    expect(callManager.conferenceCollection.get(confId)?.get('status')).toBe(2);
  },
);

test('an answer that the server never confirms ends as a farewell, so that nobody is left alone in the call', async () => {
  await stage.server.knobs.withholdNext('conference_answer_mine');
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  stage.request()?.startIncomingAudioCall();
  vi.advanceTimersByTime(20_000);
  vi.useRealTimers();
  expect([state(), told]).toEqual([IDLE, ['received', 'answer', 'exit']]);
  await sees('Unexpected error');
  await expect.poll(eventNames).toContain('conference_exit');
});

test('an answer waits for the line as long as the call may ring, and is then taken back, as it is by hanging up', async () => {
  const { knobs } = stage.server;
  const answerWithoutLine = async () => {
    await expect.poll(() => stage.request()).not.toBeNull();
    await knobs.cutLine();
    await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    stage.request()?.startIncomingAudioCall();
    vi.advanceTimersByTime(45_000);
  };
  await ringFrom('benjamin', toAnna());
  await answerWithoutLine();
  vi.useRealTimers();
  await knobs.restoreLine();
  await expect.poll(() => state().inCallOf, PATIENTLY).toMatch(/^1-/);
  await as('benjamin', 'conference_exit');
  await isIdle();

  let refusals = 0;
  for (const giveUp of [
    () => callManager.finishConference(callManager.conference ?? {}),
    () => vi.advanceTimersByTime(5000),
  ]) {
    await ringFrom('benjamin', toTeam());
    await answerWithoutLine();
    giveUp();
    vi.useRealTimers();
    expect(state()).toEqual(IDLE);
    await knobs.restoreLine();
    await expect
      .poll(async () => (await eventNames()).filter((name) => name === 'conference_reject'))
      .toHaveLength(++refusals);
    // The server has rung again before it heard.
    await expect.poll(state).toEqual(IDLE);
    await as('benjamin', 'conference_cancel', { confId: callManager.conferenceCollection.at(0).id });
    await expect.poll(() => callManager.conferenceCollection.length).toBe(0);
  }
  expect((await eventNames()).filter((name) => name === 'conference_answer')).toHaveLength(1);
});

/** The line is there. From now on, time passes only by `letPass`. */
async function haltClock(): Promise<void> {
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(true);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  onTestFinished(() => void vi.useRealTimers());
}

const letPass = (isOver: () => unknown, stepMs = 500) =>
  expect
    .poll(async () => {
      vi.advanceTimersByTime(stepMs);
      return Boolean(await isOver());
    }, PATIENTLY)
    .toBe(true);

const hasLeft = async () => (await eventNames()).includes('conference_exit');

async function hangUpWithoutLine(): Promise<string> {
  const { id } = await stage.joinGroupCall(1);
  await stage.server.knobs.cutLine();
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
  callManager.finishConference({ roomID: team() });
  return String(id);
}

test('whoever hangs up a call without a line leaves it once the line is back', async () => {
  await hangUpWithoutLine();
  await stage.server.knobs.restoreLine();
  await haltClock();
  await letPass(hasLeft);
});

test.each([
  ['at once', 0],
  ['after 25 seconds', 25_000],
])('whoever hangs up a call without a line stays in it on another device that joins it %s', async (_, joinMs) => {
  const { knobs } = stage.server;
  const confId = await hangUpWithoutLine();
  await as('anna', 'conference_answer', { confId });
  await knobs.restoreLine();
  await haltClock();
  const reload = watchReload();
  pageReload.request();
  const joinsAt = Date.now() + joinMs;
  await letPass(() => Date.now() >= joinsAt);
  await knobs.joinCall(confId, stage.idOf('anna'));
  // Nothing is left to be said.
  await letPass(() => reload.mock.calls.length > 0);
  expect(await hasLeft()).toBe(false);
});

/** One a second. After so many the user would have left the call. */
const LOOKS = 32;

test.each([
  ['joins it again', () => void stage.call(team())],
  ['takes it on another device, slowly', (confId: string) => as('anna', 'conference_answer', { confId })],
])('whoever hangs up a call without a line and then %s stays in it', async (_case, comeBack) => {
  const { knobs, record } = stage.server;
  const confId = await hangUpWithoutLine();
  await knobs.restoreLine();
  await haltClock();

  await knobs.hold('/conference');
  await comeBack(confId);
  const looks = async () => (await record()).requests.filter(({ path }) => path.endsWith(`/conference/${confId}`));
  const reload = watchReload();
  pageReload.request();
  await letPass(async () => reload.mock.calls.length > 0 || (await looks()).length > LOOKS || (await hasLeft()), 1000);
  await knobs.release();
  expect(await hasLeft()).toBe(false);
});

test('whoever has left a call without a line and joins it again sees and hears those who were there before', async () => {
  const { knobs } = stage.server;
  const { members } = await stage.joinGroupCall(1);
  const theirs = () => members.models.filter((member) => !member.isMe()).map((member) => member.get('participant'));
  const before = theirs();
  await knobs.cutLine();
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
  callManager.finishConference({ roomID: team() });
  await knobs.restoreLine();
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(true);
  await stage.call(team());
  await expect.poll(() => callManager.conference?.get('active'), PATIENTLY).toBe(true);
  await expect.poll(() => theirs().length, PATIENTLY).toBe(1);
  expect(theirs()[0]).not.toBe(before[0]);
});

test.each<[string, string[], () => Promise<unknown>]>([
  ['a farewell', ['conference_exit'], () => stage.joinGroupCall(1)],
  ['a refusal', ['conference_reject'], () => ringFrom('benjamin', toAnna())],
  ['a cancellation', ['conference_cancel'], () => stage.call(ben())],
  ['a farewell behind a lost answer', ['conference_answer', 'conference_exit'], () => ringFrom('benjamin', toAnna())],
])('%s on a line that is dead already reaches the server with the next one', async (_what, lost, begin) => {
  const { knobs } = stage.server;
  await begin();
  await expect.poll(() => callManager.isCalling).toBe(true);
  for (const name of lost) await knobs.swallowNext(name);
  if (lost.includes('conference_answer')) stage.request()?.startIncomingAudioCall();
  callManager.finishConference(callManager.conference ?? {});
  await expect.poll(eventNames, PATIENTLY).toContain(lost.at(-1));
  await knobs.cutLine();
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
  await knobs.restoreLine();
  const ownStatus = async () => {
    const { list } = (await knobs.requestAs(ben(), 'GET /conference')) as { list: ConferenceAttributes[] };
    return list[0]?.users?.find(({ id }) => id === stage.idOf('anna'))?.status;
  };
  await haltClock();
  const isIn = [CONFERENCE_STATE.calling, CONFERENCE_STATE.talking] as unknown[];
  await letPass(async () => !isIn.includes(await ownStatus()));
  expect(state()).toEqual(IDLE);
});

test('a farewell on a dead line reaches the server after an outage of more than a minute, soon also on a slow one', async () => {
  const { knobs, record } = stage.server;
  const { id } = await stage.joinGroupCall(1);
  await knobs.swallowNext('conference_exit');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  onTestFinished(() => void vi.useRealTimers());
  callManager.finishConference({ roomID: team() });
  await expect.poll(eventNames).toContain('conference_exit');
  await knobs.cutLine();
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
  vi.advanceTimersByTime(60_000);
  await knobs.restoreLine();
  const farewells = async () => {
    // Each answer takes so long.
    vi.advanceTimersByTime(5000);
    return (await eventNames()).filter((name) => name === 'conference_exit').length;
  };
  await expect.poll(farewells, PATIENTLY).toBe(2);
  const looks = (await record()).requests.filter(({ path }) => path.endsWith(`/conference/${id}`));
  // Seven, or some more on a busy machine. Whoever counts looks instead of seconds takes twenty.
  expect(looks.length).toBeLessThan(20);
});

test('whoever cancels a group call without a line leaves it to those who have taken it meanwhile', async () => {
  const { knobs } = stage.server;
  await stage.call(team());
  const confId = String(callManager.conference?.id);
  await expect.poll(eventNames, PATIENTLY).toContain('conference_create');
  await knobs.cutLine();
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
  stage.request()?.close();
  for (const login of ['benjamin', 'vera']) await knobs.joinCall(confId, stage.idOf(login));
  await knobs.restoreLine();
  await haltClock();
  await letPass(async () => /_(exit|cancel)/.test((await eventNames()).join()));
  expect(await knobs.requestAs(ben(), 'GET /conference')).toMatchObject({ list: [{ _id: confId }] });
});

test('whoever is in the call as a new participant since stays in it', async () => {
  const { knobs, record } = stage.server;
  const { id } = await stage.joinGroupCall(1);
  await knobs.cutLine();
  await expect.poll(() => socketIOManager.isLoginned, PATIENTLY).toBe(false);
  callManager.finishConference({ roomID: team() });
  const path = `/conference/${id}/participants`;
  const participants = { innerOnline: [{ _id: stage.idOf('anna'), veskoUserId: crypto.randomUUID() }] };
  await knobs.answerWith({ path, times: 99, body: { code: 1, data: { participants }, time: Date.now() } });
  await knobs.restoreLine();
  await haltClock();
  await letPass(async () => (await record()).requests.some((request) => request.path.endsWith(path)));
  const reload = watchReload();
  pageReload.request();
  await letPass(() => reload.mock.calls.length > 0);
  expect(await eventNames()).not.toContain('conference_exit');
});

test('whoever answers on two devices at once is in the call on the one whose answer came last', async () => {
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  const { conference } = callManager;
  const [confId, request] = [String(conference?.id), stage.request()];
  // The other device's answer was the first, and this one's is on its way.
  await as('anna', 'conference_answer');
  request?.startIncomingAudioCall();
  eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER, { confId });
  await expect.poll(() => state().inCallOf, PATIENTLY).toBe(conference?.roomID);
  eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER, { confId });
  expect([state(), told]).toEqual([IDLE, ['received', 'answer']]);
});

test('a call whose media cannot be joined ends, for the server too', async () => {
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  const path = `/${callManager.conference?.get('veskoConfId')}/`;
  await stage.server.knobs.answerWith({ path, status: 401, times: 10 });
  stage.request()?.startIncomingAudioCall();
  await expect.poll(() => told, PATIENTLY).toEqual(['received', 'answer', 'exit']);
  await isIdle();
});

test('whoever calls into a running group call joins it; the reload at the return of the server waits for its end', async () => {
  const reload = watchReload();
  await ringFrom('benjamin', toTeam());
  await expect.poll(() => stage.request()).not.toBeNull();
  stage.request()?.close();
  await as('vera', 'conference_answer', { confId: callManager.conferenceCollection.at(0).id });
  await stage.call(team());
  await expect.poll(() => state().inCallOf, PATIENTLY).toBe(team());
  expect(told).toEqual(['received', 'reject 3', 'answer']);

  pageReload.request();
  expect(reload).not.toHaveBeenCalled();
  callManager.finishConference({ roomID: team() });
  await expect.poll(() => reload.mock.calls.length).toBe(1);
  // The others go on talking: the chat offers to join again.
  await expect.poll(() => callManager.conferenceCollection.at(0)?.get('status')).toBe(2);
});

test('a group call that others have taken, and that still rings here, is taken by joining it from its chat', async () => {
  await ringFrom('benjamin', toTeam());
  await expect.poll(() => stage.request()?.isRendered).toBe(true);
  await as('vera', 'conference_answer');
  await expect.poll(() => callManager.conference?.get('status')).toBe(2);
  await stage.call(team());
  await expect.poll(state, PATIENTLY).toEqual({ isCalling: true, rings: false, inCallOf: team() });
  expect(told).toEqual(['received', 'answer']);
  // Asking for a call would make a new one, and ring everybody, if this one has just ended.
  expect((await stage.server.requests('/conference')).filter(({ method }) => method === 'POST')).toEqual([]);
});

test('whoever does not agree to a recording leaves, whoever does nothing stays', async () => {
  const conference = await stage.joinGroupCall(1);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  callManager.showConferenceRecordingModal();
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  expect(state().inCallOf).toBe(team());

  callManager.showConferenceRecordingModal();
  await page.getByRole('button', { name: 'Leave the call' }).click();
  await isIdle();
  expect([told.at(-1), conference.get('active')]).toEqual(['exit', false]);
});

test.each<[string, (isAway: boolean) => unknown]>([
  ['at another window', (isAway) => vi.spyOn(document, 'hasFocus').mockReturnValue(!isAway)],
  ['in a service', (isAway) => document.getElementById('main-modal')?.toggleAttribute('hidden', isAway)],
])('the notice of a recording waits for whoever is %s', async (_name, setAway) => {
  await stage.joinGroupCall(1);
  setAway(true);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  callManager.showConferenceRecordingModal();
  const notice = () => document.querySelector('#main-modal')?.textContent;
  vi.advanceTimersByTime(60_000);
  expect(notice()).toContain('Current call is being recorded');
  // Into a frame of the page it comes back without an event.
  setAway(false);
  vi.advanceTimersByTime(9_000);
  expect(notice()).toContain('Current call is being recorded');
  vi.advanceTimersByTime(2_000);
  expect(notice()).toBe('');
});

test('a call whose room or session ends is over, in whatever state it is', async () => {
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  eventBus.trigger(APP_EVENTS.DELETE_ROOM, { roomID: callManager.conference?.roomID });
  expect(state()).toEqual(IDLE);

  await stage.joinGroupCall(1);
  eventBus.trigger(APP_EVENTS.DELETE_ROOM, { roomID: team() });
  expect([state(), callManager.conferenceCollection.length]).toEqual([IDLE, 0]);
  expect(told).toEqual(['received', 'reject 3', 'create', 'exit']);

  // Otherwise it would go on ringing at Vera's.
  await stage.call(stage.idOf('vera'));
  eventBus.trigger(APP_EVENTS.DELETE_ROOM, { roomID: callManager.conference?.roomID });
  expect([state(), told.slice(-2)]).toEqual([IDLE, ['create', 'exit']]);
});

test('a logout leaves the running call once, and says nothing of one that rings', async () => {
  await stage.joinGroupCall(1);
  callManager.handleUserLogout();
  expect([state(), told, callManager.conferenceCollection.length]).toEqual([IDLE, ['create', 'exit'], 0]);

  await ringFrom('vera', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  told = [];
  callManager.handleUserLogout();
  expect([state(), told]).toEqual([IDLE, []]);
});

test('a fetch closes what has ended unheard, and leaves a ringing call as it is', async () => {
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  await callManager.conferenceCollection.fetch();
  expect([state().rings, callManager.conference?.get('status')]).toEqual([true, 1]);

  await stage.server.knobs.swallowNext('conference_cancel_participant');
  await stage.server.knobs.answerWith({
    path: '/conference',
    method: 'GET',
    body: { code: 1, data: { list: [] }, time: 1 },
  });
  const showMissedCalls = vi.fn();
  eventBus.once(APP_EVENTS.SIDEBAR_CALL_NOTIFICATION_HIDE, showMissedCalls);
  channel('socket-channel').trigger(APP_EVENTS.SOCKET_CONNECT);
  await isIdle();
  expect([callManager.conferenceCollection.length, showMissedCalls.mock.calls.length]).toEqual([0, 1]);
});

test.each(['SOCKET_CONNECT', 'SOCKET_BEGINS_TO_HEAR'] as const)(
  'a call that has ended unheard goes at %s, though the first answer is lost',
  async (login) => {
    callManager.conferenceCollection.add({ _id: 'over', roomID: '3-team', status: 2 });
    await stage.server.knobs.answerWith({ path: '/conference', method: 'GET', status: 502 });
    channel('socket-channel').trigger(APP_EVENTS[login]);
    await expect.poll(() => callManager.conferenceCollection.length, PATIENTLY).toBe(0);
  },
);

test('a guest tries the devices once, and is led past them into the running call of the linked room', async () => {
  const offers: ((() => void) | undefined)[] = [];
  class Settings {
    el = document.createElement('div');
    constructor({ onSubmit }: { onSubmit?: () => void }) {
      offers.push(onSubmit);
    }
    render() {}
    remove() {}
  }
  injector.get('call.screens').loadSettingsView = async () => Settings;
  localStorageManager.set('ls_login_external_user', 1);
  localStorageManager.setAsJson('ls_link', { _id: stage.server.roomId });
  mediaCheck.putOff();
  for (const _event of ['sign-in', 'connection', 'room']) await callManager.handleJoinCallModal();
  expect(offers.splice(0)).toEqual([undefined]);

  const confId = await ringFrom('benjamin', toTeam());
  await expect.poll(() => stage.request()).not.toBeNull();
  await callManager.handleJoinCallModal();
  // The socket's connection asks too. On a slow machine it is the first, and its offer is still on the way.
  await expect.poll(() => [offers.length, localStorageManager.get('ls_login_external_user')]).toEqual([1, null]);
  offers[0]?.();
  await expect.poll(() => state().inCallOf, PATIENTLY).toBe(team());
  expect(callManager.conference?.id).toBe(confId);
});

test('the failure of an answer ends the call and is told', async () => {
  await ringFrom('benjamin', toAnna());
  await expect.poll(() => stage.request()).not.toBeNull();
  vi.spyOn(soundManager, 'stopRingtone');
  eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_FAILED, { confId: 'another' });
  expect(state().rings).toBe(true);
  eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_FAILED);
  expect([state(), told]).toEqual([IDLE, ['received', 'reject 3']]);
  await sees('Unexpected error');
});
