import { forbidden, found, type ServerState, USER_TYPE, type User } from '../core';
import { findRoom, isAdmin, roleOf, shareRoom } from '../rooms/Room';
import { CHAT_TYPE, findEntry } from './entries';

/** A chat as one user sees it. */
export interface Chat {
  roomID: string;
  chatType: number;
  /** The other user's id, the room's, or the user's own. */
  chatId: string;
}

export function roomChat(roomId: string): Chat {
  return { roomID: `${CHAT_TYPE.room}-${roomId}`, chatType: CHAT_TYPE.room, chatId: roomId };
}

export function ownChat(chatType: typeof CHAT_TYPE.favorites | typeof CHAT_TYPE.system, userId: string): Chat {
  return { roomID: `${chatType}-${userId}`, chatType, chatId: userId };
}

export function privateChat(me: User, other: User): Chat {
  if (me._id === other._id) return ownChat(CHAT_TYPE.favorites, me._id);
  const ids = me.created < other.created ? [me._id, other._id] : [other._id, me._id];
  return { roomID: [CHAT_TYPE.private, ...ids].join('-'), chatType: CHAT_TYPE.private, chatId: other._id };
}

/**
 * A chat in which the user has a place. Before any message inner users have one with everybody, and guests with the
 * inner members of their rooms, where the client offers to write to them.
 */
export function chatOf(state: ServerState, me: User, roomID: string): Chat {
  const entry = findEntry(state, me._id, roomID);
  if (entry) return entry;
  const otherId = roomID
    .split('-')
    .slice(1)
    .find((id) => id !== me._id);
  const other = state.users.get(otherId ?? me._id);
  const isReachable = other?.type === USER_TYPE.inner && shareRoom(state, me._id, other._id);
  const chat = other && (me.type === USER_TYPE.inner || isReachable) && privateChat(me, other);
  if (!chat || chat.roomID !== roomID) throw forbidden('Not a member');
  return chat;
}

export function readableChat(state: ServerState, me: User, roomID: string): Chat {
  if (findEntry(state, me._id, roomID)?.mayRead === 0) throw forbidden('The messages of this chat are closed');
  return chatOf(state, me, roomID);
}

export function writableChat(state: ServerState, me: User, roomID: string): Chat {
  const chat = readableChat(state, me, roomID);
  const isChannel = chat.chatType === CHAT_TYPE.room && found(findRoom(state, chat.chatId), 'Room').readOnly;
  if (chat.chatType === CHAT_TYPE.system || (isChannel && !administers(state, me, chat))) {
    throw forbidden('This chat is read-only');
  }
  return chat;
}

export function administers(state: ServerState, me: User, { chatType, chatId }: Chat): boolean {
  return chatType === CHAT_TYPE.room && isAdmin(roleOf(state, chatId, me._id));
}
