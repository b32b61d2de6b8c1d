/*
 * Plays moderation through clients of a started server and checks who may act, what changes and
 * who is told. Each test builds its own scene, so none relies on another. Requests go out by `ask`
 * and events by `emit`, and a client's `news()` gives what it has heard since it was last read, so
 * older news is read away where it would blur a check. The `knobs` do what no client does here:
 * move the clock, share a document, show people in the media or list who is in them.
 */
import { describe, expect, test } from 'vitest';
import { Client, connect, type Json, startWithPeople } from '../../testing';

/** Anna administers the room, Ben is a speaker, Clara and Dmitry are neither. All four are in the call. */
async function startConference(callType: 'regular_call' | 'conference' = 'conference') {
  const scene = await startWithPeople();
  const { server, anna, ben, roomId, knobs } = scene;
  const [clara, dmitry] = await Promise.all([connect(server, 'clara'), connect(server, 'dmitry')]);
  // The request that opens the call names no call type, so the room has to be limited to the
  // wanted one beforehand.
  await anna.ask(`PUT /room/${roomId}`, { supportedCallTypes: [callType] });
  // Status 4 is the speaker's role: the roster test reads the same number back as `userStatus`.
  await anna.ask(`POST /room/${roomId}/users/setRoles`, { statusUpdates: [{ id: ben.id, status: 4 }] });
  const { confId, confInfo } = await anna.ask('POST /conference', { type: 3, target: roomId });
  await anna.emit('conference_create', { confId });
  for (const client of [ben, clara, dmitry]) await client.emit('conference_answer', { confId });
  const people = { anna, ben, clara, dmitry };
  const everybody = Object.values(people);
  // Reading everybody's news here empties it, so that a test sees only what follows the start of
  // the call.
  await Promise.all(everybody.map((client) => client.news()));
  // A function rather than a list, because tests compare the media participants before and after
  // somebody leaves.
  const mediaIds = () => knobs.listConferenceParticipants(confInfo.veskoConfId).map(({ id }) => id);
  // The same id goes by two names, since some events take `confId` and others `conferenceId`.
  return { ...scene, ...people, people, everybody, confId, conferenceId: confId, confInfo, mediaIds };
}

type Conference = Awaited<ReturnType<typeof startConference>>;

/** Who may do it in a moderated call and in an ordinary one, each with regard to Clara and to Anna. */
const RIGHTS: [event: string, fields: (target: Client, call: Conference) => object, allowed: Record<string, string>][] =
  [
    [
      'conference_lower_hand',
      ({ id }) => ({ toUserId: id }),
      { clara: 'anna ben clara', anna: 'anna', regular: 'anna ben clara' },
    ],
    ['conference_lower_hand_all', () => ({}), { clara: 'anna', regular: 'anna' }],
    ['conference_set_temp_speaker', ({ id }) => ({ toUserId: id }), { clara: 'anna ben', anna: '', regular: '' }],
    [
      'conference_modify_participant_media',
      ({ id }) => ({ userId: id, media: { audio: 0 } }),
      { clara: 'anna', regular: 'anna' },
    ],
    ['conference_modify_all_participant_media', () => ({ media: { video: 0 } }), { clara: 'anna', regular: 'anna' }],
    ['conference_spotlite', ({ id }) => ({ userId: id, operationId: 1 }), { clara: 'anna', regular: 'anna' }],
    ['conference_disconnect_user', ({ id }) => ({ userId: id }), { clara: 'anna', anna: '', regular: 'anna' }],
    [
      'conference_record',
      (_, { confId }) => ({ confId, status: 1 }),
      { clara: 'anna', regular: 'anna ben clara dmitry' },
    ],
  ];
/**
 * One case for each key of `allowed`, with the key as `about`: `conference_lower_hand` gives
 * three, for `clara`, `anna` and `regular`. The first three elements fill the placeholders of the
 * test's title, and `fields` comes last because the title does not show it.
 */
const CASES = RIGHTS.flatMap(([event, fields, allowed]) =>
  Object.entries(allowed).map(([about, names]) => [event, about, names, fields] as const),
);

