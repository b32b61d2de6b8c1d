/*
 * Turns a chat into the flat object that its row in the list is drawn from. Plain fields, the
 * preview of the last message and the head are worked out apart and merged in chatRow, where the
 * order of the merge decides which verdict on validity stays. Bad data marks the row as invalid,
 * and a preview that throws does not take the row down with it.
 */
import { loginUserManager } from '../../../connection/session';
import { CHAT_TYPES } from '../../../core/consts';
import { localizationManager } from '../../../core/i18n';
import type { ChatAttributes, ChatUser } from '../record/attributes';
import type { ChatFacts } from '../record/ChatFacts';
import { type LastMessagePreview, lastMessagePreview } from './lastMessagePreview';

type Chat = ChatFacts<ChatAttributes>;

interface RowHead {
  title?: string;
  sip?: ChatUser['sip'];
  usersCount?: number;
}

/** What a row of the chat list shows. Only `lastMessageText` is markup. */
export type ChatRow = ReturnType<typeof plainFields> & LastMessagePreview & RowHead;

/** The name of the two chats that nobody has named. */
export function builtInTitle(chatType: number | undefined): string | undefined {
  if (chatType === CHAT_TYPES.PERSONAL) return localizationManager.get('favorites');
  return chatType === CHAT_TYPES.SYSTEM ? localizationManager.get('notification') : undefined;
}

function plainFields(chat: Chat) {
  const { lastMessage: message, lastUpdateUser: author, ...fields } = chat.attributes;
  // The first test keeps two absent ids from matching, which would make a message without an
  // author the user's own.
  const messageIsOutgoing = Boolean(author?._id) && author?._id === loginUserManager.getUserId();
  return {
    roomID: fields.roomID,
    chatType: fields.chatType,
    avatar: chat.getChatAvatar(),
    muted: Boolean(fields.isMuted),
    privateChat: chat.isPrivateChat(),
    isActive: fields.isActive,
    selected: fields.selected,
    isReadOnly: fields.isReadOnly,
    doNotDisturb: fields.doNotDisturb,
    // It waits until the user may write there again, and would hide the news for as long.
    draftMessage: chat.isReadOnlyChat() ? undefined : fields.draftMessage,
    unreadCount: fields.unreadCount,
    unreadMentionsCount: fields.unreadMentionsCount,
    lastOutgoingMessageSeenBy: fields.lastOutgoingMessageSeenBy,
    messageIsOutgoing,
    lastUpdaterId: author?._id ?? null,
    lastUpdaterName: messageIsOutgoing ? localizationManager.get('chat-model-me') : (author?.name ?? null),
    lastMessageType: message?.type ?? -1,
    lastMessageIsSending: message ? message.isSending : '',
    lastMessageIsFailed: message ? message.isFailed : '',
    lastMessageTimestamp: message ? message.created : '',
    serviceMessage: message?.serviceMessage ?? null,
    mimeType: message?.mimeType ?? null,
    originalName: message?.originalName ?? message?.name ?? null,
    senderType: message?.senderType ?? null,
    entities: message?.entities ?? [],
  };
}

/**
 * Adds isMessageNotValid only when the user or room that should give the name is missing.
 * Otherwise the key is left out, so that the merge keeps what the preview said.
 */
function head(chat: Chat): RowHead & { isMessageNotValid?: true } {
  const { user, room, chatType } = chat.attributes;
  if (chat.isPrivateChat()) return user ? { title: user.name, sip: user.sip } : { isMessageNotValid: true };
  if (!chat.isRoomOrChannel()) return { title: builtInTitle(chatType) };
  if (!room) return { isMessageNotValid: true };
  return { title: room.name, usersCount: room.usersCount };
}

/**
 * A malformed event, such as one whose users are no array, may throw while it is put into words. A
 * chat without a last message is previewed as an empty object, which gives an empty but valid row.
 */
function preview(chat: Chat): LastMessagePreview {
  try {
    return lastMessagePreview(chat.get('lastMessage') ?? {}, chat.isReadOnlyChatWithout());
  } catch {
    // The row says so itself, and keeps its name.
    return { lastMessageText: '', attachmentType: null, isMessageNotValid: true };
  }
}

export function chatRow(chat: Chat): ChatRow {
  // The head must come last: its isMessageNotValid has to win over a preview that found the
  // message itself in order.
  return { ...plainFields(chat), ...preview(chat), ...head(chat) };
}
