/*
 * Reduces a chat to a small object with ids, kind and, depending on the kind, a few facts about
 * the room or the user. Fields outside the list do not get through.
 */
import _ from 'underscore';
import { CHAT_TYPES } from '../../../core/consts';
import type { ChatAttributes, ChatRoom } from '../record/attributes';
import type { ChatFacts } from '../record/ChatFacts';

const ROOM_FIELDS = [
  'readOnly',
  'hasGuests',
  'guestMessageAccessForbidden',
  'safeChat',
  'mobileOnlyMessageAccess',
  'allowReactions',
  'showHandRaisedUsersToAll',
  'showCallStatisticsAdminsOnly',
] as const;

/** The little that component screens know of a chat. */
export interface ComponentChat extends Pick<ChatAttributes, 'chatId' | 'roomID' | 'chatType'> {
  room?: Pick<ChatRoom, (typeof ROOM_FIELDS)[number] | 'userStatus'>;
  user?: { name?: string };
}

/**
 * Spreading false adds nothing, so other kinds have neither key. A room chat whose room is missing
 * still gets a room object, holding just the user's role.
 */
export function componentChat(chat: ChatFacts<ChatAttributes>): ComponentChat {
  const { chatId, roomID, chatType, room = {}, user } = chat.attributes;
  return {
    chatId,
    roomID,
    chatType,
    ...(chatType === CHAT_TYPES.ROOM && { room: { ..._.pick(room, ...ROOM_FIELDS), userStatus: chat.getOwnRole() } }),
    ...(chatType === CHAT_TYPES.PRIVATE && { user: { name: user?.name } }),
  };
}
