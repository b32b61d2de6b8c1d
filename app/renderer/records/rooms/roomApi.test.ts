/*
 * Runs the room calls against a staged server: a role change and a removal go first, and the reads
 * after them must fit the new state.
 */
import { expect, test } from 'vitest';
import { stageWithServerEachTest } from '../../testing';
import { roomApi } from '.';

const stage = stageWithServerEachTest();

test('an administrator reads a room, changes a role and removes members', async () => {
  await stage.signIn();
  const { roomId, accounts } = stage.server;
  const [, ben, ...others] = accounts;
  const leaving = others.slice(0, 2).map(({ id }) => id);

  await roomApi.roomUsersSetRoleMutation(roomId, { statusUpdates: [{ id: ben.id, status: 2 }] });
  await roomApi.roomDeleteUserMutation(roomId, leaving);

  const [removal] = await stage.server.requests('/users');
  // Each id travels as its own `ids[]` parameter, in the order given, and not as one joined
  // string.
  expect([...new URLSearchParams(removal?.search)]).toEqual(leaving.map((id) => ['ids[]', id]));
  expect((await roomApi.roomQuery(roomId)).data).toMatchObject({ name: 'Weekly sync', userCount: 10 });
  expect((await roomApi.roomUserInfoInChatQuery(roomId, ben.id)).data.role).toBe(2);
  const search = async (text: string) =>
    (await roomApi.roomUsersQuery(roomId, { params: { page: 1, size: 10, text } })).data;
  expect(await search('okafor')).toMatchObject({ list: [{ _id: ben.id, status: 2 }], total: 1 });
  // A search that finds nobody still answers with a whole page whose total is 0, not with an
  // error.
  expect(await search('nobody')).toEqual({ list: [], page: 1, size: 10, total: 0 });
});
