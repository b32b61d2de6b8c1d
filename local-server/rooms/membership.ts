import { followRoom } from '../calls/followRoom';
import { roomChat } from '../chats/Chat';
import { recount, sendCounters } from '../chats/counters';
import { findEntry, saveEntry } from '../chats/entries';
import { found, invalid, type ServerState, USER_TYPE } from '../core';
import { SERVICE_ACTION } from '../messages/content';
import { newestMessageId } from '../messages/Message';
import { postServiceMessage } from '../messages/posting';
import { countMembers, hasGuests, isAdmin, type Member, membersOf, ROLE, type Room, roleOf, saveMember } from './Room';

export interface MemberChange {
  added?: Member[];
  changed?: Member[];
  removedIds?: string[];
  /** Who added and removed. Without one they came by the link, or left, by themselves. */
  byId?: string;
  /** Nobody is told, apart from those who come or go. */
  isQuiet?: boolean;
}

/** Makes a member and gives them their entry, in which what was said before counts as read. Tells nobody. */
export function seatMember(state: ServerState, room: Room, member: Member, lastUpdate = state.now()): void {
  const chat = roomChat(room._id);
  const newest = newestMessageId(state, chat.roomID);
  saveMember(state, room._id, member);
  saveEntry(state, member.id, chat, {
    isListed: 1,
    isWaiting: 0,
    mayRead: mayRead(state, room, member.id),
    lastReadId: newest,
    joinedAfterId: newest,
    lastUpdate,
  });
}

/** Brings the entries in line with the room's switches. */
export function renewAccess(state: ServerState, room: Room): void {
  const chat = roomChat(room._id);
  const ids = membersOf(state, room._id).map(({ id }) => id);
  for (const id of ids) saveEntry(state, id, chat, { mayRead: mayRead(state, room, id) });
  recount(state, chat.roomID);
  sendCounters(state, ids);
}

/** Takes the room out of the user's list. */
export function dropEntry(state: ServerState, roomId: string, userId: string): void {
  const { roomID } = roomChat(roomId);
  state.store.run('DELETE FROM entries WHERE roomID = ? AND userId = ?', roomID, userId);
  state.sendTo(userId, 'room_deleted', { roomID, _id: roomId });
  sendCounters(state, [userId]);
}

/** Changes the members and tells everybody. The caller has checked the right to it. */
export function changeMembers(state: ServerState, room: Room, change: MemberChange): void {
  const hadGuests = hasGuests(state, room._id);
  const before = new Map(membersOf(state, room._id).map(({ id, status }) => [id, status]));
  const removedIds = [...new Set(change.removedIds)].filter((id) => before.has(id));
  const added = allowedRoles(state, room, change.added).filter(({ id }) => !before.has(id));
  const changed = allowedRoles(state, room, change.changed).filter(
    ({ id, status }) => status !== found(before.get(id), 'Member') && !removedIds.includes(id),
  );
  if (added.length + changed.length + removedIds.length === 0) return;

  for (const member of changed) saveMember(state, room._id, member);
  for (const member of added) welcome(state, room, member);
  for (const id of removedIds) {
    state.store.run('DELETE FROM members WHERE roomId = ? AND userId = ?', room._id, id);
    dropEntry(state, room._id, id);
  }
  followRoom(state, room);
  const users = membersOf(state, room._id);
  if (countMembers(state, room._id, USER_TYPE.inner) > 0 && !users.some(({ status }) => isAdmin(status))) {
    throw invalid('A room needs an administrator');
  }
  if (change.isQuiet) return;

  const ids = users.map(({ id }) => id);
  const about = { _id: room._id, roomID: roomChat(room._id).roomID, usersCount: users.length };
  state.sendTo(ids, 'room_updated', { ...about, users, deletedUsers: removedIds });
  state.sendTo(ids, 'room_users_changed', {
    ...about,
    newUsers: added,
    changedUsers: changed,
    deletedUserIds: removedIds,
  });
  if (hadGuests !== hasGuests(state, room._id)) {
    state.sendTo(ids, 'guests_detected', { roomID: about.roomID, hasGuests: !hadGuests });
  }
  const promoted = changed.filter(({ id, status }) => isAdmin(status) !== isAdmin(before.get(id)));
  writeServiceMessages(state, room, { added, changed: promoted, removedIds, byId: change.byId });
}

/** Every client of this server is a desktop one, so nobody reads a room that is for mobile clients. */
function mayRead(state: ServerState, room: Room, userId: string): 0 | 1 {
  const isShutOut = room.guestMessageAccessForbidden && state.users.get(userId)?.type !== USER_TYPE.inner;
  return room.mobileOnlyMessageAccess || isShutOut ? 0 : 1;
}

/** One entry a person. The creator's bit is neither given nor taken. */
export function allowedRoles(state: ServerState, room: Room, members: Member[] = []): Member[] {
  return [...new Map(members.map((member) => [member.id, member])).values()].map(({ id, status }) => {
    const { type } = found(state.users.get(id), 'User');
    if (isAdmin(status) && type !== USER_TYPE.inner) throw invalid('Only inner users can be administrators');
    return { id, status: (status & ~ROLE.creator) | ((roleOf(state, room._id, id) ?? 0) & ROLE.creator) };
  });
}

function welcome(state: ServerState, room: Room, member: Member): void {
  const { roomID } = roomChat(room._id);
  const waiting = findEntry(state, member.id, roomID);
  seatMember(state, room, member);
  if (!waiting) return void state.sendTo(member.id, 'added_to_chat', { roomID });
  state.sendTo(member.id, 'chatHistoryUpdated', { chatId: waiting.id, waitingForJoinApprove: false });
  // Its link was kept from them, and they were told of no change.
  state.sendTo(member.id, 'room_updated', { ...room, roomID, linkId: room.link?.url ?? null });
}

function writeServiceMessages(
  state: ServerState,
  room: Room,
  { added = [], changed = [], removedIds = [], byId }: MemberChange,
) {
  const write = (userId: string, actionType: number, ids: string[] = []) =>
    postServiceMessage(state, roomChat(room._id), userId, {
      actionType,
      text: room.name,
      users: ids.map((_id) => ({ _id })),
    });
  const addedIds = added.map(({ id }) => id);
  if (addedIds[0]) write(byId ?? addedIds[0], byId ? SERVICE_ACTION.added : SERVICE_ACTION.joinedByLink, addedIds);
  for (const { id, status } of changed)
    write(id, isAdmin(status) ? SERVICE_ACTION.madeAdmin : SERVICE_ACTION.adminRevoked);
  if (byId && removedIds.length > 0) write(byId, SERVICE_ACTION.removed, removedIds);
  if (!byId) for (const id of removedIds) write(id, SERVICE_ACTION.left);
}
