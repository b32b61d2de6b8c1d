import { APP_EVENTS, channel } from '../../../core/bus';
import { CHAT_TYPES } from '../../../core/consts';
import { privateRoomIdWith } from '../../users';
import type { SharedChatAttributes } from './attributes';

/** The entry's own room id, else the one that follows from its kind. */
export function roomIDOf({ roomID, chatType, chatId, user }: SharedChatAttributes): string | undefined {
  if (roomID || chatType === undefined || !chatId) return roomID;
  if (chatType !== CHAT_TYPES.PRIVATE) return `${chatType}-${chatId}`;
  return user ? privateRoomIdWith(user) : undefined;
}

/** Whether the chats page has this room open. */
export function isOpenRoom(roomID: string | null | undefined): boolean {
  const state = channel('chats-channel').request<{ get(name: 'activeRoomID'): unknown }>(
    APP_EVENTS.CHATS_STATE_REQUEST,
  );
  return Boolean(roomID) && state?.get('activeRoomID') === roomID;
}
