/*
 * Runs the room services, models, collections and queries against a staged server, from creating a
 * group to answering requests to join. A signed-in user with a live connection is set up before
 * each test, because several tests wait for changes that reach records already loaded. Helpers
 * create a room through its model, load its members and act as other users. The steps inside a
 * test build on one another, so their order matters.
 */
import { MutationObserver } from '@tanstack/react-query';
import { beforeEach, expect, test, vi } from 'vitest';
import { queryClient } from '../../connection/query';
import type { Envelope } from '../../connection/rest';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { stageWithServerEachTest } from '../../testing';
import { UserSharedChatsCollection, UsersCollection, userDetailQueries } from '../users';
import {
  AccessRequestCountModel,
  AccessRequestService,
  AccessRequestsCollection,
  type RoomAttributes,
  RoomModel,
  type RoomRecord,
  RoomService,
  RoomUsersCollection,
  roomQueries,
  roomUsersQueries,
  subscribeToUserUpdates,
  toPhoneEntry,
} from '.';

const stage = stageWithServerEachTest();

beforeEach(async () => {
  await stage.signIn();
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  // Signing in is not enough: the newest connection must carry a user id before a test may count
  // on live updates.
  await expect.poll(async () => (await stage.server.record()).connections.at(-1)?.userId).toBeDefined();
});

/**
 * The cast checks nothing; it only names the type that the caller expects inside the envelope.
 */
const dataOf = async <Data>(request: PromiseLike<unknown>) => ((await request) as Envelope<Data>).data;

async function create(attributes: RoomAttributes, memberIds: string[] = []) {
  const model = new RoomModel({ name: 'Launch', ...attributes });
  // Members go into the collection that the model makes by default, so the same save sends them
  // along with the settings.
  model.get('users')?.add(memberIds.map((_id) => ({ _id })));
  await model.save();
  return model.get('room') as RoomRecord & { _id: string };
}

async function loadMembers(chatId: string): Promise<RoomUsersCollection> {
  const members = new RoomUsersCollection([], { chatId });
  // Only success settles this promise, so a failed load shows up as a test that times out.
  await new Promise((success) => members.fetchAll({ success }));
  return members;
}

/**
 * The other user gets a session and token of their own, and plain fetch carries them, so the app
 * under test stays signed in as before.
 */
async function sendAs(userId: string, method: string, path: string): Promise<void> {
  const { newToken } = await stage.server.issueSession(userId);
  const answer = await fetch(`${stage.server.address}/api/v2${path}`, {
    method,
    headers: { 'access-token': newToken },
  });
  expect(answer.status).toBe(200);
}

test('a group is created, edited, given a picture and deleted', async () => {
  const ben = stage.server.accounts[1].id;
  const room = await create({ link: { new: true, duration: 0 }, extensionNumber: 1, administrators: [ben] }, [ben]);
  // The count of 2 is ben plus the user who creates the room.
  expect(room).toMatchObject({ usersCount: 2, link: { duration: 0 }, extensionNumber: expect.any(String) });
  expect(await dataOf(RoomService.getInfo(room.link?.url ?? ''))).toMatchObject({ _id: room._id, userStatusInRoom: 3 });
  const standing = await dataOf(RoomService.getUserInfoInChat({ roomID: room._id, userId: ben }));
  expect(standing).toMatchObject({ isAdmin: true, adminCount: 2 });
  const shared = new UserSharedChatsCollection(null, { userId: ben });
  await shared.fetch();
  expect(shared.get(room._id).get('name')).toBe('Launch');

  const edited = new RoomModel({ id: room._id, name: 'Launch', link: room.link, readOnly: 0 });
  // This makes the present attributes the state that the server is taken to hold. Without it the
  // model would compare the edited attributes with themselves, and the save would find no
  // difference to send.
  edited.setPrevModelState();
  await edited.save({ name: 'News', readOnly: 1, link: null });
  // The room got an extension number at creation and has none after this save, although the call
  // names only name, readOnly and link.
  expect(edited.get('room')).toMatchObject({ name: 'News', readOnly: 1, link: null, extensionNumber: null });

  const canvas = new OffscreenCanvas(8, 8);
  // Nothing is drawn, but a canvas that has never had a context may refuse to turn into a blob.
  canvas.getContext('2d');
  const pictureAfter = async (file?: Blob) =>
    (await dataOf<{ room: RoomRecord }>(RoomService.avatar(room._id, file))).room.avatar;
  expect(await pictureAfter(await canvas.convertToBlob())).not.toEqual(room.avatar);
  // Sending no file takes the picture away, and the room is back at the avatar it was created
  // with.
  expect(await pictureAfter()).toEqual(room.avatar);

  await RoomService.deleteRoom(room._id);
  const error = vi.fn();
  // The room is already gone, so the second deletion fails, and the failure must reach both the
  // promise and the error callback, the latter just once.
  await expect(RoomService.deleteRoom(room._id, undefined, error)).rejects.toBeDefined();
  expect(error).toHaveBeenCalledOnce();
});

