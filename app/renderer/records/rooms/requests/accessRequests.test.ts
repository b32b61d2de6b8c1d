/*
 * Checks the list and the counter of join requests against a staged server. `plan` lines up an
 * answer for the list, `load` also fetches it, and `announce` raises a socket event, so a test can
 * place an event before, during or after an answer. `queries` tells which pages were asked for.
 */
import _ from 'underscore';
import { beforeEach, expect, test } from 'vitest';
import { APP_EVENTS, channel } from '../../../core/bus';
import { raise } from '../../../core/bus/raise.fixture';
import { stageWithServerEachTest } from '../../../testing';
import { AccessRequestCountModel, AccessRequestsCollection } from '..';

const stage = stageWithServerEachTest();
const roomID = '3-r';
const path = '/request/list/room/r';
let requests: AccessRequestsCollection;

beforeEach(async () => {
  await stage.signIn();
  requests = new AccessRequestsCollection([], { roomID });
});

const announce = (event: string, payload: object) => raise(channel('socket-channel'), event, { roomID, ...payload });
/**
 * Both ends are included: `idsOf(1, 3)` gives `q1`, `q2` and `q3`.
 */
const idsOf = (from: number, to: number) => _.range(from, to + 1).map((number) => `q${number}`);
const plan = (ids: string[]) =>
  stage.server.knobs.answerWith({
    path,
    body: { code: 1, data: { list: ids.map((_id) => ({ _id, user: { name: _id } })) } },
  });
/**
 * The `_` stamp that jQuery adds against caching differs between requests, so it is cut off before
 * comparing.
 */
const queries = async () => (await stage.server.requests(path)).map(({ search }) => search.replace(/&_=\d+$/, ''));

async function load(ids: string[]): Promise<void> {
  await plan(ids);
  await requests.fetch();
}

test('answered requests shift the pages, and still every request is listed', async () => {
  await load(idsOf(1, 12));
  // Nine rows remain, so the next load asks for page 1 again, and `q13` to `q15` are what it adds.
  announce(APP_EVENTS.JOIN_REQUESTS_ACCEPTED, { joinRequestIds: idsOf(1, 3) });
  await load(idsOf(4, 15));
  await load(idsOf(16, 17));
  // The two rows before were a short page, so the end is reached and this call sends nothing: the
  // queries below stay at three.
  requests.fetch();

  expect([requests.pluck('_id'), requests.isFetching]).toEqual([idsOf(4, 17), false]);
  expect(await queries()).toEqual(['?page=1&size=12', '?page=1&size=12', '?page=2&size=12']);
});

test('requests that are answered while a later page is on its way leave no gap', async () => {
  await load(idsOf(1, 12));
  // First comes page 2 as it stands after three requests went, beginning at `q16` and skipping
  // `q13` to `q15`; then page 1, asked for instead; then page 2 for the last fetch.
  for (const page of [idsOf(16, 17), idsOf(4, 15), idsOf(16, 17)]) await plan(page);
  // Waits for `success` and not for the returned request, which ends with the discarded first
  // answer.
  const success = new Promise((resolve) => requests.fetch({ success: resolve }));
  announce(APP_EVENTS.JOIN_REQUESTS_ACCEPTED, { joinRequestIds: idsOf(1, 3) });
  await success;
  expect([requests.pluck('_id'), requests.isReachedToEnd]).toEqual([idsOf(4, 15), false]);
  await requests.fetch();
  expect(requests.pluck('_id')).toEqual(idsOf(4, 17));
});

test('a count that was on its way does not replace a newer one', async () => {
  const counter = new AccessRequestCountModel({ roomID });
  // Both reads are answered with 7. The first was overtaken by the event's 8 and is ignored; the
  // second was asked for after the event, so it counts.
  await stage.server.knobs.answerWith({ path: '/count', body: { code: 1, data: { count: 7 } }, times: 2 });
  const reading = counter.fetch();
  announce(APP_EVENTS.NEW_GROUP_ACCESS_REQUEST, { joinRequestId: 'q8', countInRoom: 8 });
  await reading;
  expect(counter.get('count')).toBe(8);
  await counter.fetch();
  expect(counter.get('count')).toBe(7);
});

