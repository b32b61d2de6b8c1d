/*
 * Plays calls through from the outside: clients of Anna, Ben and Clara ask and emit against a test
 * server, and the tests compare what each of them hears. Most scenes begin with `startRinging`,
 * which opens a call as Anna, rings it and hands back helpers bound to that one call. Time passes
 * through `knobs.advanceClock`, so ringing and absence need no real waiting. A promise for an
 * event has to be set up before the clock moves, or the event may be gone before anybody listens.
 */
import { expect, test } from 'vitest';
import { idOf } from '../core';
import { CONFERENCE_APPLICATION_ID } from '../media';
import { type Client, connect, folderForTest, startForTest, startWithPeople } from '../testing';

type Scene = Awaited<ReturnType<typeof startWithPeople>>;

/**
 * Type 1 takes a user's id as its target, type 3 a room's.
 */
const toBen = ({ ben }: Scene) => ({ type: 1, target: ben.id });
const toRoom = ({ roomId }: Scene) => ({ type: 3, target: roomId });

/** Anna has called, and whoever is called has heard it. */
async function startRinging(wishOf: (scene: Scene) => object) {
  // Clara is not connected here, so tests can bring her in later, while the call rings or after
  // it.
  const scene = await startWithPeople();
  const { anna, ben } = scene;
  const call = await anna.ask('POST /conference', wishOf(scene));
  const { confId } = call;
  // The POST has only opened the call; this event makes the server run `ring`. Without it
  // `heardByBen` would hold no request.
  await anna.emit('conference_create', { confId });
  /** The participants whom the media service lets in with this token, the token's own first; or its status. */
  const enter = async (participantToken: string) => {
    const { url } = await anna.ask('GET /vesko/info');
    // The media service knows the call by `veskoConfId`, not by `confId`. Once the call has ended,
    // the answer is the number 404 instead of a list.
    const address = `${url}/${CONFERENCE_APPLICATION_ID}/${call.confInfo.veskoConfId}/`;
    const response = await fetch(address, { headers: { authorization: `Bearer ${participantToken}` } });
    return response.ok ? (await response.json()).participants.map(({ id }: { id: string }) => id) : response.status;
  };
  // Gives undefined if no `conference_answer_mine` comes back, as for a call that is over.
  const answer = async (client: Client): Promise<string> =>
    (await client.emit('conference_answer', { confId })).conference_answer_mine?.[0].participantToken;
  return { ...scene, call, confId, enter, answer, heardByBen: await ben.news() };
}

test('a private call: the callee rings, answers with a token of his own, and either side ends it for both', async () => {
  const { anna, ben, pair, call, confId, enter, answer, heardByBen } = await startRinging(toBen);
  expect(call).toMatchObject({ availableConfExist: false, userStatus: 0, targetUser: { _id: ben.id } });
  expect(heardByBen.conference_request).toMatchObject([
    {
      ...{ confId, roomID: pair, userStatus: 0 },
      confInfo: {
        ...{ _id: confId, chatID: pair, typeUnion: 1, targetId: ben.id, userInitiate: anna.id, usersCount: 2 },
        info: { initiator: { name: 'Anna Lindgren' }, user: { name: 'Ben Okafor' } },
        users: [{ id: anna.id }, { id: ben.id, typeDirection: 1, veskoConfId: call.confInfo.veskoConfId }],
      },
    },
  ]);

  const token = await answer(ben);
  // The token's own participant comes first, so Ben's token yields his media id and then Anna's.
  // With her token, further down, the same two come the other way round.
  const [own, hers] = await enter(token);
  // `showInCall` sends nothing when the mark stays the same, so two events with 1 and no 0 between
  // them belong to two people.
  expect(await anna.news()).toMatchObject({
    conference_answer_participant: [{ confId, userId: ben.id, veskoUserId: own }],
    incallstatus: [{ inCall: 1 }, { inCall: 1 }],
  });
  expect(await enter(call.participantToken)).toEqual([hers, own]);

  // Ben hears `conference_cancel_participant` as well, though he is the one who left:
  // `endConference` spares only a `userId` that it was given as the one who ended the call.
  expect(await ben.emit('conference_exit', { confId })).toMatchObject({
    conference_exit_mine: [{ confId }],
    conference_cancel_participant: [{ confId }],
  });
  expect((await anna.news()).conference_cancel_participant).toEqual([{ confId }]);
  // The end reaches the media too: a token that let Ben in a moment ago opens nothing now.
  expect(await enter(token)).toBe(404);
  expect((await anna.ask('GET /conference')).list).toEqual([]);
  // Her own farewell has crossed his, and is no error.
  expect(await anna.emit('conference_exit', { confId })).toEqual({ conference_cancel_participant: [{ confId }] });
});

