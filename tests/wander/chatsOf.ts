import type { LocalServer } from '../../local-server';
import { findRoom } from '../../local-server/rooms/Room';

interface OwnChat {
  /** Of its entry in the list. */
  id: string;
  name?: string;
  roomID: string;
  /** The other person, or the group. */
  chatId: string;
  unreadCount: number;
  isListed: number;
}

/** All that somebody has, as the server holds it. */
export function chatsOf({ state }: LocalServer, userId: string): OwnChat[] {
  return state.store
    .all<OwnChat>('SELECT id, roomID, chatId, unreadCount, isListed FROM entries WHERE userId = ?', userId)
    .map((chat) => ({ ...chat, name: (state.users.get(chat.chatId) ?? findRoom(state, chat.chatId))?.name }));
}
