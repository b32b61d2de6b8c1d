import { expect, test, vi } from 'vitest';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { raise } from '../../core/bus/raise.fixture';
import { stageWithServerEachTest } from '../../testing';
import {
  livingUsers,
  RoomUserModel,
  UserDetailService,
  UserModel,
  UserSharedChatsCollection,
  UsersCollection,
  useRoleIconByStatus,
  useUserDetail,
} from '.';

const stage = stageWithServerEachTest();
const announce = (event: string, payload: unknown) => raise(channel('socket-channel'), event, payload);
const comeOnline = (userId: string) => announce(APP_EVENTS.ONLINE_STATUS, { userId, status: 1 });

test("the server's events reach every record of their user, once, and no other", async () => {
  await stage.signIn();
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  const { id: me } = stage.server.accounts[0];
  await expect.poll(async () => (await stage.server.record()).connections.at(-1)?.userId).toBe(me);
  const ben = { _id: 'ben', name: 'Ben', position: 'Editor', lastSeen: 5 };
  const records = [new UserModel(ben), new RoomUserModel(ben), new UserModel({ _id: 'clara' })];
  const changes = records.map((record) => {
    const seen: unknown[] = [];
    record.on('change', () => seen.push(record.changedAttributes()));
    return seen;
  });

  const { emitTo } = stage.server.knobs;
  await emitTo(me, 'onlinestatus', { userId: 'ben', status: 1 });
  await emitTo(me, 'incallstatus', { userId: 'ben', inCall: 1 });
  await emitTo(me, 'user_updated', { _id: 'ben', user: 'rubbish' });
  await emitTo(me, 'user_updated', { _id: 'ben', user: { _id: 'clara', name: 'Benjamin', position: {} } });

  const expected = [{ onlineStatus: 1, lastSeen: undefined }, { inCall: 1 }, { name: 'Benjamin' }];
  await expect.poll(() => changes).toStrictEqual([expected, expected, []]);
});

test('a record follows the id that it has now, until it is released', () => {
  const user = new UserModel();
  user.set({ _id: 'ben' });
  comeOnline('ben');
  expect(user.get('onlineStatus')).toBe(1);

  user.release();
  user.set({ _id: 'clara' });
  expect(livingUsers.size).toBe(0);
});

test('a list ends the records that it made when they leave it, and leaves those of others alive', () => {
  const borrowed = new UserModel({ _id: 'borrowed' });
  const users = new UsersCollection([{ _id: 'removed' }, { _id: 'kept' }, { _id: 'dropped' }, borrowed]);
  const all = [...users.models];
  users.remove('removed');
  users.reset([users.get('kept')]);

  for (const { id } of all) comeOnline(String(id));
  expect(all.filter((user) => user.get('onlineStatus')).map(({ id }) => id)).toEqual(['kept', 'borrowed']);
  users.release();
  expect(livingUsers.all()).toEqual([borrowed]);
});

test('a parsed user knows the private chat with the signed-in user', async () => {
  const { _id: me, created } = (await stage.signIn()).user;
  const roomOf = (_id: string, age: number) => {
    const user = new UserModel({ _id, created: created - age }, { parse: true });
    expect(user.get('roomID')).toBe(user.roomID);
    return user.roomID;
  };
  expect([roomOf('old', 1), roomOf('new', -1), roomOf(me, 0)]).toEqual([`1-old-${me}`, `1-${me}-new`, `4-${me}`]);
});

test('the user list leaves out whom it is told to, and asks for a failed page again', async () => {
  await stage.signIn();
  const [anna, ben, clara] = stage.server.accounts;
  const users = new UsersCollection(null, { excludeIds: [anna.id, ben.id] });
  await users.fetch();
  expect([anna, ben, clara].map((account) => users.has(account?.id ?? ''))).toEqual([false, false, true]);

  await stage.server.knobs.answerWith({ path: '/user/list/2', status: 500 });
  await expect(users.incrementPage().fetch({ remove: false })).rejects.toMatchObject({ status: 500 });
  await users.incrementPage().fetch({ remove: false });
  expect((await stage.server.requests('/user/list/2')).map(({ status }) => status)).toEqual([500, 200]);
});

test.each([
  [{ list: [{ _id: 'a', name: 'Launch' }, null] }, ['Launch']],
  [{}, []],
  [null, []],
])('shared chats are read from %j', async (data, names) => {
  await stage.signIn();
  await stage.server.knobs.answerWith({ path: '/user/sharedMedia/ben/chatlist', body: { code: 1, data } });
  const chats = new UserSharedChatsCollection(null, { userId: 'ben' });
  await chats.incrementPage().fetch();
  expect(chats.pluck('name')).toEqual(names);
  expect((await stage.server.requests('/chatlist'))[0]?.search).toMatch(/^\?size=20&page=2&/);
});

const Card = (props: Parameters<typeof useUserDetail>[0]) => {
  const { userDetail } = useUserDetail(props);
  return userDetail && `${userDetail.name} ${userDetail.avatar}`;
};

test("both doors give a user's detail; the hook tells when it loads and when it fails", async () => {
  await stage.signIn();
  const [anna, ben] = stage.server.accounts;
  const success = vi.fn();
  await UserDetailService.getUserDetail(ben.id, success);
  const [{ name, avatar }] = success.mock.lastCall ?? [];
  await stage.server.knobs.answerWith({ path: `/user/detail/${anna.id}`, status: 403 });
  const [onLoading, onError] = [vi.fn(), vi.fn()];

  stage.render(<Card _id={ben.id} onLoading={onLoading} />);
  stage.render(<Card _id={anna.id} onError={onError} />);
  await expect.poll(() => stage.page.textContent).toBe(`${name} ${avatar.thumbnail.nameOnServer}`);
  await expect.poll(() => [onLoading.mock.calls, onError.mock.calls.length]).toEqual([[[true], [false]], 1]);
});

test('the crown goes before the speaker icon, and a creator alone has none', () => {
  const [crown, speaker] = [useRoleIconByStatus(2), useRoleIconByStatus(4)];
  expect(crown?.type).not.toBe(speaker?.type);
  const icons = [3, 6, 5, 1, 0, undefined].map((status) => useRoleIconByStatus(status)?.type);
  expect(icons).toEqual([crown?.type, crown?.type, speaker?.type, undefined, undefined, undefined]);
});
