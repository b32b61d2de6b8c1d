import { z } from 'zod';
import { found, Id, IdList, limitsOf, ok, paging, signedIn, USER_TYPE } from '../core';
import { administeredRoom, countMembers, isAdmin, membersOf, ownRoom, roleOf, roomRecord, saveMember } from './Room';

const RoleChangeSchema = z.object({ statusUpdates: z.array(z.object({ id: Id, status: z.int().min(0).max(7) })) });

export const roomRoutes = [
  signedIn('GET /api/v2/room/:roomId', ({ state, params, me }) => {
    const record = roomRecord(state, ownRoom(state, params.roomId, me._id), me._id);
    // Two kinds of readers: one looks at the top level, the other under "room".
    return ok({ ...record, room: record });
  }),

  signedIn(
    'GET /api/v2/room/:roomId/users',
    { query: z.object({ ...paging(10), text: z.string().toLowerCase().default('') }) },
    ({ state, params, query: { page, size, text }, me }) => {
      const { _id } = ownRoom(state, params.roomId, me._id);
      const where = 'JOIN members ON userId = id WHERE roomId = ? AND instr(sortName, ?)';
      const list = state.users
        .select(`${where} ORDER BY members.rowid LIMIT ? OFFSET ?`, _id, text, ...limitsOf(page, size))
        .map((user) => ({ ...user, status: roleOf(state, _id, user._id) }));
      return ok({ list, page, size, total: state.store.value(`SELECT count(*) FROM users ${where}`, _id, text) });
    },
  ),

  signedIn('GET /api/v2/room/:roomId/user/:userId', ({ state, params, me }) => {
    const { _id } = ownRoom(state, params.roomId, me._id);
    const role = found(roleOf(state, _id, params.userId), 'Member');
    return ok({
      role,
      isAdmin: isAdmin(role),
      adminCount: membersOf(state, _id).filter(({ status }) => isAdmin(status)).length,
      internalUsersCount: countMembers(state, _id, USER_TYPE.inner),
    });
  }),

  signedIn('POST /api/v2/room/:roomId/users/setRoles', { body: RoleChangeSchema }, ({ state, params, body, me }) => {
    const { _id } = administeredRoom(state, params.roomId, me._id);
    for (const member of body.statusUpdates) {
      found(roleOf(state, _id, member.id), 'Member');
      saveMember(state, _id, member);
    }
    return ok();
  }),

  signedIn(
    'DELETE /api/v2/room/:roomId/users',
    { query: z.object({ 'ids[]': IdList }) },
    ({ state, params, query, me }) => {
      const { _id } = administeredRoom(state, params.roomId, me._id);
      for (const id of query['ids[]']) state.store.run('DELETE FROM members WHERE roomId = ? AND userId = ?', _id, id);
      return ok();
    },
  ),
];
