import { CHAT_TYPES } from '../../../core/consts';
import { privateRoomIdWith } from '../../users';
import type { SharedChatAttributes } from './attributes';

/** The entry's own room id, else the one that follows from its kind. */
export function roomIDOf({ roomID, chatType, chatId, user }: SharedChatAttributes): string | undefined {
  if (roomID || chatType === undefined || !chatId) return roomID;
  if (chatType !== CHAT_TYPES.PRIVATE) return `${chatType}-${chatId}`;
  return user ? privateRoomIdWith(user) : undefined;
}
