import type { TypingUsersCollection } from '../../../connection/rest';
import type { MessageRecord } from '../../messages';
import type { RoleEntry, RoomLink, RoomRecord } from '../../rooms';
import type { UserFields } from '../../users';

// The server may leave out any field, and sends more than these.

export type Flag = boolean | number | null;

export interface Draft {
  message?: string;
  [field: string]: unknown;
}

/** What a user, room or favourites record tells of the chat with it. */
type HistorySummary = {
  draftMessage?: Draft | null;
  lastMessage?: ChatMessage | null;
};

export interface ChatUser extends UserFields {
  manager?: { _id?: string; name?: string } | null;
  history_docs?: HistorySummary;
  [field: string]: unknown;
}

export interface ChatRoom extends Omit<RoomRecord, 'avatar' | 'extensionNumber'> {
  /** Some lists give the path itself. */
  avatar?: RoomRecord['avatar'] | string | null;
  /** 0 once it has been removed. */
  extensionNumber?: string | number | null;
  accessByRequest?: Flag;
  companyName?: string;
  history_docs?: HistorySummary;
  [field: string]: unknown;
}

export interface ChatMessage extends MessageRecord {
  messageId?: string;
  direction?: number;
  isSending?: boolean;
  isFailed?: boolean;
  isFileUploading?: boolean;
  fileUploadProgress?: number;
  mimeType?: string;
  originalName?: string;
  name?: string;
}

/** What the records of the chat list and of the call history have in common. */
export interface SharedChatAttributes {
  /** The id of the server's entry, by which pins and join approvals name the chat. */
  _id?: string;
  /** The other user's id, the room's, or the own in the favourites chat. */
  chatId?: string;
  chatType?: number;
  roomID?: string;
  user?: ChatUser;
  userDetail?: ChatUser;
  room?: ChatRoom;
  link?: RoomLink | null;
  users?: RoleEntry[];
  userId?: string;
  isReadOnly?: number;
  isMuted?: Flag;
  isActive?: boolean;
  selected?: boolean;
  lastUpdate?: number;
  /** A room update also sets each of its fields up here. */
  [field: string]: unknown;
}

export interface ChatAttributes extends SharedChatAttributes {
  favorites?: { history_docs?: HistorySummary | null; [field: string]: unknown };
  /** With its text deciphered. */
  lastMessage?: ChatMessage | null;
  lastMessageId?: string;
  lastReadMessageId?: string | null;
  lastUpdateUser?: { _id?: string; name?: string } | null;
  lastOutgoingMessageSeenBy?: Flag;
  unreadCount?: number;
  unreadMentionsCount?: number;
  /** The time of pinning. */
  pinned?: number;
  draftMessage?: Draft | null;
  waitingForJoinApprove?: Flag;
  extensionNumber?: string | number | null;
  accessByRequest?: Flag;
  allowReactions?: Flag;
  doNotDisturb?: boolean | null;
  typingUsers?: TypingUsersCollection;
  /** Only when a fetch has found nothing: the answer's own `data`, with an empty list. */
  data?: { list?: unknown[] };
  errorMessage?: string;
}
