import { readableChat } from '../chats/Chat';
import { found, randomId, type ServerState, type User } from '../core';

const OFFICE = 'application/vnd.openxmlformats-officedocument';
const READ_ACCESS = 0;

export const KINDS = {
  TEXT_DOCUMENT: { extension: '.docx', mimeType: `${OFFICE}.wordprocessingml.document` },
  SPREADSHEET_DOCUMENT: { extension: '.xlsx', mimeType: `${OFFICE}.spreadsheetml.sheet` },
  PRESENTATION_DOCUMENT: { extension: '.pptx', mimeType: `${OFFICE}.presentationml.presentation` },
  PINTEL_DOCUMENT: { extension: '.pintel', mimeType: 'application/x-pintel' },
};

/** Whatever its kind, it holds one plain text. Its owner and the readers of its chat may change that. */
export interface SuiteDocument {
  id: number;
  ownerId: string;
  roomID: string;
  name: string;
  mimeType: string;
  text: string;
  /** Of the link through which anybody may read it. */
  uid: string | null;
}

/** An id never comes back: messages go on naming a document that was deleted. */
export const documentTables = `
  CREATE TABLE documents (
    id INTEGER PRIMARY KEY AUTOINCREMENT, ownerId TEXT NOT NULL, roomID TEXT NOT NULL,
    name TEXT NOT NULL, mimeType TEXT NOT NULL, text TEXT NOT NULL, uid TEXT UNIQUE
  );
  CREATE INDEX documentsByOwner ON documents (ownerId, name);`;

type NewDocument = Omit<SuiteDocument, 'id' | 'uid' | 'text'> & { text?: string; hasReadLink?: boolean };

/** Gives the record that a message carries. */
export function addDocument(state: ServerState, fields: NewDocument) {
  const { ownerId, roomID, name, mimeType, text = '', hasReadLink = true } = fields;
  const uid = hasReadLink ? randomId() : null;
  state.store.run('INSERT INTO documents VALUES (NULL, ?, ?, ?, ?, ?, ?)', ownerId, roomID, name, mimeType, text, uid);
  return documentRecord(found(state.store.one('SELECT * FROM documents WHERE id = last_insert_rowid()'), 'Document'));
}

export function documentRecord({ id, name, mimeType, uid }: SuiteDocument) {
  const links = uid ? [{ id: uid, accessType: READ_ACCESS, expirationDate: null, hasPassword: 0 }] : [];
  return { id, name, mimeType, links };
}

export function linkedDocument(state: ServerState, uid: string | undefined): SuiteDocument {
  return found(state.store.one('SELECT * FROM documents WHERE uid = ?', uid), 'Document');
}

export function editableDocument(state: ServerState, me: User, id: number | string): SuiteDocument {
  const document = found(state.store.one<SuiteDocument>('SELECT * FROM documents WHERE id = ?', id), 'Document');
  if (document.ownerId !== me._id) readableChat(state, me, document.roomID);
  return document;
}

/** The user's own and those of their chats, newest first. */
export function editableDocuments(state: ServerState, me: User): SuiteDocument[] {
  return state.store.all(
    `SELECT * FROM documents WHERE ownerId = ?1 OR roomID IN (SELECT roomID FROM entries WHERE userId = ?1 AND mayRead)
     ORDER BY id DESC`,
    me._id,
  );
}
