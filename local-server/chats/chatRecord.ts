/*
 * Turns a stored entry into what the client gets for a chat: its own fields, the unread counts,
 * the last message, the draft, and the user or room it is with. A row of the list joins all of
 * these, while callers that show a contact, a room or a found message take the standing and the
 * subject separately. Both ways go through standingOf, so a chat shows the same counts wherever it
 * appears.
 */
import { found, type ServerState } from '../core';
import { draftRecord } from '../messages/drafts';
import { visibleMessages } from '../messages/Message';
import { messageRecord } from '../messages/messageRecord';
import { findRoom, roomRecord } from '../rooms/Room';
import { CHAT_TYPE, type Entry, findEntry } from './entries';

/** One row of the chat list. */
export function chatRecord(state: ServerState, entry: Entry) {
  const { id, userId, roomID, chatId, chatType, lastUpdate, pinned, isWaiting } = entry;
  // The history is taken out of the counts so that a row carries lastMessage and draftMessage as
  // direct fields. Callers of standingIn get them under history_docs instead.
  const { history_docs: history, ...counts } = standingOf(state, entry);
  const { lastMessage } = history;
  const subject = subjectOf(state, entry);
  return {
    ...{ _id: id, userId, roomID, chatId, chatType, lastUpdate },
    ...counts,
    ...history,
    ...subject,
    pinned: pinned ?? undefined,
    lastMessageId: lastMessage?._id,
    lastUpdateUser: lastMessage?.user,
    lastOutgoingMessageSeenBy: lastMessage?.userID === userId ? lastMessage.seenByCount : 0,
    waitingForJoinApprove: isWaiting === 1,
    isReadOnly: subject.room?.readOnly ?? 0,
  };
}

/** What a contact or a search hit says about the user's chat with it. */
export function standingIn(state: ServerState, userId: string, roomID: string) {
  const entry = findEntry(state, userId, roomID);
  // Without an entry, as with a contact nobody has written to yet, the answer is zeros and an
  // empty history, so callers can spread it unchecked.
  return { roomID, ...(entry ? standingOf(state, entry) : { isMuted: 0, unreadCount: 0, history_docs: {} }) };
}

/** The user, room or favourites record that says what the chat is with. */
export function subjectOf(state: ServerState, { chatType, chatId, userId, isWaiting }: Entry) {
  if (chatType === CHAT_TYPE.private) return { user: state.users.get(chatId) };
  if (chatType === CHAT_TYPE.favorites) return { favorites: state.users.get(userId) };
  // A system chat has no subject. The row's subject.room is then undefined and isReadOnly falls
  // back to 0, as it does for private chats and favourites.
  if (chatType !== CHAT_TYPE.room) return {};
  const room = found(findRoom(state, chatId), 'Room');
  // Somebody who waits must not learn a code that has replaced theirs.
  return { room: roomRecord(state, isWaiting ? { ...room, link: null } : room, userId) };
}

function standingOf(state: ServerState, entry: Entry) {
  const { isMuted, unreadCount, unreadMentionsCount, lastReadId } = entry;
  // An empty lastReadId means that nothing has been read, and goes out as undefined rather than as
  // an empty id.
  return {
    isMuted,
    unreadCount,
    unreadMentionsCount,
    lastReadMessageId: lastReadId || undefined,
    history_docs: { lastMessage: lastMessageOf(state, entry), draftMessage: draftRecord(state, entry) },
  };
}

function lastMessageOf(state: ServerState, { userId, roomID }: Entry) {
  // The newest message is the one with the greatest id, among those this user may see. Two members
  // of one chat can therefore have different last messages, for example after one of them has
  // cleared it.
  const [message] = visibleMessages(state, userId, roomID, 'ORDER BY messages.id DESC LIMIT 1');
  if (!message) return undefined;
  // The type and name come from the file if there is one, otherwise from nerloDocument. A message
  // with neither leaves both undefined.
  const { file, nerloDocument } = message.content;
  return {
    ...messageRecord(state, message, userId),
    messageId: message.id,
    mimeType: file?.file.mimeType ?? nerloDocument?.mimeType,
    originalName: file?.file.originalName ?? nerloDocument?.name,
  };
}
