/*
 * Tests how a room's members are loaded, searched, cancelled and given new roles, first on
 * `RoomUsersCollection` itself and then through the React hooks. The test server's room has twelve
 * members, so small page sizes spread them over several requests. The server's record of requests
 * then shows which pages were asked for, and `knobs.answerWith` supplies failures or outdated
 * pages.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { offlineManager } from '../../../connection/offline';
import { APP_EVENTS, channel } from '../../../core/bus';
import { raise } from '../../../core/bus/raise.fixture';
import { stageWithServerEachTest } from '../../../testing';
import { livingUsers, USER_TYPE } from '../../users';
import { RoomUsersCollection, type RoomUsersOptions, roomApi, useRoom, useRoomUserRole, useRoomUsers } from '..';

const stage = stageWithServerEachTest();
// `void` discards the result of signing in, because Vitest would call a function returned from
// `beforeEach` as a cleanup.
beforeEach(async () => void (await stage.signIn()));

function membersInPagesOf(size: number, options?: RoomUsersOptions): RoomUsersCollection {
  // The size is set afterwards because the constructor itself sets 100.
  return Object.assign(new RoomUsersCollection([], { chatId: stage.server.roomId, ...options }), { size });
}

/**
 * A failure resolves as well, so that a test can compare the outcome as a word instead of
 * catching.
 */
const loadAll = (members: RoomUsersCollection, way: 'fetchAll' | 'reload' = 'fetchAll') =>
  new Promise((resolve) => members[way]({ success: () => resolve('loaded'), error: () => resolve('failed') }));

async function pagesAskedFor(): Promise<number[]> {
  const reads = (await stage.server.requests('/users')).filter(({ method }) => method === 'GET');
  return reads.map(({ search }) => Number(new URLSearchParams(search).get('page')));
}

/**
 * Raised on the client alone: the server's stored role stays as it was. The '3-' is the kind in
 * front of the id, which is taken off before the list is looked up.
 */
const announceRoles = (roomId: string, users: unknown) =>
  raise(channel('socket-channel'), APP_EVENTS.UPDATE_CHAT, { roomID: `3-${roomId}`, users });

test('two who ask for all members share one load, and it works again after the list was cleared', async () => {
  const members = membersInPagesOf(5);
  expect(await Promise.all([loadAll(members), loadAll(members)])).toEqual(['loaded', 'loaded']);
  expect([members.length, members.usersLength, members.isFetching]).toEqual([12, 12, false]);
  // Five, ten, then twelve members: the third page reaches the total and ends the load. A second
  // load would have asked for the pages again.
  expect(await pagesAskedFor()).toEqual([1, 2, 3]);

  members.clearUsers();
  expect(livingUsers.size).toBe(0);
  await loadAll(members.resetPage());
  expect(members.length).toBe(12);
});

test('whoever waits for all members is answered by the load that replaced the first', async () => {
  const members = membersInPagesOf(5);
  const first = loadAll(members);
  // This cancels the request but leaves `waitingForAll` as it is, so the first caller is still
  // there when the second load ends.
  members.clearUsers();
  members.resetPage().fetchAll();
  expect([await first, members.length]).toEqual(['loaded', 12]);
});

test('a reload keeps the records of those who stay; one that fails removes nobody', async () => {
  const members = membersInPagesOf(5);
  await loadAll(members);
  const ben = stage.server.accounts[1];
  const staying = members.filter(({ id }) => id !== ben.id);
  // Only the server is told. The list keeps Ben until a reload finds him missing.
  await roomApi.roomDeleteUserMutation(stage.server.roomId, [ben.id]);
  const removed: unknown[] = [];
  members.on('remove', ({ id }) => removed.push(id));

  await stage.server.knobs.answerWith({ path: '/users', status: 500 });
  expect([await loadAll(members, 'reload'), removed]).toEqual(['failed', []]);
  // The reload starts with twelve unconfirmed records, and each page strikes off those it names.
  // Ben alone is left over and is removed after the last page, a point that the failed reload
  // never reached.
  expect([await loadAll(members, 'reload'), removed]).toEqual(['loaded', [ben.id]]);
  expect(members.models.every((member, index) => member === staying[index])).toBe(true);
});

