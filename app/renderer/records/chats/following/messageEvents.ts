import _ from 'underscore';
import { loginUserManager } from '../../../connection/session';
import { decryptText } from '../../../core/cipher';
import { MESSAGE_DIRECTION, MESSAGE_SENDER_TYPE, MESSAGE_TYPE } from '../../../core/consts';
import { destructMessageId, isFirstMessageIdNewer } from '../../../core/helpers';
import { type Deletion, deletedId, isLocalCopy, isOwnReading, type ReadNotice } from '../../messages';
import type { DraftNotice } from '../events';
import type { ChatAttributes, ChatMessage } from '../record/attributes';
import type { ChatModel } from '../record/ChatModel';
import { recountMentions, refreshChat } from './refreshChat';

const NOT_FROM_THE_FIELD: unknown[] = [MESSAGE_TYPE.LOCATION, MESSAGE_TYPE.STICKER, MESSAGE_TYPE.SERVICE];
const EDITABLE: unknown[] = [MESSAGE_TYPE.TEXT, MESSAGE_TYPE.FILE, MESSAGE_TYPE.NERLODOCUMENT];

/** The local ids of this page's messages. Each is older than those that were written here after it. */
const writtenHere = new Set<unknown>();

export const isWrittenHere = ({ localID }: Pick<ChatMessage, 'localID'>) => writtenHere.has(localID);

function raisedCounters(chat: ChatModel, message: ChatMessage): ChatAttributes {
  const isNamed = message.mentionedUserId === loginUserManager.getUserId();
  // A mention by an entity and one by `mentionedUserId` count apart, also within one message.
  const mentions = message.serviceMessage ? 0 : Number(chat.isMentionedIn(message)) + Number(isNamed);
  return {
    unreadCount: (chat.get('unreadCount') ?? 0) + 1,
    ...(mentions > 0 && { unreadMentionsCount: (chat.get('unreadMentionsCount') ?? 0) + mentions }),
  };
}

/** The server ends the draft for it. */
export function usesUpDraft({ senderType, type }: Pick<ChatMessage, 'senderType' | 'type'>): boolean {
  return senderType !== MESSAGE_SENDER_TYPE.FORWARD && !NOT_FROM_THE_FIELD.includes(type);
}

/** What comes from the user's phone without words, as a photo or a contact's card does, has not been the draft. */
export function isWordless({ type, message }: Pick<ChatMessage, 'type' | 'message'>): boolean {
  return !message || type === MESSAGE_TYPE.CONTACT;
}

/** A second echo, or a message that a fetched entry has counted already. */
function isKnown({ _id: messageId = '', created }: ChatMessage, last: ChatMessage | null | undefined): boolean {
  const lastId = last?.messageId ?? '';
  if (!destructMessageId(messageId) || !destructMessageId(lastId)) return false;
  if (messageId === lastId || isFirstMessageIdNewer(lastId, messageId)) return true;
  // Ids tell only the second, and a forward of many messages falls into one.
  return !isFirstMessageIdNewer(messageId, lastId) && Number(created) < Number(last?.created);
}

function asLast(message: ChatMessage): ChatAttributes {
  return {
    lastMessage: message,
    lastMessageId: message._id,
    lastUpdateUser: message.user,
    lastOutgoingMessageSeenBy: message.seenByCount,
  };
}

/**
 * Takes a message that `toLastMessage` has prepared. An open chat is counted by its dialog, not here. Only the
 * server's times become `lastUpdate`: they are compared with those of other chats, and our clock may be wrong.
 */
export function takeMessage(chat: ChatModel, message: ChatMessage, isLocal: boolean): void {
  const last = chat.get('lastMessage');
  if (isLocal) writtenHere.add(message.localID);
  if (!isLocal && isKnown(message, last)) {
    // The later of the two may have come first. Only the server knows whether this one has been counted.
    if (message._id !== last?.messageId) refreshChat(chat.roomID ?? '');
    return;
  }
  const isOwn = message.direction === MESSAGE_DIRECTION.OUTGOING;
  const isOpen = chat.get('isActive');
  // Answering from far above reads nothing of what lies between. A closed chat hears of what another device has sent.
  const isAllRead = isOwn && !isLocal && (isOpen || chat.hasServerEntry) && !chat.get('unreadCount');
  const isUnread = !isOpen && message.direction === MESSAGE_DIRECTION.INCOMING && chat.countsAsUnread(message);
  // The later of two own messages stays in the row, where its failure must show. One from elsewhere is later.
  const isEarlier = !isLocal && last?.localID !== message.localID && isWrittenHere(message);
  const isOvertaken = isOwn && last?.isSending && isEarlier;
  const wasDraft = isOwn && usesUpDraft(message) && (isWrittenHere(message) || !isWordless(message));
  chat.set({
    ...(isUnread && raisedCounters(chat, message)),
    ...(isAllRead && { lastReadMessageId: message._id }),
    ...(wasDraft && { draftMessage: undefined }),
    ...(!isLocal && { lastUpdate: Math.max(message.created ?? 0, chat.get('lastUpdate') ?? 0) }),
    ...(!isOvertaken && asLast(message)),
  });
}

