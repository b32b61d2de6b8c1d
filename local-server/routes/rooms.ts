/*
 * Serves a room's record, its member list and the changes an administrator may make. Handlers get
 * their room through ownRoom or administeredRoom, which refuse with an error before anything is
 * read or changed. A member's role is a set of bits kept in the room's own user list, while names
 * and types come from the directory. The links routes share roomRecord.
 */
import { z } from 'zod';
import { CODE } from '../codes';
import { found, ok, Refusal } from '../http/answers';
import { type Call, pageOf, signedIn } from '../http/routing';
import { organization } from '../organization/Directory';
import { avatarNamed, GUEST, INNER_USER, ROLE, type Room, type User } from '../organization/records';
import type { ServerState } from '../ServerState';

/**
 * From 0 to 7 is any mix of the three lowest bits. One bad entry refuses the whole request, so
 * roles are never half changed.
 */
const RoleChangeSchema = z.object({
  statusUpdates: z.array(z.object({ id: z.string(), status: z.int().min(0).max(7) })),
});

export const roomRoutes = [
  signedIn('GET /api/v2/room/:id', (call) => {
    const record = roomRecord(call.state, ownRoom(call), call.me);
    // Two kinds of readers: one looks at the top level, the other under "room".
    return ok({ ...record, room: record });
  }),

  signedIn('GET /api/v2/room/:id/users', (call) => {
    // Without a text the filter looks for an empty string, which every name contains, so all
    // members are listed.
    const text = call.query.get('text')?.toLowerCase() ?? '';
    const members = membersOf(call.state, ownRoom(call)).filter(({ name }) => name.toLowerCase().includes(text));
    // A missing, zero or non-numeric page becomes 1, and size likewise 10. The total counts
    // matches before paging.
    const page = Number(call.query.get('page')) || 1;
    const size = Number(call.query.get('size')) || 10;
    return ok({ list: pageOf(members, page, size), page, size, total: members.length });
  }),

  signedIn('GET /api/v2/room/:id/user/:userId', (call) => {
    const members = membersOf(call.state, ownRoom(call));
    const { status } = found(
      members.find(({ _id }) => _id === call.params.userId),
      'Member',
    );
    return ok({
      role: status,
      isAdmin: isAdmin(status),
      adminCount: members.filter((member) => isAdmin(member.status)).length,
      internalUsersCount: members.filter(({ type }) => type === INNER_USER).length,
    });
  }),

  signedIn('POST /api/v2/room/:id/users/setRoles', (call) => {
    const room = administeredRoom(call);
    const change = RoleChangeSchema.safeParse(call.body);
    if (!change.success) throw new Refusal(400, CODE.invalidInput, 'Invalid roles');
    // Members not named keep their entry, and ids from outside the room are ignored, so nobody
    // joins this way. If an id comes twice, the first update counts.
    room.users = room.users.map((member) => change.data.statusUpdates.find(({ id }) => id === member.id) ?? member);
    return ok();
  }),

  signedIn('DELETE /api/v2/room/:id/users', (call) => {
    const room = administeredRoom(call);
    room.users = room.users.filter(({ id }) => !call.query.getAll('ids[]').includes(id));
    return ok();
  }),
];

/**
 * The room's own fields are spread first, so the ones below win: link and linkId are null whatever
 * the room holds. An outsider gets userStatus 0, the same as a plain member.
 */
export function roomRecord(state: ServerState, room: Room, me: User) {
  return {
    ...room,
    roomID: `3-${room._id}`,
    avatar: avatarNamed('default'),
    modified: room.created,
    organizationId: organization.organizationId,
    readOnly: 0,
    supportedCallTypes: ['regular_call'],
    link: null,
    linkId: null,
    extensionNumber: null,
    usersCount: room.users.length,
    userCount: room.users.length,
    userStatus: roleOf(room, me) ?? 0,
    hasGuests: membersOf(state, room).some(({ type }) => type === GUEST),
    safeChat: 0,
    mobileOnlyMessageAccess: 0,
    guestMessageAccessForbidden: 0,
    showHandRaisedUsersToAll: 1,
    showCallStatisticsAdminsOnly: 0,
    allowReactions: 1,
    hideUsersWithoutAudioVideo: 0,
  };
}

export function roleOf(room: Room, user: User): number | undefined {
  return room.users.find(({ id }) => id === user._id)?.status;
}

function membersOf(state: ServerState, room: Room) {
  // Status is laid over the user's fields last, so it is the role in this room.
  return room.users.map(({ id, status }) => ({ ...found(state.directory.user(id), 'Member'), status }));
}

function isAdmin(status: number): boolean {
  return (status & (ROLE.creator | ROLE.admin)) !== 0;
}

function ownRoom({ state, params, me }: Call & { me: User }): Room {
  const room = found(state.directory.room(params.id), 'Room');
  // Compared with undefined because a plain member's role is 0, which is falsy too.
  if (roleOf(room, me) === undefined) throw new Refusal(403, CODE.forbidden, 'Not a member');
  return room;
}

function administeredRoom(call: Call & { me: User }): Room {
  const room = ownRoom(call);
  // ownRoom has already turned outsiders away, so they are told "Not a member" and not this.
  if (!isAdmin(roleOf(room, call.me) ?? 0)) throw new Refusal(403, CODE.forbidden, 'Not an administrator');
  return room;
}
