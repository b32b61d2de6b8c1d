import { expect, test } from 'vitest';
import { idOf } from '../../core';
import { type Client, type Json, startWithPeople } from '../../testing';

/** Anna calls, and people without a client pick up as under `npm start`. */
async function startWithHabits() {
  const scene = await startWithPeople();
  const { anna, knobs } = scene;
  knobs.letPeoplePickUp();
  const call = async (type: number, target: string) => {
    const answer = await anna.ask('POST /conference', { type, target });
    await anna.emit('conference_create', { confId: answer.confId });
    return answer;
  };
  const participants = (mediaId: string) => knobs.listConferenceParticipants(mediaId).filter(({ online }) => online);
  return { ...scene, call, participants };
}

const next = (client: Client, event: string) => new Promise<Json>((resolve) => client.on(event, resolve));

test('a called colleague answers, and is seen and heard', async () => {
  const { anna, call, participants } = await startWithHabits();
  const answered = next(anna, 'conference_answer_participant');
  const { confInfo } = await call(1, idOf('clara'));
  const { veskoUserId } = await answered;
  expect(participants(confInfo.veskoConfId)).toMatchObject([{ id: veskoUserId, media: { audio: true, video: true } }]);
});

test('people without a client do what an administrator tells theirs', async () => {
  const { anna, knobs, roomId } = await startWithPeople();
  const userId = idOf('farid');
  const { confId, mediaId } = knobs.ringAs(userId, roomId, {}, { sharesScreen: true });
  const turnOff = (media: object) =>
    anna.emit('conference_modify_participant_media', { conferenceId: confId, userId, ...media });
  await turnOff({ media: { audio: 0 } });
  await turnOff({ secondaryMedia: { audio: 0, video: 0 } });
  const off = { audio: false, video: false };
  expect(knobs.listConferenceParticipants(mediaId)).toMatchObject([
    { media: { audio: false, video: true }, secondaryMedia: off },
  ]);
});

test('busy people refuse, and one lets it ring and calls back', async () => {
  const { anna, call } = await startWithHabits();
  const refused = next(anna, 'conference_cancel_participant');
  const { confId } = await call(1, idOf('vera'));
  expect(await refused).toEqual({ confId });

  const returned = next(anna, 'conference_request');
  const missed = await call(1, idOf('hannah'));
  await anna.emit('conference_cancel', { confId: missed.confId });
  expect(await returned).toMatchObject({ confInfo: { userInitiate: idOf('hannah'), targetId: anna.id } });
});

test('a dialled number answers without a picture, and an extension is a colleague', async () => {
  const { anna, call, participants } = await startWithHabits();
  const answered = next(anna, 'conference_answer_participant');
  const { confId, confInfo, targetUser } = await call(0, '79123456789');
  await answered;
  expect([confInfo.typeUnion, targetUser.name]).toEqual([0, '79123456789']);
  expect(participants(confInfo.veskoConfId)).toMatchObject([{ media: { audio: true, video: false } }]);
  await anna.emit('conference_exit', { confId });
  expect((await call(0, '105')).targetUser).toMatchObject({ _id: idOf('clara') });
});

test('up to four join a group call, and leave with the last one who has a client', async () => {
  const { anna, ben, call, roomId, participants } = await startWithHabits();
  const { confId, confInfo } = await call(3, roomId);
  await expect.poll(() => participants(confInfo.veskoConfId).length).toBe(4);
  const over = next(ben, 'conference_cancel_participant');
  await anna.emit('conference_exit', { confId });
  expect(await over).toEqual({ confId });
});

test('in a moderated call people without a client speak only with the right to it', async () => {
  const { anna, knobs, roomId } = await startWithPeople();
  await anna.ask(`PUT /room/${roomId}`, { supportedCallTypes: ['conference'] });
  const { confId, mediaId } = knobs.ringAs(anna.id, roomId);
  const [id] = knobs.addCallParticipants(confId, 1);
  const isHeard = () => knobs.listConferenceParticipants(mediaId).at(-1)?.media.audio;
  const steps: [() => unknown, boolean][] = [
    [() => undefined, false],
    [() => anna.emit('conference_set_temp_speaker', { conferenceId: confId, toUserId: id }), true],
    [() => anna.emit('conference_unset_temp_speaker', { conferenceId: confId, toUserId: id }), false],
    [() => anna.ask(`POST /room/${roomId}/users/setRoles`, { statusUpdates: [{ id, status: 4 }] }), true],
    [() => anna.ask(`POST /room/${roomId}/users/setRoles`, { statusUpdates: [{ id, status: 0 }] }), false],
  ];
  for (const [step, isAudible] of steps) {
    await step();
    expect(isHeard()).toBe(isAudible);
  }
});

test('a newcomer finds a moderated conference running, which outlives the visit', async () => {
  const { anna, knobs, participants } = await startWithHabits();
  knobs.addSamples();
  knobs.openTownHall();
  const [hall] = (await anna.ask('GET /conference')).list;
  const people = participants(hall.veskoConfId);
  expect([hall.callType, hall.userStatus, people.length]).toEqual(['conference', 3, 14]);
  expect(people.filter(({ secondaryMedia }) => secondaryMedia.video)).toHaveLength(1);
  const { list } = await anna.ask(`GET /conference/${hall._id}/handRaising?page=1&size=20`);
  expect(list).toMatchObject([{ inCall: 1 }, { inCall: 1 }]);

  await anna.emit('conference_answer', { confId: hall._id });
  expect(await anna.emit('conference_exit', { confId: hall._id })).not.toHaveProperty('conference_cancel_participant');
  await anna.ask('GET /conference');
  expect((await anna.ask('GET /conference')).list).toHaveLength(1);
});