test('a page that was on its way does not bring back a request that was withdrawn meanwhile', async () => {
  await plan(idsOf(1, 2));
  const loading = requests.fetch();
  // The load is for page 1, where nothing can be skipped, so `q1` is filtered out and no second
  // request is needed.
  announce(APP_EVENTS.CANCELED_GROUP_ACCESS_REQUEST, { joinRequestId: 'q1' });
  await loading;
  expect(requests.pluck('_id')).toEqual(['q2']);
});

test('a search takes the place of a load, and lets in only the new requests that it would find', async () => {
  await stage.server.knobs.hold(path);
  requests.fetch();
  // Makes sure the held load has reached the server, so that the search really has to displace one
  // that is running.
  await expect.poll(queries).toHaveLength(1);
  await stage.server.knobs.behave();
  await plan(['found']);
  await requests.fetchBySearch({ searchStr: 'A&b' });
  expect((await queries())[1]).toBe('?page=1&size=12&keyword=A%26b');

  const prepended: unknown[] = [];
  requests.on('add', (_request, _list, { prepend }) => prepended.push(prepend));
  // Each match goes on top, so `login`, announced after `name`, ends up first. `no` lacks the `&`,
  // and `none` has no user to compare.
  for (const [joinRequestId, user] of Object.entries({
    name: { name: 'xa&B' },
    login: { login: 'a&b' },
    no: { name: 'ab' },
    none: null,
  })) {
    announce(APP_EVENTS.NEW_GROUP_ACCESS_REQUEST, { joinRequestId, user });
  }
  expect([requests.pluck('_id'), prepended]).toEqual([
    ['login', 'name', 'found'],
    [true, true],
  ]);
});

test('the selection lists the ticked, or under "select all" the unticked, and later pages arrive ticked', async () => {
  await load(idsOf(1, 12));
  requests.get('q1').toggleSelection(true);
  expect(requests.selectedModels).toEqual([{ _id: 'q1', name: 'q1' }]);

  requests.setSelectAll(true);
  requests.toggleAllModelsSelection(true);
  // Three unticked rows enter the list; ticking `q3` again and the rejection of `q4` take two out,
  // which leaves `q2`.
  for (const id of ['q2', 'q3', 'q4']) requests.get(id).toggleSelection(false);
  requests.get('q3').toggleSelection(true);
  announce(APP_EVENTS.JOIN_REQUESTS_REJECTED, { joinRequestIds: ['q4'] });
  expect(requests.selectedModels).toEqual([{ _id: 'q2', name: 'q2' }]);

  // The rows go but the selection stays: `q2` returns unticked as an exception, while `q13`, never
  // seen before, arrives ticked.
  requests.clearRequests();
  await load(['q2', 'q13']);
  expect(requests.pluck('selected')).toEqual([false, true]);
  requests.setSelectAll(false);
  expect(requests.selectedModels).toEqual([]);
});

test("counter and list follow their own room's events until they are ended", async () => {
  const counter = new AccessRequestCountModel({ roomID });
  expect(counter.has('count')).toBe(false);
  await stage.server.knobs.answerWith({ path: '/request/room/r/count', body: { code: 1, data: { count: 7 } } });
  await counter.fetch();
  const ask = (joinRequestId: string, countInRoom: number, other?: object) => {
    announce(APP_EVENTS.NEW_GROUP_ACCESS_REQUEST, { joinRequestId, countInRoom, ...other });
    return [counter.get('count'), requests.length];
  };

  expect(ask('q1', 1, { roomID: '3-other' })).toEqual([7, 0]);
  expect(ask('q2', 8)).toEqual([8, 1]);
  announce(APP_EVENTS.JOIN_REQUESTS_ACCEPTED, { joinRequestIds: ['q2'], countInRoom: 0 });
  counter.destroy();
  requests.release();
  // The count of 0 is left from the acceptance above; 9 and one row would mean that something
  // still follows the events.
  expect(ask('q3', 9)).toEqual([0, 0]);
});