// Lets all four people try the same event in one call and collects the names of those who are not
// refused. A refusal must also leave no trace, neither in the `places` table nor in the target's
// news.
describe('rights', () => {
  test.each(CASES)('%s (%s) is for: %s', async (event, about, names, fields) => {
    const call = await startConference(about === 'regular' ? 'regular_call' : 'conference');
    const { people, everybody, conferenceId, server } = call;
    // Cases named `regular` are about Clara too; only the call type differs.
    const target = about === 'anna' ? call.anna : call.clara;
    const everything = () => server.state.store.all('SELECT * FROM places');
    const allowed: string[] = [];
    // Goes from Dmitry to Anna, because an attempt that succeeds changes the call for the next
    // one. Once Anna has disconnected Clara, for example, the others would be refused for want of
    // a participant and not for want of the right.
    for (const [name, client] of Object.entries(people).reverse()) {
      // The hand goes up anew in each round, since an allowed `conference_lower_hand` in the round
      // before has taken it down.
      await target.emit('conference_raise_hand', { conferenceId });
      await Promise.all(everybody.map((each) => each.news()));
      // Taken after the hand is raised and the news is read, so that any difference comes from the
      // event under test alone.
      const before = everything();
      const { socketerror } = await client.emit(event, { conferenceId, ...fields(target, call) });
      // `unshift` undoes the reversed order: with Ben and then Anna allowed, the list reads `anna
      // ben`, as in the table.
      if (!socketerror) allowed.unshift(name);
      else expect([everything(), await target.news()]).toEqual([before, {}]);
    }
    // Where nobody is allowed the joined list is the empty string, which is how the table writes
    // it.
    expect(allowed.join(' ')).toBe(names);
  });
});

// Follows two hands from raising to leaving. Dmitry raises first and Clara second, so the expected
// order differs from the order in which they answered the call.
test('raised hands are listed oldest first, and leaving lowers the hand and ends the floor', async () => {
  const { anna, ben, clara, dmitry, conferenceId, confId, knobs } = await startConference();
  await dmitry.emit('conference_raise_hand', { conferenceId });
  // Sets the two hands a second apart, so that their order does not hang on equal times.
  knobs.advanceClock(1000);
  await clara.emit('conference_raise_hand', { conferenceId });
  const news = await anna.news();
  expect(news.conference_hand_raised).toMatchObject([
    { userId: dmitry.id },
    { userId: clara.id, userName: 'Clara Mendes' },
  ]);
  // One counter for each raised hand, not just the final sum.
  expect(news.raised_hands_counter).toMatchObject([{ raisedHands: 1 }, { raisedHands: 2 }]);
  const hands = `/conference/${confId}/handRaising`;
  expect(await anna.ask(`GET ${hands}?page=1&size=20`)).toMatchObject({
    list: [{ _id: dmitry.id, isTempSpeaker: 0, userStatus: 0, veskoUserId: expect.any(String) }, { _id: clara.id }],
    totalCount: 2,
  });

  // Ben gives the floor as a speaker; he does not administer the room.
  await ben.emit('conference_set_temp_speaker', { conferenceId, toUserId: clara.id });
  expect(await clara.news()).toMatchObject({ conference_set_as_temp_speaker: [{ userId: clara.id }] });
  await clara.emit('conference_exit', { confId });
  // A single exit has to undo both things Clara held. The counter falls from 2 to 1 because
  // Dmitry's hand is still up.
  expect(await anna.news()).toMatchObject({
    conference_hand_lowered: [{ userId: clara.id }],
    conference_unset_as_temp_speaker: [{ userId: clara.id }],
    raised_hands_counter: [{ raisedHands: 1 }],
  });
  expect(await anna.ask(`GET ${hands}/count`)).toMatchObject({ count: 1 });
});

test('a room can keep the hands to those who give the floor', async () => {
  const { anna, clara, dmitry, roomId, conferenceId, confId } = await startConference();
  // Changed while the call is running, and it holds for the next hand already.
  await anna.ask(`PUT /room/${roomId}`, { showHandRaisedUsersToAll: 0 });
  await dmitry.emit('conference_raise_hand', { conferenceId });
  expect((await anna.news()).conference_hand_raised).toHaveLength(1);
  const { conference_hand_raised, raised_hands_counter } = await clara.news();
  // Clara still learns how many hands are up, but not whose: the first element must be
  // `undefined`, and the counter arrives as usual.
  expect([conference_hand_raised, raised_hands_counter]).toMatchObject([undefined, [{ raisedHands: 1 }]]);
  expect((await clara.ask(`GET /conference/${confId}/handRaising`)).status).toBe(403);
});

