/*
 * Gives or takes back one person's reaction to a message. It checks the message, the chat and the
 * room's switch, changes the row, and tells the online readers only when the count has moved.
 */
import { readableChat } from '../chats/Chat';
import { CHAT_TYPE, onlineReaders } from '../chats/entries';
import { forbidden, found, type ServerState, type User } from '../core';
import { visibleMessage } from '../messages/Message';
import { findRoom } from '../rooms/Room';
import { findReaction } from './catalogue';
import { lookOf } from './given';

/** Giving it twice, or taking back what was not given, changes nothing and tells nobody. */
export function setReaction(state: ServerState, me: User, messageId: string, reactionName: string, isGiven: boolean) {
  const { roomID } = visibleMessage(state, me._id, messageId);
  const { chatType, chatId } = readableChat(state, me, roomID);
  // Only rooms have this switch, so other chats skip it. A room that is not found is refused like
  // one with reactions off.
  if (chatType === CHAT_TYPE.room && !findRoom(state, chatId)?.allowReactions) throw forbidden('No reactions here');

  // The name may be an id or a tag; rows hold the id only, so both ways meet in one count.
  const id = found(findReaction(reactionName), 'Reaction')._id;
  const count = () =>
    state.store.value<number>('SELECT count(*) FROM reactions WHERE messageId = ? AND reactionId = ?', messageId, id);
  const before = count();
  if (isGiven)
    state.store.run('INSERT OR IGNORE INTO reactions VALUES (?, ?, ?, ?)', messageId, id, me._id, state.now());
  else
    state.store.run(
      'DELETE FROM reactions WHERE messageId = ? AND reactionId = ? AND userId = ?',
      messageId,
      id,
      me._id,
    );
  // The primary key ignores a second giving, and a needless taking back deletes nothing. From 2 to
  // 2 means no news; from 2 to 3 is told with the giver in `add`.
  if (count() === before) return;

  const change = { id, ...lookOf(id), count: count(), add: isGiven ? [me._id] : [], del: isGiven ? [] : [me._id] };
  const hearers = onlineReaders(state, roomID).map(({ userId }) => userId);
  state.sendTo(hearers, 'reactions_changed', { roomId: roomID, messages: [{ messageId, reactions: [change] }] });
}
