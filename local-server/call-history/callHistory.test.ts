/*
 * Tests the call history through a running local server. openScene starts one with a few people
 * and returns noteCall, which puts a call straight into the server, and rows, which asks for the
 * first page of the history. The clients then send real requests, and news() shows which events
 * have reached them since it was last asked. The last test uses the server's samples instead.
 */
import { expect, test } from 'vitest';
import { CALL_STATUS } from '../calls/Conference';
import type { CallSnapshot } from '../core';
import { connect, type Json, startForTest, startWithPeople } from '../testing';

const { talking, calling, missed, finished } = CALL_STATUS;
const idsOf = (records: Json[]) => records.map(({ _id }) => _id);

/** Anna calls Ben, or their group, at this minute. */
async function openScene() {
  const scene = await startWithPeople();
  const { anna, ben, knobs, pair, room, roomId } = scene;
  // Notes a call that begins at the given minute and lasts one minute. The last argument holds the
  // statuses of Anna and Ben; without it both have finished the call.
  const noteCall = (
    id: string,
    minute: number,
    more: Partial<CallSnapshot> = {},
    [mine, his] = [finished as number, finished as number],
  ) => {
    // Decided before the record is built, since a group call differs from a call between two in
    // typeUnion and targetId as well as in its room.
    const isGroup = more.roomID === room;
    // Only someone who finished the call has a start time; for any other status it stays
    // undefined.
    const time = (status: number) => ({ status, started: status === finished ? minute * 60_000 : undefined });
    // The spread of more comes last, so it overrides what stands above: { ended: undefined } turns
    // the call into a running one.
    knobs.noteCall({
      ...{ id, roomID: pair, typeUnion: isGroup ? 3 : 1, targetId: isGroup ? roomId : ben.id, typeMedia: 1 },
      ...{ callType: 'regular_call', userInitiate: anna.id, created: minute * 60_000, ended: (minute + 1) * 60_000 },
      users: [
        { id: anna.id, typeDirection: 2, ended: (minute + 1) * 60_000, ...time(mine) },
        { id: ben.id, typeDirection: 1, ended: (minute + 1) * 60_000, ...time(his) },
      ],
      ...more,
    });
  };
  const rows = async (client = anna) => (await client.ask('GET /user/callHistory/1')).list as Json[];
  return { ...scene, noteCall, rows };
}

test('each side sees its own call, and reading the first page of a chat clears what was missed', async () => {
  const { anna, ben, noteCall, rows, pair } = await openScene();
  noteCall('a', 1, {}, [missed, missed]);
  // Ben is told only which chat has changed; the rows themselves have to be asked for.
  expect(await ben.news()).toEqual({ update_call_history: [{ roomId: pair }] });
  const seen = async (client: typeof anna) =>
    (await rows(client)).map(({ user, missedCount, lastConference }) => [user.name, missedCount, lastConference]);

  // One call, two views: each side sees the other's name, and the direction is 2 for the caller
  // and 1 for the called. Both have status 4, yet only Ben's counts as missed. The end is minute
  // 2, or 120_000 ms.
  expect(await seen(anna)).toEqual([['Ben Okafor', 0, { status: 4, typeDirection: 2, ended: 120_000 }]]);
  expect(await seen(ben)).toEqual([['Anna Lindgren', 1, { status: 4, typeDirection: 1, ended: 120_000 }]]);
  expect(await ben.ask('GET /user/missed')).toMatchObject({ conferenceCount: 1, chatCount: 0 });

  // Sent for its effect alone, which the next request checks.
  await ben.ask(`GET /user/conference/list/${pair}/0/new`);
  expect(await ben.ask('GET /user/callHistory/1')).toMatchObject({ totalMissedCount: 0, list: [{ missedCount: 0 }] });
});

test('the calls of a chat come in pages of 30 from the newest back, also from one that has been deleted', async () => {
  const { anna, noteCall, pair } = await openScene();
  for (let minute = 1; minute <= 40; minute++) noteCall(`call-${minute}`, minute);
  const page = async (lastId: string, direction: string) =>
    idsOf((await anna.ask(`GET /user/conference/list/${pair}/${lastId}/${direction}`)).conferences);

  // From 0, "new" gives the latest 30 of the 40 calls, ordered from old to new: 11 to 40.
  const newest = await page('0', 'new');
  expect([newest.length, newest[0], newest.at(-1)]).toEqual([30, 'call-11', 'call-40']);
  await anna.ask('DELETE /conference?id=call-11');
  // "old" runs the other way, from call-10 down to call-1. The deleted call-11 still serves as the
  // place to go on from.
  const older = await page('call-11', 'old');
  expect([older.length, older[0], older.at(-1)]).toEqual([10, 'call-10', 'call-1']);
  // The call named in the request is not part of the answer: nothing is older than call-1, and
  // only call-40 is newer than call-39.
  expect([await page('call-1', 'old'), await page('call-39', 'new')]).toEqual([[], ['call-40']]);
  expect((await anna.ask('GET /user/conference/call-5')).data).toMatchObject({ _id: 'call-5', chatID: pair });
});