test('whoever is disconnected is out of the media too, and can be called again', async () => {
  const { anna, ben, conferenceId, confId, mediaIds } = await startConference();
  // The checks below are relative to this number: one less after the disconnection, the same again
  // after Ben's new answer.
  const count = mediaIds().length;
  await anna.emit('conference_disconnect_user', { conferenceId, userId: ben.id });
  expect((await ben.news()).conference_exit_mine).toEqual([{ confId }]);
  expect(mediaIds()).toHaveLength(count - 1);

  // `callAgain` refuses whoever is still in the call, so this works only after the disconnection
  // above. Anna hears the announcement herself, as it goes to all participants.
  const news = await anna.emit('conference_repeat_call', { conferenceId, userId: ben.id, operationId: 1 });
  expect(news.conference_call_repeated).toEqual([{ conferenceId, userId: ben.id }]);
  expect((await ben.news()).conference_request).toMatchObject([{ confId }]);
  await ben.emit('conference_answer', { confId });
  expect(mediaIds()).toHaveLength(count);
});

test('the roster groups the members by role and by who is connected', async () => {
  const { anna, ben, clara, knobs, confId, confInfo } = await startConference();
  // Reduces each group of the roster to its ids and keeps the remaining fields, such as
  // `userCount`, beside them. The `accept` header chooses the form of the answer, and `search`
  // narrows it.
  const idsIn = async (accept = 'application/vnd.cordo.api-v1.0.1+json', search = '') => {
    const { participants, ...rest } = await anna.ask(`GET /conference/${confId}/participants${search}`, undefined, {
      accept,
    });
    const groups = Object.entries(participants as Record<string, Json[]>);
    return { ...rest, ...Object.fromEntries(groups.map(([name, list]) => [name, list.map(({ _id }) => _id)])) };
  };
  // All four have answered, yet the groups checked here stay empty until `showInCall` makes
  // somebody appear in the media.
  expect(await idsIn()).toMatchObject({ userCount: 12, allParticipants: true, moderators: [], innerOnline: [] });
  for (const { id } of [anna, ben, clara]) knobs.showInCall(confId, id, { sharesScreen: id === ben.id });
  expect(await idsIn()).toMatchObject({ moderators: [anna.id], speakers: [ben.id], innerOnline: [clara.id] });
  // Without the versioned header Clara is listed under `attendees` instead of `innerOnline`.
  expect(await idsIn('')).toMatchObject({ moderators: [anna.id], speakers: [ben.id], attendees: [clara.id] });

  const participants = knobs.listConferenceParticipants(confInfo.veskoConfId);
  const mediaId = participants.find(({ name }) => name === 'Ben Okafor')?.id;
  // `undefined` keeps the default header. The filter takes ids of the media service, not of users.
  expect(await idsIn(undefined, `?ids=${mediaId}`)).toMatchObject({ speakers: [ben.id], allParticipants: false });
  // An unknown id is passed over without an error: two are asked for, and one participant comes
  // back beside the status 200.
  const info = await anna.ask(`GET /conference/${confInfo.veskoConfId}/participants/info/?id=${mediaId},unknown`);
  expect(Object.values(info)).toEqual([expect.objectContaining({ userId: ben.id, userStatus: 4 }), 200]);
});

test('a document is shown by who has the floor, until its owner, an administrator or a farewell ends it', async () => {
  const { anna, ben, clara, conferenceId, confId, knobs, room } = await startConference();
  const document = knobs.shareDocument(ben.id, room, 'Figures.xlsx');
  // Sharing starts from a chat message, so its id is taken from the news that the shared document
  // caused.
  const messageId = (await ben.news()).newmessage?.[0]._id;
  const wish = { conferenceId, messageId, mode: 'READ' };
  // Clara has neither the role nor the floor, and gets exactly one error.
  expect((await clara.emit('conference_doc_sharing_start', wish)).socketerror).toHaveLength(1);

  // Ben's exit must stay last: after it he is out of the call and could not start the next round.
  const stops = [
    (docSharingId: string) => ben.emit('conference_doc_sharing_stop', { conferenceId, docSharingId }),
    (docSharingId: string) => anna.emit('conference_doc_sharing_stop', { conferenceId, docSharingId }),
    () => ben.emit('conference_exit', { confId }),
  ];
  for (const stop of stops) {
    await ben.emit('conference_doc_sharing_start', wish);
    const [started] = (await clara.news()).conference_doc_sharing_started ?? [];
    expect(started).toMatchObject({ conferenceId, userId: ben.id, mode: 'READ', nerloDocument: { id: document.id } });
    const { docSharingId } = started;
    // Seeing the document does not entitle Clara to end it.
    expect((await clara.emit('conference_doc_sharing_stop', { conferenceId, docSharingId })).socketerror).toHaveLength(
      1,
    );
    await stop(docSharingId);
    // `userId` names the one who showed the document, also when Anna ended it.
    const ended = [{ conferenceId, docSharingId, userId: ben.id }];
    expect((await clara.news()).conference_doc_sharing_stopped).toEqual(ended);
  }
});