/** By its id: a deletion tells no more. */
function isUnread(chat: ChatModel, messageId = ''): boolean {
  return Boolean(destructMessageId(messageId)) && messageId > (chat.get('lastReadMessageId') ?? '');
}

export function takeChangedMessage(chat: ChatModel, message: ChatMessage): void {
  const last = chat.get('lastMessage');
  const mayMention = chat.isMentionedIn(message) || Boolean(chat.get('unreadMentionsCount'));
  if (mayMention && !chat.get('isActive') && isUnread(chat, message._id)) recountMentions(chat.roomID ?? '');
  if (!last?.messageId || message._id !== last.messageId) return;
  const { type, isFailed, isSending, isFileUploading, fileUploadProgress } = message;
  const hasText = EDITABLE.includes(type) || isFailed;
  const text = hasText && { message: decryptText(message.message ?? ''), entities: message.entities };
  chat.set({
    lastOutgoingMessageSeenBy: (message.seenByCount ?? 0) > 0,
    lastMessage: { ...last, ...text, isFailed, isSending, isFileUploading, fileUploadProgress },
  });
}

/** Of the file that the chat's row names. */
export function takeUploadProgress(chat: ChatModel, { _id, fileUploadProgress }: ChatMessage): void {
  const last = chat.get('lastMessage');
  if (last?.messageId && _id === last.messageId) chat.set({ lastMessage: { ...last, fileUploadProgress } });
}

export function takeDeletion(chat: ChatModel, deletion: Deletion): void {
  const [roomID, messageId] = [chat.roomID ?? '', deletedId(deletion) ?? ''];
  const last = chat.get('lastMessage');
  if (last?.messageId && [messageId, deletion.localID].includes(last.messageId)) {
    // No answer of the server would displace it.
    if (isLocalCopy(last)) chat.unset('lastMessage');
    refreshChat(roomID);
  } else if (isUnread(chat, messageId)) {
    // The notice does not say whose message it was, and an own one was never counted.
    if (chat.get('unreadCount')) refreshChat(roomID);
    chat.decUnreadCount();
    recountMentions(roomID);
  }
}

function reachesOwnLastMessage(chat: ChatModel, maxMessageId: string): boolean {
  const lastId = chat.get('lastMessage')?.messageId ?? '';
  if (chat.get('lastUpdateUser')?._id !== loginUserManager.getUserId() || !destructMessageId(lastId)) return false;
  return maxMessageId === lastId || isFirstMessageIdNewer(maxMessageId, lastId);
}

/** Somebody else's notice must not carry our own mark past messages that we have not read. */
export function takeReadNotice(chat: ChatModel, { maxMessageId = '', ...notice }: ReadNotice): void {
  const counts = _.pick(_.pick(notice, 'unreadCount', 'unreadMentionsCount'), _.isNumber) as ChatAttributes;
  const isOwn = isOwnReading(notice);
  const lastReadId = chat.get('lastReadMessageId') ?? '';
  // Ids tell only the second. The server never moves this user's mark back, so within one it moves on too.
  const isNewer = isOwn
    ? !isFirstMessageIdNewer(lastReadId, maxMessageId)
    : isFirstMessageIdNewer(maxMessageId, lastReadId);
  chat.set({
    ...counts,
    ...(isNewer && (isOwn || !chat.get('unreadCount')) && { lastReadMessageId: maxMessageId }),
    ...(!isOwn && reachesOwnLastMessage(chat, maxMessageId) && { lastOutgoingMessageSeenBy: true }),
  });
}

export function takeDraft(chat: ChatModel, draft: DraftNotice): void {
  const { draftMessage, lastUpdate = 0 } = draft;
  chat.set({
    draftMessage: draftMessage ?? undefined,
    ...(lastUpdate > (chat.get('lastUpdate') ?? 0) && { lastUpdate }),
  });
  if (!draftMessage) refreshChat(chat.roomID ?? '');
}