/**
 * Reads the server's own record instead of one client's news, so the requests to all devices of a
 * person are counted together.
 */
const requestsTo = ({ server: { record } }: Scene, userId: string) =>
  record.events.filter(
    ({ name, connection }) => name === 'conference_request' && record.connections[connection]?.userId === userId,
  );

test.each([
  ['a private call', () => ({ type: 1, target: idOf('clara') })],
  ['a group call', toRoom],
])('whoever comes online while %s rings hears it, on each device', async (_kind, wishOf) => {
  const scene = await startRinging(wishOf);
  const { server, confId } = scene;
  const clara = await connect(server, 'clara');
  // `toMatchObject` compares the length of arrays as well: one device, one request.
  expect(requestsTo(scene, clara.id)).toMatchObject([{ payload: { confId } }]);
  await connect(server, 'clara');
  // The empty object stands for the request checked above. The second device adds exactly one, and
  // the first is not rung again.
  expect(requestsTo(scene, clara.id)).toMatchObject([{}, { payload: { confId } }]);
});

test('a group call that has rung out is quiet for whoever comes online', async () => {
  const scene = await startRinging(toRoom);
  // By 20 s a group call has stopped ringing, while at 15 s, in the cases below, it still rings. A
  // private call goes on until 45 s.
  scene.knobs.advanceClock(20_000);
  const clara = await connect(scene.server, 'clara');
  expect(requestsTo(scene, clara.id)).toEqual([]);
});

// Both cases send the same refusal, and only the time differs: after 20 s it comes too late and
// the call counts as missed, after 15 s it does not.
test.each([
  ['that has rung until the client gave up is missed, though the others talk on', 20_000, 1],
  ['that is refused while it rings is not missed', 15_000, 0],
])('a group call %s', async (_case, ringingMs, conferenceCount) => {
  const { knobs, ben, confId } = await startRinging(toRoom);
  knobs.advanceClock(ringingMs);
  expect(await ben.emit('conference_reject', { confId, rejectType: 3 })).toHaveProperty('update_call_history');
  expect(await ben.ask('GET /user/missed')).toMatchObject({ conferenceCount });
  // The refusal is Ben's alone. The call runs on and has rung, so it stays in his list.
  expect((await ben.ask('GET /conference')).list).toHaveLength(1);
});

test('whom a group call has not reached, or whose page went while it rang, has missed it while the others talk on', async () => {
  const { knobs, server, anna, ben, confId } = await startRinging(toRoom);
  // Ben's page goes without a refusal, so only the passing of time can turn his call into a missed
  // one.
  ben.leave();
  knobs.advanceClock(25_000);
  // It is quiet for them now, and nobody refuses it.
  const people = await Promise.all([connect(server, 'benjamin'), connect(server, 'clara')]);
  // Asks anew at each call, as it is needed both before and after the clock moves.
  const missed = () => Promise.all(people.map(async (each) => (await each.ask('GET /user/missed')).conferenceCount));
  // At 25 s the call is quiet but not yet missed. The next step brings the clock to 40 s, and by
  // then it is missed for both, for Clara too, who was offline while it rang.
  expect(await missed()).toEqual([0, 0]);
  // The listeners come before the clock moves, and the count is read only after both have been
  // told of the change.
  const told = people.map((each) => new Promise((resolve) => each.on('update_call_history', resolve)));
  knobs.advanceClock(15_000);
  await Promise.all(told);
  expect(await missed()).toEqual([1, 1]);
  expect((await anna.ask('GET /conference')).list).toMatchObject([{ _id: confId }]);
});

