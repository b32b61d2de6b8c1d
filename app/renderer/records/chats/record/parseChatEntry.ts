import { loginUserManager } from '../../../connection/session';
import { decryptText } from '../../../core/cipher';
import { CHAT_TYPES, MESSAGE_TYPE, MIN_SERVER_VERSION } from '../../../core/consts';
import { compareAvailabilityFeatures } from '../../../core/helpers';
import { log } from '../../../core/logging';
import type { ChatAttributes, ChatMessage, ChatRoom } from './attributes';

/** The server leaves these out when they no longer hold, so an entry must also clear what the record has of them. */
const GONE_UNLESS_SENT: ChatAttributes = {
  pinned: undefined,
  lastMessage: undefined,
  lastMessageId: undefined,
  lastUpdateUser: undefined,
  waitingForJoinApprove: undefined,
  isReadOnly: undefined,
  allowReactions: undefined,
  accessByRequest: undefined,
  data: undefined,
};

/** Measured: half of what a page of the list cost went into texts of rows that nobody had scrolled to. */
function decipherAtFirstReading(message: ChatMessage, enciphered: string): ChatMessage {
  const keep = (value: unknown) => Object.defineProperty(message, 'message', { value, writable: true });
  return Object.defineProperty(message, 'message', {
    configurable: true,
    enumerable: true,
    get: () => keep(decryptText(enciphered)).message,
    set: keep,
  });
}

/** A message as a chat keeps its last one: deciphered, and with what a row shows of its file at the top. */
export function toLastMessage(message: ChatMessage): ChatMessage {
  const { type, file, nerloDocument } = message;
  const last: ChatMessage = {
    ...message,
    messageId: message.messageId ?? message._id,
    ...(type === MESSAGE_TYPE.FILE &&
      file?.file && { originalName: file.file.originalName, mimeType: file.file.mimeType }),
    ...(type === MESSAGE_TYPE.NERLODOCUMENT && nerloDocument && { originalName: nerloDocument.name }),
  };
  return typeof message.message === 'string' ? decipherAtFirstReading(last, message.message) : last;
}

function withOwnRole(room: ChatRoom): ChatRoom {
  const own = room.userStatus ? undefined : room.users?.find(({ id }) => id === loginUserManager.getUserId());
  return own ? { ...room, userStatus: own.status } : room;
}

function canBeShown({ user, room, group, favorites, chatType }: ChatAttributes): boolean {
  if (user || room || group || favorites) return true;
  return chatType === CHAT_TYPES.SYSTEM && compareAvailabilityFeatures(MIN_SERVER_VERSION.ACCESS_BY_REQUEST);
}

/** The attributes that a server's entry stands for. The entry itself is left as it is. */
export function parseChatEntry(entry: ChatAttributes): ChatAttributes {
  if (!canBeShown(entry)) {
    log.error(
      'An error occurred while trying to display the chat. Please check if the chat history object has a room, group, favorites or user property!',
    );
    return entry;
  }
  const { chatType, user, room, lastMessage } = entry;
  const isPrivate = chatType === CHAT_TYPES.PRIVATE;
  return {
    ...GONE_UNLESS_SENT,
    ...entry,
    doNotDisturb: isPrivate && user ? user.doNotDisturb : null,
    link: entry.link ?? room?.link,
    ...(lastMessage && { lastMessage: toLastMessage(lastMessage) }),
    ...(isPrivate && { extensionNumber: user ? user.extensionNumber : null }),
    ...(chatType === CHAT_TYPES.ROOM && { extensionNumber: room ? room.extensionNumber : null }),
    ...(chatType === CHAT_TYPES.ROOM && room && { room: withOwnRole(room) }),
  };
}
