/*
 * Stores who gave which reaction to a message, and sums the rows up into the field that a reader
 * sees. The looks come from the catalogue and are not stored.
 */
import { found, type ServerState } from '../core';
import { findReaction } from './catalogue';

export const reactionTables = `
  CREATE TABLE reactions (
    messageId TEXT NOT NULL REFERENCES messages (id) ON DELETE CASCADE, reactionId TEXT NOT NULL,
    userId TEXT NOT NULL, datetime INTEGER NOT NULL,
    PRIMARY KEY (messageId, reactionId, userId)
  );`;

export function lookOf(reactionId: string) {
  const { type, emoji, path } = found(findReaction(reactionId), 'Reaction');
  return { type, emoji, path };
}

/** The message's field, in the order in which its reactions were first given. Absent when it has none. */
export function reactionsField(state: ServerState, messageId: string, readerId: string) {
  // One row for each reaction: `max` over the comparison is 1 as soon as one of the givers is the
  // reader. The reader's id is bound first, since its placeholder stands first in the query.
  const totals = state.store.all<{ id: string; count: number; isMine: number }>(
    `SELECT reactionId AS id, count(*) AS count, max(userId = ?) AS isMine FROM reactions WHERE messageId = ?
     GROUP BY reactionId ORDER BY min(rowid)`,
    readerId,
    messageId,
  );
  const reactions = totals.map(({ id, count, isMine }) => ({ id, count, myReaction: isMine === 1, ...lookOf(id) }));
  return reactions.length > 0 ? { reactions } : {};
}