test('somebody who leaves between two pages costs the list nobody else', async () => {
  const members = membersInPagesOf(5);
  const ben = stage.server.accounts[1];
  // Taken while Ben is still a member and replayed below as an outdated first page. If he stood
  // among the first five, the sixth member has since moved up to page 1, and page 2 would begin
  // with the seventh.
  const firstPage = await membersInPagesOf(5).fetch();
  await roomApi.roomDeleteUserMutation(stage.server.roomId, [ben.id]);
  await stage.server.knobs.answerWith({ path: '/users', body: firstPage });

  // `removeUser` sets `havePagesShifted`, so the next page to arrive makes the load begin again
  // instead of going on. That brings in the member who had moved up, and 11 remain.
  members.once('sync', () => members.removeUser(ben));
  await loadAll(members);
  expect([members.length, members.has(ben.id)]).toEqual([11, false]);
});

test('a page that was on its way takes back no newer role, and the next one is believed', async () => {
  const members = membersInPagesOf(100);
  const { id } = stage.server.accounts[1];
  const loading = loadAll(members);
  // The page is still on its way, so `takeRoles` also notes the role in `newerRoles`, and `parse`
  // puts it over the older status.
  announceRoles(stage.server.roomId, [{ id, status: 2 }]);
  await loading;
  expect(members.get(id).getUserStatus()).toBe(2);
  // A new request clears those notes, so the server's own 0 counts again.
  await loadAll(members, 'reload');
  expect(members.get(id).getUserStatus()).toBe(0);
});

test('paging asks once at a time, repeats a failed page, and ends at a short one', async () => {
  const members = membersInPagesOf(6);
  const next = () => members.incrementPage().fetch({ remove: false });
  const first = members.fetch();
  // Refused, since the first page is still loading. The page it would have asked for must not be
  // passed over: the next request is for page 2.
  next();
  await first;
  await stage.server.knobs.answerWith({ path: '/users', status: 500 });
  await expect(next()).rejects.toMatchObject({ status: 500 });
  await next();
  // Two full pages of six hold everybody, yet a full page does not tell that it is the last. Only
  // the empty third one does.
  expect([members.length, members.isReachedToEnd]).toEqual([12, false]);
  await next();
  next();
  expect([members.isReachedToEnd, members.isFetching, await pagesAskedFor()]).toEqual([true, false, [1, 2, 2, 3]]);
});

test('a search starts at the first page, and its end returns to the page before it', async () => {
  const members = membersInPagesOf(5, { paramsUsersData: { excludeIds: ['a', 'b'], type: 1 } }).incrementPage();
  await members.fetchBySearch({ searchStr: 'R&D' });
  // Each id is encoded by itself, so the comma between them stays, while the & in the text becomes
  // %26. Sort filters that were not given leave no parameter.
  expect((await stage.server.requests('/users'))[0]?.search).toMatch(
    /^\?page=1&size=5&excludeIds=a,b&type=1&text=R%26D&_=/,
  );
  members.resetSearchStr();
  expect([members.page, members.searchString]).toEqual([2, undefined]);
});

test('searches skip no page: neither their own after the list has ended, nor one that they interrupted', async () => {
  const members = membersInPagesOf(5);
  const next = (searchStr?: string) => members.incrementPage().fetch({ remove: false, searchStr });
  await members.fetch();
  next();
  await members.fetchBySearch({ searchStr: 'a' });
  await next('a');
  // The search text is not empty by now, so the page noted before the first search is kept and not
  // replaced by one of the search's own.
  await members.fetchBySearch({ searchStr: 'an' });
  members.reset();
  members.resetSearchStr();
  // Page 2 was asked for before the search and never arrived, so it is due again; 3 would leave a
  // gap.
  expect(members.incrementPage().page).toBe(2);

  await loadAll(members);
  await members.fetchBySearch({ searchStr: 'a' });
  // The full load had set `isReachedToEnd`, which would refuse this page if `fetchBySearch` had
  // not cleared it.
  next('a');
  expect(members.isFetching).toBe(true);
});

