import { SERVICE_MESSAGE_ACTION_TYPE as ACTION } from '../kinds';
import type { ShownChange } from '../userChange';
import type { MessageUser, ServiceMessage } from '../wire/MessageRecord';

/** Those whose names a service message keeps current. Calls, requests and pins keep the names that they came with. */
export function followedPeople({ actionType = Number.NaN, userFrom, users }: ServiceMessage): MessageUser[] {
  const isAboutMembers =
    actionType <= ACTION.REMOVE_FROM_GROUP ||
    actionType === ACTION.GROUP_USER_REVOKE_AS_ADMIN ||
    actionType === ACTION.EXT_USER_CONNECTED_BY_LINK;
  if (!isAboutMembers || !userFrom) return [];
  const listsMembers = actionType === ACTION.ADD_TO_GROUP || actionType === ACTION.REMOVE_FROM_GROUP;
  return listsMembers && Array.isArray(users) ? [userFrom, ...users] : [userFrom];
}

/** A copy in which that user has their new data; the record given stays as it is. */
export function withRenamedUser(event: ServiceMessage, change: ShownChange): ServiceMessage {
  const [userFrom, ...users] = followedPeople(event).map((user) =>
    user?._id === change._id ? { ...user, ...change.user } : user,
  );
  return { ...event, ...(userFrom && { userFrom }), ...(users.length > 0 && { users }) };
}
