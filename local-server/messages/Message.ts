import { forbidden, found, idOf, randomId, type ServerState, type SqlValue } from '../core';
import type { Content } from './content';
import { VISIBLE } from './visibility';

export interface Message {
  id: string;
  roomID: string;
  authorId: string;
  localID: string;
  created: number;
  /** A deleted message keeps its row, without content: a repeat of it must not bring it back. */
  isDeleted: 0 | 1;
  content: Content;
}

export const messageTables = `
  CREATE TABLE messages (
    id TEXT NOT NULL UNIQUE, roomID TEXT NOT NULL, authorId TEXT NOT NULL, localID TEXT NOT NULL,
    created INTEGER NOT NULL, isDeleted INTEGER NOT NULL DEFAULT 0,
    -- The ids of the mentioned users; "*" is everybody.
    mentions TEXT NOT NULL, repliedId TEXT, content TEXT NOT NULL,
    UNIQUE (authorId, localID)
  );
  CREATE INDEX messagesInOrder ON messages (roomID, id);
  CREATE INDEX replies ON messages (repliedId) WHERE repliedId IS NOT NULL;
  CREATE TABLE hiddenMessages (
    messageId TEXT NOT NULL REFERENCES messages (id) ON DELETE CASCADE, userId TEXT NOT NULL,
    PRIMARY KEY (messageId, userId)
  );`;

const MENTION = 1;

/** `rest` is SQL that follows "FROM messages". */
export function selectMessages(state: ServerState, rest: string, ...values: SqlValue[]): Message[] {
  return state.store
    .all<Omit<Message, 'content'> & { content: string }>(`SELECT messages.* FROM messages ${rest}`, ...values)
    .map((row) => ({ ...row, content: JSON.parse(row.content) }));
}

export function findMessage(state: ServerState, id: string | undefined): Message | undefined {
  return selectMessages(state, 'WHERE id = ? AND NOT isDeleted', id)[0];
}

/** Nothing either for a reader who has deleted it for themselves. */
export function findMessageFor(state: ServerState, readerId: string, id: string | undefined): Message | undefined {
  const isHidden = 'SELECT 1 FROM hiddenMessages WHERE messageId = messages.id AND userId = ?';
  return selectMessages(state, `WHERE id = ? AND NOT isDeleted AND NOT EXISTS (${isHidden})`, id, readerId)[0];
}

const OF_READER = `JOIN entries ON entries.userId = ? AND entries.roomID = ? WHERE ${VISIBLE}`;

/** What the user can see of one chat. `rest` may narrow ("AND ..."), order and limit it. */
export function visibleMessages(
  state: ServerState,
  userId: string,
  roomID: string,
  rest: string,
  ...values: SqlValue[]
) {
  return selectMessages(state, `${OF_READER} ${rest}`, userId, roomID, ...values);
}

export function countVisibleMessages(
  state: ServerState,
  userId: string,
  roomID: string,
  rest: string,
  ...values: SqlValue[]
): number {
  return state.store.value(`SELECT count(*) FROM messages ${OF_READER} ${rest}`, userId, roomID, ...values) ?? 0;
}

export function canSee(state: ServerState, userId: string, { id, roomID }: Message): boolean {
  return visibleMessages(state, userId, roomID, 'AND messages.id = ?', id).length > 0;
}

export function visibleMessage(state: ServerState, userId: string, id: string): Message {
  const message = found(findMessage(state, id), 'Message');
  if (!canSee(state, userId, message)) throw forbidden('Not your message to see');
  return message;
}

/** Empty for a chat without any. */
export function newestMessageId(state: ServerState, roomID: string): string {
  return state.store.value('SELECT max(id) FROM messages WHERE roomID = ?', roomID) ?? '';
}

/** Tells nobody and counts nothing. Within a chat, ids and times never go back, whatever the clock does. */
export function storeMessage(
  state: ServerState,
  fields: Pick<Message, 'roomID' | 'authorId' | 'content'> & Partial<Pick<Message, 'localID' | 'created'>>,
): Message {
  const { roomID, authorId, content, localID = randomId() } = fields;
  const [{ latest, serial } = { latest: 0, serial: 0 }] = state.store.all<{ latest: number; serial: number }>(
    `SELECT (SELECT created FROM messages WHERE roomID = ? ORDER BY id DESC LIMIT 1) AS latest,
            (SELECT coalesce(max(rowid), 0) + 1 FROM messages) AS serial`,
    roomID,
  );
  const created = Math.max(fields.created ?? state.now(), latest + 1);
  const id = hex(Math.floor(created / 1000), 8) + hex(serial, 10) + idOf(roomID).slice(0, 6);
  state.store.run(
    'INSERT INTO messages VALUES (?, ?, ?, ?, ?, 0, ?, ?, ?)',
    id,
    roomID,
    authorId,
    localID,
    created,
    mentionsIn(content).join(),
    content.repliedMessageId,
    JSON.stringify(content),
  );
  return { id, roomID, authorId, localID, created, isDeleted: 0, content };
}

export function replaceContent(state: ServerState, message: Message, content: Content): Message {
  const sql = 'UPDATE messages SET mentions = ?, content = ? WHERE id = ?';
  state.store.run(sql, mentionsIn(content).join(), JSON.stringify(content), message.id);
  return { ...message, content };
}

/** User ids, and "*" for everybody. */
export function mentionsIn({ entities = [] }: Content): string[] {
  return entities.filter(({ type }) => type === MENTION).map(({ userId }) => userId || '*');
}

function hex(value: number, digits: number): string {
  return value.toString(16).padStart(digits, '0');
}
