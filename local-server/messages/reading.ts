/*
 * Moves read marks and passes on passing signs such as typing. readUpTo saves the mark in the
 * user's entry, notes the time, has the unread counts worked out again, and then tells the authors
 * and the reader. sendAction stores nothing: it goes to the online readers and to the chat's own
 * chatId.
 */
import { type Chat, readableChat } from '../chats/Chat';
import { recount, sendCounters } from '../chats/counters';
import { findEntry, onlineReaders, saveEntry } from '../chats/entries';
import { found, type ServerState, type User } from '../core';
import { noteReading } from './readers';

/** Moves the user's read mark, never backwards. The message may have been deleted meanwhile. */
export function readUpTo(state: ServerState, me: User, messageId: string): void {
  const roomID = found(state.store.value<string>('SELECT roomID FROM messages WHERE id = ?', messageId), 'Message');
  const chat = readableChat(state, me, roomID);
  const before = findEntry(state, me._id, roomID)?.lastReadId ?? '';
  // Ids compare as text, and the empty string sorts before them, so a first reading passes. An
  // equal or older id changes nothing but is still answered with the mark as it stands.
  if (messageId > before) {
    saveEntry(state, me._id, chat, { lastReadId: messageId });
    noteReading(state, me._id, roomID, messageId);
    recount(state, roomID, me._id);
    tellAuthors(state, me, roomID, before, messageId);
  }
  // Fetched again, because the mark and the counts may have changed since the first lookup.
  const { lastReadId, unreadCount, unreadMentionsCount } = found(findEntry(state, me._id, roomID), 'Chat');
  state.sendTo(me._id, 'read_message', { roomID, maxMessageId: lastReadId, unreadCount, unreadMentionsCount });
  sendCounters(state, [me._id]);
}

export function sendAction(
  state: ServerState,
  me: User,
  { roomID, chatId }: Chat,
  action: string,
  command: string,
): void {
  // Before the first message of a private chat, the other side has no entry yet.
  const hearers = new Set([chatId, ...onlineReaders(state, roomID).map(({ userId }) => userId)]);
  // The online readers can include the user, and in a personal chat chatId is the user's own id.
  hearers.delete(me._id);
  state.sendTo([...hearers], 'history_action', {
    roomID,
    userId: me._id,
    userName: me.name,
    action,
    command,
  });
}

/** Each hears of the newest of their own messages that has now been read. */
function tellAuthors(state: ServerState, me: User, roomID: string, after: string, upTo: string): void {
  // The range starts after the old mark, so messages read earlier are not announced again. If the
  // mark goes from 3 to 8 and an author wrote 5 and 7, that author hears of 7.
  const newest = state.store.all<{ authorId: string; maxMessageId: string }>(
    `SELECT authorId, max(messages.id) AS maxMessageId
     FROM messages JOIN entries ON entries.roomID = messages.roomID AND userId = authorId
     WHERE messages.roomID = ? AND messages.id > ? AND messages.id <= ? AND authorId != ?
       AND mayRead AND NOT isDeleted
     GROUP BY authorId`,
    roomID,
    after,
    upTo,
    me._id,
  );
  for (const { authorId, maxMessageId } of newest) state.sendTo(authorId, 'read_message', { roomID, maxMessageId });
}
