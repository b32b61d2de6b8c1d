/*
 * Starts from the heading shared by chats of different kinds, then lays the room's own fields and
 * a few flags over it. Later keys win, so a built-in title replaces the one that headingInfo
 * found.
 */
import _ from 'underscore';
import type { ChatAttributes, ChatRoom } from '../record/attributes';
import type { ChatFacts } from '../record/ChatFacts';
import { builtInTitle } from './chatRow';
import { type HeadingInfo, headingInfo } from './headingInfo';

const ROOM_FIELDS = [
  'usersCount',
  'safeChat',
  'mobileOnlyMessageAccess',
  'guestMessageAccessForbidden',
  'allowReactions',
  'extensionNumber',
  'hideUsersWithoutAudioVideo',
] as const;

export interface ChatInfo extends HeadingInfo, Pick<ChatRoom, (typeof ROOM_FIELDS)[number]> {
  pinned: boolean;
  /** Null in a chat that is no room. */
  waitingForJoinApprove: boolean | null;
  /** Also true for every chat without a count of members. */
  singleParticipant: boolean;
}

export function chatInfo(chat: ChatFacts<ChatAttributes>): ChatInfo {
  const info = headingInfo(chat);
  const isRoom = chat.isRoomOrChannel();
  // Without a room this is an empty object: the pick then adds no keys, and a missing count is
  // read as 0 below.
  const room = (isRoom && chat.get('room')) || {};
  return {
    ...info,
    ..._.pick(room, ...ROOM_FIELDS),
    title: builtInTitle(info.chatType) ?? info.title,
    pinned: Boolean(chat.get('pinned')),
    waitingForJoinApprove: isRoom ? Boolean(chat.get('waitingForJoinApprove')) : null,
    singleParticipant: (room.usersCount ?? 0) <= 1,
  };
}
