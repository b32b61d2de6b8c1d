/*
 * Keeps the pins in one table, where a row belongs either to one user or to everybody. Lookups for
 * a reader accept both kinds, and storing a pin for everybody first clears the private ones.
 */
import type { ServerState } from '../core';

/** Stands in a pin's `userId`. A message that is pinned for everybody has no other pin. */
export const EVERYBODY = '';

export const pinTables = `
  CREATE TABLE pins (
    messageId TEXT NOT NULL REFERENCES messages (id) ON DELETE CASCADE, userId TEXT NOT NULL,
    roomID TEXT NOT NULL, pinnedAt INTEGER NOT NULL,
    PRIMARY KEY (messageId, userId)
  );
  CREATE INDEX pinsOfChat ON pins (roomID);`;

export function findPin(state: ServerState, messageId: string, readerId: string) {
  const sql = 'SELECT * FROM pins WHERE messageId = ? AND userId IN (?, ?)';
  // At most one row can match, because a pin for everybody excludes private ones; hence the first
  // is enough.
  return state.store.all<{ userId: string; pinnedAt: number }>(sql, messageId, EVERYBODY, readerId)[0];
}

/**
 * Without a pin both fields are 0, as the missing owner equals neither value.
 */
export function pinFields(state: ServerState, messageId: string, readerId: string) {
  const userId = findPin(state, messageId, readerId)?.userId;
  return { pinnedForAll: Number(userId === EVERYBODY), pinnedForSelf: Number(userId === readerId) };
}

/** Tells nobody. */
export function storePin(state: ServerState, { id, roomID }: { id: string; roomID: string }, userId: string): void {
  // Keeps the rule stated at EVERYBODY. The other direction is not checked here: a caller storing
  // a private pin must first ask findPin, as pinMessages does.
  if (userId === EVERYBODY) dropPins(state, id);
  state.store.run('INSERT INTO pins VALUES (?, ?, ?, ?)', id, userId, roomID, state.now());
}

/** Without a `userId`, everybody's. */
export function dropPins(state: ServerState, messageId: string, userId?: string): void {
  state.store.run('DELETE FROM pins WHERE messageId = ? AND userId = coalesce(?, userId)', messageId, userId);
}
