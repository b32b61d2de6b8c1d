/*
 * Lists the members of a room, adds, changes and removes them, and lets a member leave. Reading
 * goes through ownRoom and editing through administeredRoom, so the right is settled before
 * anything changes. The general edit hands its change to admit, while the narrower routes call
 * changeMembers directly, which refuses to leave inner users in a room without an administrator.
 */
import { z } from 'zod';
import { found, Id, IdList, limitsOf, ok, paging, signedIn, USER_TYPE, WholeNumber } from '../core';
import { admit } from './joinRequests';
import { changeMembers } from './membership';
import { PhoneSchema, phoneUser, phoneUserId } from './phones';
import { administeredRoom, countMembers, isAdmin, membersOf, ownRoom, ROLE, roleOf, roomRecord } from './Room';
import { deleteRoom } from './roomChanges';

/**
 * The status is a set of bits. A creator bit sent by a client has no effect, since allowedRoles
 * replaces it with the one the member already has.
 */
const MemberSchema = z.object({ id: Id, status: z.int().min(0).max(7).default(0) });

/**
 * An object with a phone is taken as a phone and any other must have an id. Parsing strips unknown
 * keys, so the presence of "phone" later tells the two apart.
 */
const MemberChangeSchema = z.object({
  new: z.array(z.union([PhoneSchema, MemberSchema])).default([]),
  update: z.array(MemberSchema).default([]),
  /** User ids and phone numbers. */
  delete: z.array(Id).default([]),
  disableSocketNotifications: z.boolean().optional(),
});

const MemberQuerySchema = z.object({
  ...paging(10),
  text: z.string().toLowerCase().default(''),
  excludeIds: IdList,
  type: WholeNumber.optional(),
});

export const memberRoutes = [
  signedIn('GET /api/v2/room/:roomId/users', { query: MemberQuerySchema }, ({ state, params, query, me }) => {
    const { _id } = ownRoom(state, params.roomId, me._id);
    const { page, size } = query;
    // The list and the total share this condition, so the total counts the matches on all pages.
    // Without a type, coalesce compares the column with itself and the filter drops out.
    const where = `JOIN members ON userId = id WHERE roomId = ? AND instr(sortName, ?) AND type = coalesce(?, type)
      AND users.id NOT IN (SELECT value FROM json_each(?))`;
    const values = [_id, query.text, query.type, JSON.stringify(query.excludeIds)];
    // Ordering by rowid keeps the pages from overlapping while the members stay the same.
    const list = state.users
      .select(`${where} ORDER BY members.rowid LIMIT ? OFFSET ?`, ...values, ...limitsOf(page, size))
      .map((user) => ({ ...user, status: roleOf(state, _id, user._id) }));
    return ok({ list, page, size, total: state.store.value(`SELECT count(*) FROM users ${where}`, ...values) });
  }),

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

  signedIn('POST /api/v2/room/:roomId', { body: MemberChangeSchema }, ({ state, params, body, me }) => {
    const room = administeredRoom(state, params.roomId, me._id);
    // A phone number seen for the first time gets its user here. An entry to delete may be an id
    // or a number, so both readings are passed on.
    admit(state, room, {
      added: body.new.map((given) => ('phone' in given ? { id: phoneUser(state, given)._id, status: 0 } : given)),
      changed: body.update,
      removedIds: body.delete.flatMap((given) => [given, phoneUserId(given)]),
      byId: me._id,
      isQuiet: body.disableSocketNotifications,
    });
    return ok({ room: roomRecord(state, room, me._id) });
  }),

  signedIn(
    'POST /api/v2/room/:roomId/users/setRoles',
    { body: z.object({ statusUpdates: z.array(MemberSchema) }) },
    ({ state, params, body, me }) => {
      // An id that is not a member makes changeMembers refuse the whole call, while a status equal
      // to the present one is skipped.
      changeMembers(state, administeredRoom(state, params.roomId, me._id), {
        changed: body.statusUpdates,
        byId: me._id,
      });
      return ok();
    },
  ),

  signedIn(
    'DELETE /api/v2/room/:roomId/users',
    { query: z.object({ 'ids[]': IdList }) },
    ({ state, params, query, me }) => {
      // Ids that are not in the room, and repeated ones, are passed over.
      changeMembers(state, administeredRoom(state, params.roomId, me._id), {
        removedIds: query['ids[]'],
        byId: me._id,
      });
      return ok();
    },
  ),

  signedIn(
    'POST /api/v2/room/:roomId/leave',
    { body: z.object({ newAdminIds: z.array(Id).default([]) }) },
    ({ state, params, body: { newAdminIds }, me }) => {
      // Naming successors takes administrator rights, while merely leaving does not.
      const room = (newAdminIds.length > 0 ? administeredRoom : ownRoom)(state, params.roomId, me._id);
      // The admin bit is added to what the member has, so a creator with 1 gets 3.
      const changed = newAdminIds.map((id) => ({ id, status: (roleOf(state, room._id, id) ?? 0) | ROLE.admin }));
      // Promotion and departure form one change because the check for an administrator looks at
      // the result. Without byId the service message says that the person left, not that they were
      // removed.
      changeMembers(state, room, { changed, removedIds: [me._id] });
      // Guests and phones cannot administer a room.
      if (countMembers(state, room._id, USER_TYPE.inner) === 0) deleteRoom(state, room);
      return ok();
    },
  ),
];
