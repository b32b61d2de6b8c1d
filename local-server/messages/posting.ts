/*
 * Stores messages and brings them to the readers who are online. sendMessage takes what a user
 * writes, looks for a repeat, checks chat and content, and hands over to post, which service
 * messages go through as well. post creates missing entries, stores the message, updates the
 * entries and then sends. That order matters: the UPDATE reaches only entries that exist by then,
 * and the counters sent last have to include the new message.
 */
import { type Chat, writableChat } from '../chats/Chat';
import { sendCounters } from '../chats/counters';
import { CHAT_TYPE, type Entry, findEntry, onlineReaders, saveEntry } from '../chats/entries';
import { found, invalid, randomId, type ServerState, type User } from '../core';
import { findRoom } from '../rooms/Room';
import { type Content, MESSAGE_TYPE, type ServiceMessage, type Written } from './content';
import { saveDraft } from './drafts';
import { type Message, selectMessages, storeMessage } from './Message';
import { messageRecord } from './messageRecord';
import { MENTIONS_READER } from './visibility';

/**
 * Keyed by the number of the message type: the field without which contentOf refuses the message
 * as empty.
 */
const REQUIRED_FIELD = {
  1: 'message',
  2: 'file',
  3: 'location',
  4: 'message',
  5: 'message',
  7: 'nerloDocument',
} as const;

/** The composer was emptied by sending these, and never says so itself. */
const ENDS_DRAFT: number[] = [MESSAGE_TYPE.text, MESSAGE_TYPE.file, MESSAGE_TYPE.document];

/** Gives the message when it is new. The same sender and `localID` a second time is only echoed again. */
export function sendMessage(state: ServerState, me: User, roomID: string, localID: string, written: Written) {
  // This comes before the check of the chat, so a repeat is still recognised when the sender may
  // no longer write there.
  if (echoIfKnown(state, me, localID)) return undefined;

  const chat = writableChat(state, me, roomID);
  // contentOf runs before post is entered, so refused content leaves neither an entry nor a
  // message behind.
  const message = post(state, chat, me._id, contentOf(state, chat, written), localID);
  if (ENDS_DRAFT.includes(written.type) && findEntry(state, me._id, roomID)?.draft) saveDraft(state, me, chat, null);
  return message;
}

/**
 * A userFrom inside serviceMessage wins over the default one, because it is spread later.
 */
export function postServiceMessage(state: ServerState, chat: Chat, userId: string, serviceMessage: ServiceMessage) {
  return post(state, chat, userId, {
    type: MESSAGE_TYPE.service,
    serviceMessage: { userFrom: { _id: userId }, ...serviceMessage },
  });
}

/** Gives both sides of a private chat, and the owner of a personal one, their entries. */
export function openChat(state: ServerState, chat: Chat, userId: string): void {
  if (chat.chatType === CHAT_TYPE.room) return;
  if (chat.chatType === CHAT_TYPE.private) saveEntry(state, userId, chat);
  // The other side gets the chat as seen from there: when A writes to B, A's entry has chatId B
  // and B's entry has chatId A. In a personal chat, chatId is the owner, whose entry this is.
  saveEntry(state, chat.chatId, chat.chatType === CHAT_TYPE.private ? { ...chat, chatId: userId } : chat);
}

/**
 * The right-hand sides of the UPDATE see the values from before it. An author with nothing unread
 * has the mark moved to the new message; an author with 2 unread keeps both mark and count;
 * another reader goes from 2 to 3. The comparison of authorId with userId gives 0 or 1 in SQLite,
 * and that is what gets added.
 */
export function post(state: ServerState, chat: Chat, authorId: string, content: Content, localID?: string): Message {
  openChat(state, chat, authorId);
  const message = storeMessage(state, { roomID: chat.roomID, authorId, content, localID });
  // Somebody who writes into a chat with unread messages has not read them by that.
  state.store.run(
    `UPDATE entries SET
       isListed = 1, lastUpdate = created,
       lastReadId = iif(authorId = userId AND unreadCount = 0, messages.id, lastReadId),
       unreadCount = unreadCount + (authorId != userId),
       unreadMentionsCount = unreadMentionsCount + (authorId != userId AND ${MENTIONS_READER})
     FROM messages WHERE messages.id = ? AND entries.roomID = messages.roomID AND mayRead`,
    message.id,
  );
  const readers = onlineReaders(state, chat.roomID);
  for (const reader of readers) deliver(state, message, reader);
  sendCounters(
    state,
    readers.map(({ userId }) => userId),
  );
  return message;
}

export function echoIfKnown(state: ServerState, me: User, localID: string): boolean {
  // The room is not part of the search, so a localID has to be unique among all messages of its
  // author, not just within one chat.
  const [known] = selectMessages(state, 'WHERE authorId = ? AND localID = ?', me._id, localID);
  if (known) echoAgain(state, known);
  return known !== undefined;
}

function echoAgain(state: ServerState, message: Message): void {
  const { id, roomID, authorId, isDeleted } = message;
  const own = findEntry(state, authorId, roomID);
  // Without access there is no echo, but echoIfKnown still gives true, so the message is not
  // stored a second time.
  if (!own?.mayRead) return;
  if (isDeleted)
    state.sendTo(authorId, 'message_deleted', [{ _id: id, messageID: id, roomID, localID: message.localID }]);
  else deliver(state, message, own);
}

function deliver(state: ServerState, message: Message, { userId, chatType, chatId, isMuted }: Entry): void {
  // A room appears under its own name, other chats under that of the message's author.
  const { name, avatar } = found(
    chatType === CHAT_TYPE.room ? findRoom(state, chatId) : state.users.get(message.authorId),
    'Chat',
  );
  const record = messageRecord(state, message, userId);
  state.sendTo(userId, 'newmessage', { ...record, senderChat: { name, avatar }, muted: isMuted === 1 });
}

function contentOf(state: ServerState, { roomID }: Chat, { file, location, ...written }: Written): Content {
  const content: Content = { ...written };
  // A text reply carries the file or place that it answers, and is still a text.
  if (written.type === MESSAGE_TYPE.location) content.location = location;
  if (written.type === MESSAGE_TYPE.file && file) content.file = withIds(file);
  if (!content[REQUIRED_FIELD[written.type]]) throw invalid('The message is empty');
  const isReplyHere = (id: string) => selectMessages(state, 'WHERE id = ? AND roomID = ?', id, roomID).length > 0;
  // Ties a reply to its own room, so that a quote cannot carry over a message from another chat.
  if (written.repliedMessageId && !isReplyHere(written.repliedMessageId)) throw invalid('No such message in this chat');
  return content;
}

/**
 * The new ids stand after the spread and so replace any that came with the file. A missing thumb
 * stays undefined.
 */
export function withIds({ file, thumb, ...more }: NonNullable<Content['file']>): Content['file'] {
  return { ...more, file: { ...file, id: randomId() }, thumb: thumb && { ...thumb, id: randomId() } };
}
