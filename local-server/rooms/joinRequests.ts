/*
 * Follows a request to join a room from its submission to its end, by cancelling, rejecting or
 * accepting. Each step first changes the stored request and the requester's chat entry, then sends
 * the room's administrators an event and leaves notices for those concerned. The order matters,
 * because the event carries the number of requests still waiting, counted at the moment of
 * sending.
 */
import { ownChat, roomChat } from '../chats/Chat';
import { CHAT_TYPE, saveEntry } from '../chats/entries';
import { found, randomId, type ServerState, USER_TYPE, type User } from '../core';
import { SERVICE_ACTION } from '../messages/content';
import { postServiceMessage } from '../messages/posting';
import { changeMembers, dropEntry, type MemberChange } from './membership';
import { isAdmin, membersOf, type Room } from './Room';

export interface JoinRequest {
  id: string;
  roomId: string;
  userId: string;
}

export const joinRequestTables = `
  CREATE TABLE joinRequests (
    id TEXT PRIMARY KEY, roomId TEXT NOT NULL REFERENCES rooms ON DELETE CASCADE, userId TEXT NOT NULL,
    UNIQUE (roomId, userId)
  );`;

/** The newest first. */
export function requestsIn(state: ServerState, roomId: string): JoinRequest[] {
  return state.store.all('SELECT * FROM joinRequests WHERE roomId = ? ORDER BY rowid DESC', roomId);
}

export function requestOf(state: ServerState, roomId: string, userId: string): JoinRequest | undefined {
  return state.store.one('SELECT * FROM joinRequests WHERE roomId = ? AND userId = ?', roomId, userId);
}

export function requesterRecord({ _id, name, userid, avatar }: User) {
  return { _id, name, login: userid, avatar };
}

/** The room shows in the user's list, closed. Tells nobody. */
function storeRequest(state: ServerState, room: Room, userId: string, lastUpdate = state.now()): string {
  // A user can have one request in a room; a second insert would break the table's UNIQUE rule, so
  // callers check with requestOf before.
  const id = randomId();
  state.store.run('INSERT INTO joinRequests VALUES (?, ?, ?)', id, room._id, userId);
  saveEntry(state, userId, roomChat(room._id), { isListed: 1, isWaiting: 1, mayRead: 0, lastUpdate });
  return id;
}

export function submitRequest(state: ServerState, room: Room, user: User): void {
  // Asking again while a request is waiting changes nothing and tells nobody.
  if (requestOf(state, room._id, user._id)) return;
  const joinRequestId = storeRequest(state, room, user._id);
  state.sendTo(user._id, 'room_new', { roomID: roomChat(room._id).roomID });
  // Comes after the storing, so the count in the event includes the new request.
  tellAdmins(state, room, 'joinRequestCreated', { joinRequestId, user: requesterRecord(user) });
  for (const adminId of adminIdsOf(state, room))
    notify(state, room, adminId, user._id, SERVICE_ACTION.requestSubmitted);
}

export function cancelRequest(state: ServerState, room: Room, { id, userId }: JoinRequest): void {
  // Deleted before the administrators are told, so their count no longer includes it. The user's
  // closed entry in the chat list goes as well.
  state.store.run('DELETE FROM joinRequests WHERE id = ?', id);
  dropEntry(state, room._id, userId);
  tellAdmins(state, room, 'joinRequestCanceled', { joinRequestId: id });
  for (const adminId of adminIdsOf(state, room)) notify(state, room, adminId, userId, SERVICE_ACTION.requestCancelled);
}

export function acceptRequests(state: ServerState, room: Room, requests: JoinRequest[]): void {
  // Those accepted come in as plain members, with status 0.
  admit(state, room, { added: requests.map(({ userId }) => ({ id: userId, status: 0 })) });
}

export function rejectRequests(state: ServerState, room: Room, requests: JoinRequest[]): void {
  // The closed entry was made for the request alone and goes with it. Accepting has no such step.
  for (const { userId } of requests) dropEntry(state, room._id, userId);
  close(state, room, requests, 'joinRequestsRejected', SERVICE_ACTION.requestRejected);
}

/** A change of members that also settles the requests of those who come in by it. */
export function admit(state: ServerState, room: Room, change: MemberChange): void {
  const addedIds = new Set(change.added?.map(({ id }) => id));
  // Somebody can be added without having asked, and then there is nothing to settle. If two come
  // in and one of them had asked, one request is closed.
  const settled = requestsIn(state, room._id).filter(({ userId }) => addedIds.has(userId));
  changeMembers(state, room, change);
  close(state, room, settled, 'joinRequestsAccepted', SERVICE_ACTION.requestAccepted);
}

function close(state: ServerState, room: Room, requests: JoinRequest[], event: string, actionType: number): void {
  // Needed because admit comes here after each change of members, also when no request was
  // waiting.
  if (requests.length === 0) return;
  for (const { id, userId } of requests) {
    state.store.run('DELETE FROM joinRequests WHERE id = ?', id);
    // The requester is both the reader and the subject of this notice.
    notify(state, room, userId, userId, actionType);
  }
  // Sent once, after the whole loop: with three waiting and two accepted, `countInRoom` is 1.
  tellAdmins(state, room, event, { joinRequestIds: requests.map(({ id }) => id) });
}

function adminIdsOf(state: ServerState, room: Room): string[] {
  // The empty list stands for no result, so flatMap filters and maps in one pass.
  return membersOf(state, room._id).flatMap(({ id, status }) => (isAdmin(status) ? id : []));
}

function tellAdmins(state: ServerState, room: Room, event: string, fields: object): void {
  // Counted afresh on each call, so callers must have stored or deleted their requests by now.
  const countInRoom = requestsIn(state, room._id).length;
  state.sendTo(adminIdsOf(state, room), event, { ...fields, roomID: roomChat(room._id).roomID, countInRoom });
}

/** A line in the reader's "Notifications", which guests don't have. */
function notify(state: ServerState, room: Room, readerId: string, requesterId: string, actionType: number): void {
  // This lets callers notify whoever is concerned without looking at the type of user first.
  if (found(state.users.get(readerId), 'User').type !== USER_TYPE.inner) return;
  const notice = { actionType, text: room.name, chatId: roomChat(room._id).roomID };
  // The line goes into the reader's own system chat, while the requester is passed as the one it
  // comes from.
  postServiceMessage(state, ownChat(CHAT_TYPE.system, readerId), requesterId, notice);
}