test('whoever comes back to a call is told of the document that is shown', async () => {
  const { ben, clara, conferenceId, knobs, room, server } = await startConference();
  const document = knobs.shareDocument(ben.id, room, 'Figures.xlsx');
  const messageId = (await ben.news()).newmessage?.[0]._id;
  await ben.emit('conference_doc_sharing_start', { conferenceId, messageId, mode: 'READ' });
  clara.leave();
  // The server notices a closed line with some delay. Waiting for it makes the login below a true
  // return and not a second line beside the first.
  await expect.poll(() => server.state.lines.isOnline(clara.id)).toBe(false);
  const returned = new Client(server.address, clara.id, clara.token);
  const { conference_doc_sharing_started } = await returned.emit('login', { token: clara.token, processId: 'again' });
  expect(conference_doc_sharing_started).toMatchObject([{ nerloDocument: { id: document.id } }]);
});

test('a private call moves into a group of both, and rings the others', async () => {
  const { anna, ben, server } = await startWithPeople();
  const clara = await connect(server, 'clara');
  const { confId } = await anna.ask('POST /conference', { type: 1, target: ben.id });
  await anna.emit('conference_create', { confId });
  await ben.emit('conference_answer', { confId });
  // Anna is not listed, but as the room's creator she belongs to it, which makes the `usersCount`
  // of 3 below.
  const users = `${ben.id},${clara.id},`;
  const { room } = await anna.ask('POST /room/', { name: 'Trio', users, administrators: ben.id });
  await Promise.all([anna.news(), ben.news(), clara.news()]);

  await anna.emit('conference_move_to_room', { confId, roomId: room._id });
  // The room's id with the prefix `3-`, the same number that `type` uses for a room.
  const moved = { confId, roomID: `3-${room._id}` };
  expect((await ben.news()).conference_moved).toMatchObject([
    { ...moved, confInfo: { targetId: room._id, callType: 'regular_call', info: { name: 'Trio', usersCount: 3 } } },
  ]);
  expect((await clara.news()).conference_request).toMatchObject([moved]);
  // Asking for a call in the room finds the moved one under its old id instead of opening another.
  const later = await clara.ask('POST /conference', { type: 3, target: room._id });
  expect(later).toMatchObject({ confId, availableConfExist: true });
});

test('who leaves the room leaves its call, and who joins the room is rung', async () => {
  const { anna, ben, yulia, roomId, confId, mediaIds } = await startConference();
  const count = mediaIds().length;
  // One request removes Ben and adds Yulia, so both effects on the call are checked together.
  await anna.ask(`POST /room/${roomId}`, { delete: [ben.id], new: [{ id: yulia.id }] });
  expect(await ben.news()).toMatchObject({ room_deleted: [{}], conference_exit_mine: [{ confId }] });
  // His client closes the call with the room, and says so.
  expect(await ben.emit('conference_exit', { confId })).toEqual({ conference_exit_mine: [{ confId }] });
  expect((await yulia.news()).conference_request).toMatchObject([{ confId }]);
  // Only Ben's departure counts: Yulia is being rung and has not answered, so she is not in the
  // media.
  expect(mediaIds()).toHaveLength(count - 1);
  expect((await ben.ask(`GET /conference/${confId}`)).status).toBe(403);

  await anna.ask(`DELETE /room/${roomId}`);
  // Yulia never answered, so the end of the room reaches her as a cancelled ring.
  expect((await yulia.news()).conference_cancel_participant).toEqual([{ confId }]);
});