test('a lost page that is asked for again when the network is back can still be cancelled', async () => {
  const members = membersInPagesOf(5);
  await stage.server.stop();
  await expect(members.fetch()).rejects.toMatchObject({ status: 0 });
  await stage.server.start();
  offlineManager.lastErrorRequest?.();
  members.release();
  // Loading another list gives the repeated request time to answer, so that a page which was not
  // cancelled would show up in `members`.
  await loadAll(membersInPagesOf(5));
  expect(members.length).toBe(0);
});

test.each(['reset', 'release'] as const)('%s cancels the request, which then delivers nothing', async (end) => {
  const members = membersInPagesOf(5);
  const callback = vi.fn();
  const request = members.fetch({ success: callback, error: callback });
  members[end]();
  // Neither callback is told of the cancellation; only the returned request rejects.
  await expect(request).rejects.toMatchObject({ statusText: 'abort' });
  expect([members.length, members.isFetching, callback.mock.calls]).toEqual([0, false, []]);
});

test("a room's update gives its own members their roles; removing one sends nothing", async () => {
  const [here, elsewhere] = ['here', 'elsewhere'].map(
    (chatId) => new RoomUsersCollection([{ _id: 'ben', status: 2 }], { chatId }),
  );
  // Entries that are null or name somebody outside the list are passed over, and nobody is added.
  announceRoles('here', [null, { id: 'stranger', status: 2 }, { id: 'ben', status: 4 }]);
  expect([here?.pluck('status'), elsewhere?.pluck('status')]).toEqual([[4], [2]]);

  here?.removeUser({ id: 'ben' });
  // One record is left because the other room's list still holds its Ben.
  expect([here?.length, livingUsers.size]).toEqual([0, 1]);
  expect((await stage.server.record()).requests.filter(({ method }) => method === 'DELETE')).toEqual([]);
});

function Members({ roomId }: { roomId: string }) {
  const { users, usersCount, cursor } = useRoomUsers({ roomId, text: '' });
  const guests = useRoomUsers({ roomId, text: '', excludeUserTypes: [USER_TYPE.DEFAULT] });
  // The tall paragraph pushes the cursor out of the 100-pixel box, so the second page waits until
  // the test scrolls.
  return (
    <div style={{ height: 100, overflow: 'auto' }}>
      <p style={{ height: 500 }}>{`${users.length} of ${usersCount}, ${guests.usersCount} guests`}</p>
      {cursor}
    </div>
  );
}

test('the cursor loads the next page while it is in view, and goes after the last', async () => {
  const { roomId } = stage.server;
  stage.render(<Members roomId={roomId} />);
  await expect.poll(() => stage.page.textContent).toBe('10 of 12, 0 guestsLoad more');
  stage.page.querySelector('.room-users-cursor')?.scrollIntoView();
  await expect.poll(() => stage.page.textContent).toBe('12 of 12, 0 guests');
  expect((await stage.server.requests('/users')).map(({ search }) => search)).toEqual([
    '?page=1&size=10',
    '?page=2&size=10',
  ]);
});

const Standing = ({ roomId, userId }: { roomId: string; userId: string }) =>
  `${useRoom({ roomId }).room?.name} ${useRoomUserRole({ roomId, userId }).userInfoInChat?.role}`;

test("a room and a member's role are read, and the role follows the room's updates", async () => {
  const { roomId, accounts } = stage.server;
  const userId = accounts[1].id;
  stage.render(<Standing roomId={roomId} userId={userId} />);
  await expect.poll(() => stage.page.textContent).toBe('Weekly sync 0');

  const statusUpdates = [{ id: userId, status: 4 }];
  // The server must have the new role before the announcement: the announcement makes the role be
  // read again, and an earlier read would still find 0.
  await roomApi.roomUsersSetRoleMutation(roomId, { statusUpdates });
  announceRoles(roomId, statusUpdates);
  await expect.poll(() => stage.page.textContent).toBe('Weekly sync 4');
});