test('deleting concerns one user on all devices, and leaves a running call', async () => {
  const { server, anna, ben, noteCall, rows, pair, room } = await openScene();
  // A second connection of Anna's account, to see what her other devices are told.
  const phone = await connect(server, 'anna');
  noteCall('a', 1);
  noteCall('b', 2);
  noteCall('group', 3, { roomID: room });
  noteCall('running', 4, { ended: undefined }, [talking, calling]);
  // Takes away the events of the setup, so that the checks below see only those of the deletions.
  await Promise.all([phone.news(), ben.news()]);
  // Four calls make two rows, one for each chat, newest first: the pair with its call at minute 4,
  // then the group with the one at minute 3.
  const [first, second] = idsOf(await rows());

  expect((await anna.ask('DELETE /conference?id=running')).status).toBe(400);
  // Named alone, the running call is refused with 400; named beside another, it is passed over.
  // The group has no call left after this, so its row goes too and a second event names it.
  await anna.ask('DELETE /conference?id=group&id=running');
  expect(await phone.news()).toEqual({
    conference_deleted: [{ ids: ['group'] }],
    callHistory_deleted: [{ ids: [second] }],
  });
  // An empty id is an error, whereas leaving the parameter out, as Ben does below, clears the
  // whole history.
  expect((await anna.ask('DELETE /user/callHistory?id=')).status).toBe(400);
  await anna.ask(`DELETE /user/callHistory?id=${first}&id=unknown`);
  expect(await phone.news()).toEqual({ callHistory_deleted: [{ ids: [first] }] });
  // The deleted row of the pair is still there, because the running call keeps it.
  expect((await rows()).map(({ roomID, lastConference }) => [roomID, lastConference.status])).toEqual([
    [pair, talking],
  ]);

  await ben.ask('DELETE /user/callHistory');
  // The event for a cleared history has no payload, hence undefined. Anna's phone hears nothing of
  // it.
  expect(await ben.news()).toEqual({ callHistory_deleted: [undefined] });
  expect(await phone.news()).toEqual({});
});

test('statistics are for members, or only for administrators, and count those who came', async () => {
  const { anna, ben, yulia, noteCall, room, roomId } = await openScene();
  noteCall('met', 1, { roomID: room });
  // Ben missed this one, so the statistics below count one participant as not connected.
  noteCall('alone', 5, { roomID: room }, [finished, missed]);
  const ask = async (client: typeof anna, what = '/participants/statistics?page=1&size=7') =>
    client.ask(`GET /conference/met${what}`);

  expect(await ask(ben, '/statistics')).toMatchObject({ duration: 60_000, usersCount: 2, connectedUsersCount: 2 });
  expect(await anna.ask('GET /conference/alone/statistics')).toMatchObject({ notConnectedUsersCount: 1 });
  expect((await ask(ben)).list.map(({ name, duration }: Json) => [name, duration])).toEqual([
    ['Anna Lindgren', 60_000],
    ['Ben Okafor', 60_000],
  ]);
  // From here on Ben gets 403 for the very request that was answered above.
  await anna.ask(`PUT /room/${roomId}`, { showCallStatisticsAdminsOnly: 1 });
  const answers = [await ask(anna), await ask(ben), await ask(yulia)];
  expect(answers.map(({ status }) => status)).toEqual([200, 403, 403]);
});

test('a newcomer finds calls with 25 chats, 80 of them in one, and a search finds people, groups and numbers', async () => {
  const server = await startForTest();
  server.knobs.addSamples();
  const anna = await connect(server, 'anna');
  const pages = [await anna.ask('GET /user/callHistory/1'), await anna.ask('GET /user/callHistory/2')];
  const rows: Json[] = pages.flatMap(({ list }) => list);
  // Two pages of 20 and 5 rows make the 25 chats; the last number is the total of missed calls.
  expect([...pages.map(({ list }) => list.length), pages[0].totalMissedCount]).toEqual([20, 5, 3]);
  // The rows must already stand from newest to oldest. The second map makes a new array, so
  // sorting it leaves rows as they came.
  expect(rows.map(({ lastUpdate }) => lastUpdate)).toEqual(
    rows
      .map(({ lastUpdate }) => lastUpdate)
      .sort()
      .reverse(),
  );

  // Returns contacts, groups and phones in this order, each entry as a name and whether it came
  // with calls.
  const search = async (keyword: string, type = 0) => {
    // Without the encoding, the plus sign of a phone number would be read as a space in the query.
    const found = await anna.ask(
      `GET /search/callhistory?keyword=${encodeURIComponent(keyword)}&size=3&type=${type}&page=1`,
    );
    const names = ({ list }: Json) => list.map(({ name, callhistory_docs }: Json) => [name, Boolean(callhistory_docs)]);
    return [found.contacts, found.groups, found.phones].map(names);
  };
  expect(await search('102')).toEqual([[['Ben Okafor', true]], [], []]);
  // Other numbers may begin alike, so the list only has to contain this entry.
  expect(await search('+1 (202) 555-01')).toEqual([[], [], expect.arrayContaining([['Ines Carver', true]])]);
  expect((await search('desk', 2))[1]).toEqual([['Support desk', true]]);

  const hall = rows.find(({ room }) => room?.name === 'Town hall');
  const [meeting] = (await anna.ask(`GET /user/conference/list/${hall.roomID}/0/new`)).conferences;
  const { list, totalCount } = await anna.ask(`GET /conference/${meeting._id}/participants/statistics`);
  // No page size is asked for, and the answer lists 7 of the 9 participants. The set shows that
  // the types 1, 2 and 4 all occur among them.
  expect([list.length, totalCount, new Set(list.map(({ type }: Json) => type))]).toEqual([7, 9, new Set([1, 2, 4])]);
});
