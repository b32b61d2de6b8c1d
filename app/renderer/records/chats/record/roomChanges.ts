import { loginUserManager } from '../../../connection/session';
import type { ChatRoom } from './attributes';

/** The fields that a room update changes, in the order in which they are announced. All listeners share the update. */
export function roomChanges(room: ChatRoom, update: ChatRoom): ChatRoom {
  const { _id, usersCount, users, link, ...others } = update;
  const changes: ChatRoom = {};
  if ('linkId' in update || 'link' in update) changes.link = (update.linkId !== null && link) || null;
  if (usersCount !== undefined && room.usersCount && room.usersCount !== usersCount) changes.usersCount = usersCount;
  if (Array.isArray(users) && typeof room.userStatus === 'number') {
    const ownStatus = users.find(({ id }) => id === loginUserManager.getUserId())?.status;
    if (ownStatus !== room.userStatus) changes.userStatus = ownStatus;
    changes.users = users;
  }
  return { ...changes, ...others };
}