test('members are added, given roles that reach their records, removed, and left to a successor', async () => {
  const [, ben = '', clara = ''] = stage.server.accounts.map(({ id }) => id);
  const { _id: roomId } = await create({}, [ben]);
  await RoomService.changeUsers(roomId, { new: [{ id: clara, status: 0 }, toPhoneEntry('Desk', '+74950000000')] });
  const members = await loadMembers(roomId);
  // The four are the creator, ben, clara and the phone entry.
  expect(members.length).toBe(4);

  const statusUpdates = [{ id: ben, status: 2 }];
  await new MutationObserver(queryClient, roomQueries.roomUsersSetRole(roomId)).mutate({ roomId, statusUpdates });
  // The collection was loaded before the role changed and is not fetched again, so the new status
  // has to arrive as an update; hence the polling.
  await expect.poll(() => members.get(ben).getUserStatus()).toBe(2);
  await new MutationObserver(queryClient, roomQueries.roomDeleteUserQuery(roomId)).mutate({ roomId, ids: [ben] });
  expect((await loadMembers(roomId)).has(ben)).toBe(false);

  // With ben removed, leaving without naming a successor is refused; the same call succeeds once
  // clara is named as the new admin.
  await expect(RoomService.leaveGroupChat(roomId)).rejects.toBeDefined();
  await RoomService.leaveGroupChat(roomId, { newAdminIds: [clara] });
});

test('every kind of member passes the checks of the member pages and of the detail', async () => {
  const { _id: roomId } = await create({}, [stage.server.accounts[1].id]);
  await RoomService.changeUsers(roomId, { new: [toPhoneEntry('Desk', '+74950000000')] });
  const { pages } = await queryClient.fetchInfiniteQuery(roomUsersQueries.roomUsersIntinityQuery(roomId));
  const colleagues = new UsersCollection(null, { excludeRoomIds: [`3-${roomId}`] });
  await colleagues.fetch();

  // The pages hold the room's members and the collection leaves that room out, so the two lists of
  // ids should not overlap. The check on the size of the set below relies on this.
  const ids = [...pages.flatMap(({ users }) => users.map(({ _id }) => _id)), ...colleagues.pluck('_id')];
  const details = await Promise.all(ids.map((id) => queryClient.fetchQuery(userDetailQueries.userDetailQuery(id))));
  expect(new Set(details.map(({ _id }) => _id)).size).toBe(ids.length);
  expect(details.map(({ name }) => name)).toEqual(expect.arrayContaining(['Desk', stage.server.accounts[2].name]));
});

test('requests to join arrive, are answered in every way, and leave list and counter', async () => {
  const { _id } = await create({ link: { new: true, duration: 0, byApproveAccess: 1 } });
  const roomID = `3-${_id}`;
  const [counter, requests] = [new AccessRequestCountModel({ roomID }), new AccessRequestsCollection([], { roomID })];
  // Nine accounts ask and the first of them withdraws, which leaves the 8 awaited below.
  const askers = stage.server.accounts.slice(1, 10).map(({ id }) => id);
  for (const id of askers) await sendAs(id, 'POST', `/room/${_id}/request`);
  await sendAs(askers[0] ?? '', 'DELETE', `/room/${_id}/request`);
  await expect.poll(() => [counter.get('count'), requests.length]).toEqual([8, 8]);
  const ids: string[] = requests.pluck('_id');
  // A fetch must give the same requests in the same order as those that arrived one by one.
  await requests.fetchBySearch({});
  expect(requests.pluck('_id')).toEqual(ids);

  await AccessRequestService.acceptSingleRequest(ids[0] ?? '');
  await AccessRequestService.rejectSingleRequest(ids[1] ?? '');
  await AccessRequestService.acceptMultipleRequests(ids.slice(2, 4));
  await AccessRequestService.rejectMultipleRequests(ids.slice(4, 5));
  // The second argument lists the exceptions. Of the 8 requests, 0, 2 and 3 are accepted by now
  // and 1 and 4 rejected; this call accepts 5 and 6 and spares 7, so one is left.
  await AccessRequestService.acceptAllRequests(_id, ids.slice(7));
  await expect.poll(() => [counter.get('count'), requests.pluck('_id')]).toEqual([1, ids.slice(7)]);
  await AccessRequestService.rejectAllRequests(_id, null);
  await expect.poll(() => [counter.get('count'), requests.length]).toEqual([0, 0]);
  // One creator and the five accepted askers, at positions 0, 2, 3, 5 and 6; nobody who was
  // rejected may appear.
  expect((await loadMembers(_id)).length).toBe(1 + 5);
});

test('the unread mentions are promised without their envelope', async () => {
  const data = { list: [{ _id: 'm' }] };
  // Two answers are prepared for one path and used up in this order: the first call succeeds, the
  // second gets the 500.
  await stage.server.knobs.answerWith({ path: '/message/r/unreadmentions', body: { code: 1, data } });
  await stage.server.knobs.answerWith({ path: '/message/r/unreadmentions', status: 500 });
  expect(await RoomService.getUndreadMentionMessages('r')).toEqual(data);
  await expect(RoomService.getUndreadMentionMessages('r')).rejects.toMatchObject({ status: 500 });
});

test('the server learns after an outage, too, whose presence is in sight', async () => {
  runServerVersion('1.11.0');
  const heard = async () => {
    const { events } = await stage.server.record();
    // The pattern also matches a name that contains unsubscribe, so a stray one would break the
    // exact lists below.
    return events.filter(({ name }) => /login$|subscribe/.test(name)).map(({ name }) => name);
  };
  const end = subscribeToUserUpdates('3-team');
  await expect.poll(heard).toEqual(['login', 'subscribe_user_updates']);
  // Losing the sockets must lead to a new login and, after it, a new subscription, without a
  // second call from the subscriber.
  await stage.server.knobs.dismissSockets();
  await expect.poll(heard).toEqual(['login', 'subscribe_user_updates', 'login', 'subscribe_user_updates']);
  end();
});
