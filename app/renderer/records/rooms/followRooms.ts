/*
 * Carries room events from the socket to the registered member lists, request lists and request
 * counts, and marks cached roles as out of date. `followRooms` starts it; the function it returns
 * stops the routing and then empties the three indexes.
 */
import { queryClient } from '../../connection/query';
import { APP_EVENTS, channel } from '../../core/bus';
import { getChatIdFromRoomID } from '../../core/helpers';
import { route } from '../living';
import { livingMemberLists } from './members/RoomUsersCollection';
import { roomUserRoleQueries } from './members/roomUserRoleQueries';
import type { RoomRecord } from './records';
import { livingRequestCounts } from './requests/AccessRequestCountModel';
import type { AccessRequestEvent } from './requests/AccessRequestModel';
import { livingRequestLists } from './requests/AccessRequestsCollection';

function takeRoles({ _id, roomID, users }: Pick<RoomRecord, '_id' | 'roomID' | 'users'>): void {
  if (!Array.isArray(users)) return;
  // Member lists are filed under the room's own id, so '3-here' has to become 'here'. `_id` serves
  // only when the helper yields null or undefined.
  const roomId = getChatIdFromRoomID(roomID) ?? _id;
  livingMemberLists.tell(roomId, (members) => members.takeRoles(users));
  void queryClient.invalidateQueries({ queryKey: [roomUserRoleQueries.baseKey, roomId] });
}

function takeCount({ roomID, countInRoom: count }: AccessRequestEvent): void {
  // A count of 0 is taken too; an event without a number leaves the counter alone.
  if (typeof count === 'number') livingRequestCounts.tell(roomID, (counter) => counter.takeAnnouncedCount(count));
}

function addRequest(event: AccessRequestEvent): void {
  livingRequestLists.tell(event.roomID, (requests) => requests.takeNewRequest(event));
  takeCount(event);
}

function dropRequests(event: AccessRequestEvent): void {
  // An event may carry several ids, one, or both forms. With only `joinRequestId: 'a'`, the
  // undefined list is filtered out and ['a'] remains.
  const ids = [event.joinRequestIds, event.joinRequestId].flat().filter((id) => typeof id === 'string');
  livingRequestLists.tell(event.roomID, (requests) => requests.removeModelsWithSelection(ids));
  takeCount(event);
}

export function followRooms(): () => void {
  const stop = route(channel('socket-channel'), {
    [APP_EVENTS.UPDATE_CHAT]: takeRoles,
    [APP_EVENTS.NEW_GROUP_ACCESS_REQUEST]: addRequest,
    [APP_EVENTS.CANCELED_GROUP_ACCESS_REQUEST]: dropRequests,
    [APP_EVENTS.JOIN_REQUESTS_ACCEPTED]: dropRequests,
    [APP_EVENTS.JOIN_REQUESTS_REJECTED]: dropRequests,
  });
  return () => {
    stop();
    for (const index of [livingMemberLists, livingRequestCounts, livingRequestLists]) index.clear();
  };
}
