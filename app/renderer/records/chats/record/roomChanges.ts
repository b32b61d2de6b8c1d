import _ from 'underscore';
import { loginUserManager } from '../../../connection/session';
import type { ChatRoom } from './attributes';

/** The fields that a room update changes, in the order in which they are announced. All listeners share the update. */
export function roomChanges(room: ChatRoom, update: ChatRoom): ChatRoom {
  const { _id, usersCount, users, link, ...others } = update;
  const { deletedUsers } = others;
  const changes: ChatRoom = {};
  if ('linkId' in update || 'link' in update) changes.link = (update.linkId !== null && link) || null;
  if (usersCount !== undefined && room.usersCount && room.usersCount !== usersCount) changes.usersCount = usersCount;
  if (Array.isArray(users) && typeof room.userStatus === 'number') {
    const ownStatus = users.find(({ id }) => id === loginUserManager.getUserId())?.status;
    if (ownStatus !== room.userStatus) changes.userStatus = ownStatus;
    changes.users = users;
  } else if (deletedUsers && room.users) {
    // Some updates tell only who has gone.
    const gone = [deletedUsers].flat();
    changes.users = room.users.filter(({ id }) => !gone.includes(id));
  }
  return { ...changes, ...others };
}

/** These are gone when a room is read without them. Any other missing field is merely unknown: some answers are shorter. */
const GONE_UNLESS_READ: ChatRoom = { link: null, guestMessageAccessForbidden: 0, mobileOnlyMessageAccess: 0 };

/** The fields whose known value has changed since the room was last read. */
export function fieldsReadAnew(earlier: ChatRoom, read: ChatRoom): string[] {
  const before: ChatRoom = _.defaults({}, earlier, GONE_UNLESS_READ);
  const after: ChatRoom = _.defaults({}, read, GONE_UNLESS_READ);
  const isKnown = (name: string) => before[name] !== undefined && after[name] !== undefined;
  return Object.keys(after).filter((name) => isKnown(name) && !_.isEqual(before[name], after[name]));
}
