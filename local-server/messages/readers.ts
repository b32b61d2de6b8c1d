import type { ServerState } from '../core';
import type { Message } from './Message';

/** Every move of a read mark, since an entry knows only where it stands now. */
export const readingTables = `
  CREATE TABLE readings (
    roomID TEXT NOT NULL, userId TEXT NOT NULL, upToId TEXT NOT NULL, readAt INTEGER NOT NULL,
    PRIMARY KEY (roomID, userId, upToId)
  ) WITHOUT ROWID;`;

const READERS = 'FROM entries WHERE roomID = ?1 AND lastReadId >= ?2 AND joinedAfterId < ?2 AND userId != ?3';

export function noteReading(state: ServerState, userId: string, roomID: string, upToId: string): void {
  state.store.run('INSERT OR IGNORE INTO readings VALUES (?, ?, ?, ?)', roomID, userId, upToId, state.now());
}

export function countReaders(state: ServerState, { id, roomID, authorId }: Message): number {
  return state.store.value(`SELECT count(*) ${READERS}`, roomID, id, authorId) ?? 0;
}

/** The latest first. A mark that moved without a reading counts from the message's own time. */
export function readersOf(state: ServerState, message: Message, limits: [limit: number, offset: number]) {
  const readers = state.store.all<{ userId: string; messageReadAt: number }>(
    `SELECT userId, coalesce((
       SELECT readAt FROM readings WHERE readings.roomID = ?1 AND readings.userId = entries.userId AND upToId >= ?2
       ORDER BY upToId LIMIT 1), ?4) AS messageReadAt
     ${READERS} ORDER BY messageReadAt DESC, userId LIMIT ?5 OFFSET ?6`,
    message.roomID,
    message.id,
    message.authorId,
    message.created,
    ...limits,
  );
  return { readers, totalCount: countReaders(state, message) };
}