test('a busy or unwilling callee ends a private call, and so do 45 s of ringing', async () => {
  // Each round starts a scene of its own, because the refusal ends the private call for good.
  for (const rejectType of [2, 3]) {
    const { anna, ben, confId } = await startRinging(toBen);
    expect(await ben.emit('conference_reject', { confId, rejectType })).toMatchObject({
      conference_reject_mine: [{ confId }],
      conference_cancel_participant: [{ confId }],
    });
    expect((await anna.news()).conference_cancel_participant).toEqual([{ confId }]);
  }
  const { knobs, confId, ben } = await startRinging(toBen);
  const ended = new Promise((resolve) => ben.on('conference_cancel_participant', resolve));
  knobs.advanceClock(45_000);
  expect(await ended).toEqual({ confId });
});

test('a group call outlives refusals and farewells, until the last one goes', async () => {
  // Who is in the call changes step by step: Ben refuses, Clara answers, Anna leaves, so Clara
  // alone keeps it running. Then Ben comes in after all and goes again, and the call ends only
  // with Clara's exit.
  const { anna, ben, room, roomId, confId, answer, server } = await startRinging(toRoom);
  const clara = await connect(server, 'clara');
  await ben.emit('conference_reject', { confId, rejectType: 3 });
  await answer(clara);
  await anna.emit('conference_exit', { confId });

  // Ben's wish for a new call leads him into the running one, which still names Anna as its
  // initiator although she has left. His token comes with the answer, not here.
  const later = await ben.ask('POST /conference', { type: 3, target: roomId });
  expect(later).toMatchObject({ confId, availableConfExist: true, confInfo: { roomID: room, userInitiate: anna.id } });
  expect(later.participantToken).toBeUndefined();
  expect(await answer(ben)).toEqual(expect.any(String));
  // Anna is out of the call but still has a place in it, so she hears who answers.
  expect((await anna.news()).conference_answer_participant).toMatchObject([{ userId: ben.id }]);
  // Ben neither started this call nor administers it, so `conference_cancel` is refused, and the
  // call goes on.
  expect((await ben.emit('conference_cancel', { confId })).socketerror).toMatchObject([{ code: 4100002 }]);

  await ben.emit('conference_exit', { confId });
  // Clara is still in, so Ben's farewell ends nothing.
  expect((await anna.news()).conference_cancel_participant).toBeUndefined();
  await clara.emit('conference_exit', { confId });
  // Neither of the two is in the call any more, yet both hear of its end, as every member does.
  for (const member of [anna, ben]) {
    expect((await member.news()).conference_cancel_participant).toEqual([{ confId }]);
  }
});

// Each list holds Clara alone, and the outcomes mirror each other: selected, she is the one who is
// rung aloud; excluded, she is the silent one. Loud means that the mark is absent, not false.
test.each([
  ['selectedParticipants', { clara: undefined, benjamin: true }],
  ['excludedParticipants', { clara: true, benjamin: undefined }],
])('with %s the others hear of a group call without a sound', async (list, isSilent) => {
  const { server, anna, roomId } = await startWithPeople();
  // Both connect before the call is made, so that the request is among their news.
  const clara = await connect(server, 'clara');
  const ben = await connect(server, 'benjamin');
  const { confId } = await anna.ask('POST /conference', { type: 3, target: roomId, [list]: [clara.id] });
  await anna.emit('conference_create', { confId });
  const silentNotificationOf = async (client: Client) =>
    (await client.news()).conference_request?.[0].confInfo.silentNotification;
  expect({ clara: await silentNotificationOf(clara), benjamin: await silentNotificationOf(ben) }).toEqual(isSilent);
});

