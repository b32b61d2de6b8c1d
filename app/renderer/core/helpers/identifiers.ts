import { CHAT_TYPES, MESSAGE_ID_LENGTH } from '../consts';
import { getSession } from './session';

interface CreatedUser {
  _id: string;
  created: number;
}

/** Both sides must arrive at the same id, so the user who was created earlier comes first. */
export function formPrivateRoomID(one: CreatedUser, other: CreatedUser): string {
  if (one._id === other._id) return `${CHAT_TYPES.PERSONAL}-${one._id}`;
  const [first, second] = one.created < other.created ? [one, other] : [other, one];
  return `${CHAT_TYPES.PRIVATE}-${first._id}-${second._id}`;
}

function isRoomType(chatType: number): boolean {
  return chatType === CHAT_TYPES.ROOM || chatType === CHAT_TYPES.CHANNEL;
}

export function getFormattedChatType(chatType: number, id: string): string | null {
  return isRoomType(chatType) ? `${chatType}-${id}` : null;
}

export function getChatTypeFromRoomID(roomID: string | null | undefined): string | undefined {
  return roomID?.[0];
}

/** The room's own id, or for a private chat the id of the other user. */
export function getChatIdFromRoomID(
  roomID: string | null | undefined,
  ownId?: string | null,
): string | null | undefined {
  // The channel type is negative: a hyphen in the first place is its sign.
  const [type, first, second] = roomID?.split(/(?<!^)-/) ?? [];
  if (first === undefined) return undefined;
  if (Number(type) === CHAT_TYPES.PRIVATE) return first === ownId ? second : first;
  return isRoomType(Number(type)) ? first : null;
}

/** The timestamp is in seconds. */
export function destructMessageId(messageId: unknown): { timestamp: number } | undefined {
  if (typeof messageId !== 'string' || messageId.length !== MESSAGE_ID_LENGTH) return undefined;
  const digits = messageId.slice(0, 8);
  return /^[\da-f]+$/i.test(digits) ? { timestamp: Number.parseInt(digits, 16) } : undefined;
}

export function isFirstMessageIdNewer(firstId: string, secondId: string): boolean {
  const first = destructMessageId(firstId);
  const second = destructMessageId(secondId);
  return first && second ? first.timestamp > second.timestamp : firstId > secondId;
}

export function getCurrentUser() {
  const session = getSession();
  return { _id: session.getUserId(), type: session.getUserType() };
}
