import { idOf, type ServerState } from '../core';

export const CHAT_TYPE = { private: 1, room: 3, favorites: 4, system: 5 } as const;

/** One user's place in one chat. Every member of a room has one, and so has everybody who waits to become one. */
export interface Entry {
  id: string;
  userId: string;
  roomID: string;
  chatType: number;
  chatId: string;
  /** 0 before the first message of a private chat, and after its deletion. */
  isListed: 0 | 1;
  isWaiting: 0 | 1;
  mayRead: 0 | 1;
  isMuted: 0 | 1;
  pinned: number | null;
  /** JSON. */
  draft: string | null;
  lastUpdate: number;
  /** Message ids, or empty: read up to here, deleted up to here, came in after this. */
  lastReadId: string;
  clearedId: string;
  joinedAfterId: string;
  unreadCount: number;
  unreadMentionsCount: number;
}

export const entryTables = `
  CREATE TABLE entries (
    id TEXT PRIMARY KEY, userId TEXT NOT NULL, roomID TEXT NOT NULL, chatType INTEGER NOT NULL, chatId TEXT NOT NULL,
    lastUpdate INTEGER NOT NULL, isListed INTEGER NOT NULL DEFAULT 0, isWaiting INTEGER NOT NULL DEFAULT 0,
    mayRead INTEGER NOT NULL DEFAULT 1, isMuted INTEGER NOT NULL DEFAULT 0, pinned INTEGER, draft TEXT,
    lastReadId TEXT NOT NULL DEFAULT '', clearedId TEXT NOT NULL DEFAULT '', joinedAfterId TEXT NOT NULL DEFAULT '',
    unreadCount INTEGER NOT NULL DEFAULT 0, unreadMentionsCount INTEGER NOT NULL DEFAULT 0,
    UNIQUE (roomID, userId)
  );
  CREATE INDEX entriesInOrder ON entries (userId, isListed, pinned, lastUpdate);
  CREATE INDEX entriesByReadMark ON entries (roomID, lastReadId);
  CREATE INDEX entriesWithUnread ON entries (userId) WHERE unreadCount > 0;`;

export function findEntry(state: ServerState, userId: string, roomID: string): Entry | undefined {
  return state.store.one('SELECT * FROM entries WHERE roomID = ? AND userId = ?', roomID, userId);
}

/** Makes the entry when there is none, then changes these fields. Tells nobody. */
export function saveEntry(
  state: ServerState,
  userId: string,
  { roomID, chatType, chatId }: Pick<Entry, 'roomID' | 'chatType' | 'chatId'>,
  fields: Partial<Entry> = {},
): void {
  const row = { id: idOf(`${userId} ${roomID}`), userId, roomID, chatType, chatId, lastUpdate: state.now(), ...fields };
  const names = Object.keys(row);
  const changes = Object.keys(fields).map((name) => `${name} = excluded.${name}`);
  state.store.run(
    `INSERT INTO entries (${names}) VALUES (${names.map(() => '?')})
     ON CONFLICT DO ${changes.length > 0 ? `UPDATE SET ${changes}` : 'NOTHING'}`,
    ...Object.values(row),
  );
}

/** Those whom an event about the chat's messages reaches now. */
export function onlineReaders(state: ServerState, roomID: string): Entry[] {
  return state.store.all(
    'SELECT * FROM entries WHERE roomID = ? AND userId IN (SELECT value FROM json_each(?)) AND mayRead',
    roomID,
    JSON.stringify(state.lines.onlineUserIds()),
  );
}

export function mutedChatsOf(state: ServerState, userId: string) {
  return state.store
    .all<Entry>('SELECT * FROM entries WHERE userId = ? AND isMuted', userId)
    .map(({ chatId, chatType, roomID }) => ({ id: chatId, chatType: String(chatType), roomID }));
}