test('in a moderated group only an administrator starts a call, and everybody may join it', async () => {
  const { anna, ben, answer, call, roomId, confId, enter } = await startRinging(toRoom);
  expect(call.confInfo.callType).toBe('regular_call');
  // The first call must be over, or the later wishes would lead into it instead of opening a
  // moderated one.
  await anna.emit('conference_cancel', { confId });
  await anna.ask(`PUT /room/${roomId}`, { supportedCallTypes: ['conference'] });

  const wish = { type: 3, target: roomId, callType: 'regular_call' };
  // No call runs at this point, so Ben's wish would start one, and that he may not do in this
  // group.
  expect((await ben.ask('POST /conference', wish)).status).toBe(403);
  const moderated = await anna.ask('POST /conference', wish);
  // The wish said `regular_call`, but the group's setting decides, and the call becomes a
  // `conference`.
  expect(moderated).toMatchObject({ userStatus: 3, confInfo: { callType: 'conference' } });
  await anna.emit('conference_create', { confId: moderated.confId });
  // The same wish that gave 403 now succeeds, because it joins a running call and starts none.
  expect(await ben.ask('POST /conference', wish)).toMatchObject({ availableConfExist: true, confId: moderated.confId });
  // `answer` and `enter` are still bound to the first call, which Anna has cancelled: no token for
  // Ben, and 404 for hers.
  expect([await answer(ben), await enter(call.participantToken)]).toEqual([undefined, 404]);
});

test('two who call the same group at once meet in one call', async () => {
  const { anna, ben, roomId } = await startWithPeople();
  const wish = { type: 3, target: roomId };
  const { confId } = await anna.ask('POST /conference', wish);
  expect(await ben.ask('POST /conference', wish)).toMatchObject({ confId, availableConfExist: true });
  // Ben answers before Anna's `conference_create`, so he is already in the call when the ringing
  // starts.
  await ben.emit('conference_answer', { confId });
  expect((await ben.ask('GET /conference')).list).toMatchObject([{ _id: confId }]);
  // Ben's answer from before is among what this emit returns, once and not twice.
  expect((await anna.emit('conference_create', { confId })).conference_answer_participant).toHaveLength(1);
  // Whoever is in the call already is not rung by it.
  expect((await ben.news()).conference_request).toBeUndefined();
});

test('the device that answers has the call, and another takes it over', async () => {
  const { server, anna, ben, confId, answer } = await startRinging(toBen);
  // A second device of Ben's. Whichever answered last has the call, and the other one hears
  // `conference_answer_mine_another`.
  const phone = await connect(server, 'benjamin');
  await answer(ben);
  expect((await phone.news()).conference_answer_mine_another).toEqual([{ confId }]);
  await answer(phone);
  expect((await ben.news()).conference_answer_mine_another).toEqual([{ confId }]);
  expect(await anna.emit('conference_cancel', { confId })).toMatchObject({ conference_cancel_mine: [{ confId }] });
});

test('somebody whose page has gone for 30 s has left', async () => {
  const { knobs, anna, ben, confId, answer } = await startRinging(toBen);
  await answer(ben);
  const ended = new Promise((resolve) => anna.on('conference_cancel_participant', resolve));
  ben.leave();
  // Races the end against 1.5 s of real time. The server's clock stands still meanwhile, so a call
  // that ended at once on Ben's leaving would show here.
  const isOver = () => Promise.race([ended, new Promise((resolve) => setTimeout(resolve, 1500, 'still running'))]);
  expect(await isOver()).toBe('still running');
  knobs.advanceClock(30_000);
  expect(await ended).toEqual({ confId });
});

test('a call that the server did not survive is over afterwards, and ended when it was last seen', async () => {
  const folder = folderForTest();
  const first = await startForTest({ folder });
  const clara = idOf('clara');
  // The call is made in Clara's name without a client of hers.
  const { confId } = first.knobs.ringAs(clara, first.roomId);
  const { created } = first.state.store.one<{ created: number }>('SELECT created FROM conferences') ?? {};
  await first.close();

  // The same folder brings back the stored call, but the media went with the first server, so the
  // second one ends the call as it starts.
  const second = await startForTest({ folder });
  const anna = await connect(second, 'anna');
  expect((await anna.ask('GET /conference')).list).toEqual([]);
  // The end is dated to when the call was last seen, not to the restart. Here that is still the
  // moment of its creation, hence `ended: created`.
  expect(await anna.ask(`GET /user/conference/${confId}`)).toMatchObject({ data: { created, ended: created } });
  // Clara's mark was stored as well, and ending the call has to take it back, or she would seem
  // busy from then on.
  expect((await anna.ask(`GET /user/detail/${clara}`)).inCall).toBe(0);
});
