/*
 * Keeps the history in two tables: heardCalls has one row per call, callParts one per call and
 * user, with that user's status, times and marks. saveCall writes a snapshot into both and can be
 * repeated as the call goes on. The reading functions start from callParts, so a user's deletion
 * hides the call from that user alone. Times that are null in the tables leave partsOf and
 * callRecord as undefined.
 */
import { privateChat } from '../chats/Chat';
import { CHAT_TYPE } from '../chats/entries';
import type { CallSnapshot, ServerState } from '../core';
import { openChat } from '../messages/posting';

type CallPart = CallSnapshot['users'][number];

interface OwnCall extends Omit<CallSnapshot, 'users'> {
  lastUpdate: number;
}

/**
 * The primary key of callParts is what a repeated save runs into, and so what turns it into an
 * update. roomID and created are copied from the call, so that a user's chats can be grouped and
 * sorted without heardCalls.
 */
export const callTables = `
  CREATE TABLE heardCalls (
    id TEXT PRIMARY KEY, roomID TEXT NOT NULL, typeUnion INTEGER NOT NULL, targetId TEXT NOT NULL, callType TEXT NOT NULL,
    typeMedia INTEGER NOT NULL, userInitiate TEXT NOT NULL, created INTEGER NOT NULL, ended INTEGER
  );
  CREATE TABLE callParts (
    callId TEXT NOT NULL REFERENCES heardCalls ON DELETE CASCADE, userId TEXT NOT NULL,
    roomID TEXT NOT NULL, created INTEGER NOT NULL, typeDirection INTEGER NOT NULL, status INTEGER NOT NULL,
    started INTEGER, ended INTEGER, isSeen INTEGER NOT NULL DEFAULT 0, isDeleted INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (callId, userId)
  );
  CREATE INDEX callPartsOfUser ON callParts (userId, isDeleted, roomID, created);`;

/** Tells nobody. */
export function saveCall(state: ServerState, call: CallSnapshot): void {
  const { id, roomID, typeUnion, targetId, callType, typeMedia, userInitiate, created, ended, users } = call;
  // On a repeated save, typeMedia, userInitiate and created keep their first values.
  state.store.run(
    `INSERT INTO heardCalls VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9)
     ON CONFLICT DO UPDATE SET roomID = ?2, typeUnion = ?3, targetId = ?4, callType = ?5, ended = ?9`,
    ...[id, roomID, typeUnion, targetId, callType, typeMedia, userInitiate, created, ended],
  );
  for (const part of users) {
    // isSeen and isDeleted are not among the updated columns, so a later snapshot does not bring
    // back a call that the user has deleted. The row also keeps its rowid, by which partsOf sorts.
    state.store.run(
      `INSERT INTO callParts (callId, userId, roomID, created, typeDirection, status, started, ended)
       VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8)
       ON CONFLICT DO UPDATE SET roomID = ?3, status = ?6, started = ?7, ended = ?8`,
      ...[id, part.id, roomID, created, part.typeDirection, part.status, part.started, part.ended],
    );
  }
  // Users missing from state.users are dropped here, so a chat is opened only if two known ones
  // remain. For a room the list is empty and nothing is opened.
  const [one, other] = typeUnion === CHAT_TYPE.room ? [] : users.flatMap(({ id }) => state.users.get(id) ?? []);
  if (one && other) openChat(state, privateChat(one, other), one._id);
}

/** The calls that a user has not deleted. `rest` is SQL that follows this condition. */
export function ownCalls(state: ServerState, userId: string, rest: string, ...values: (string | number)[]): OwnCall[] {
  // The user's own end counts first, then the own start, then the creation of the call: created at
  // 100, started at 150 and not yet ended gives 150. `rest` may hold placeholders, which are bound
  // after the user id.
  return state.store.all(
    `SELECT heardCalls.*, coalesce(callParts.ended, callParts.started, heardCalls.created) AS lastUpdate
     FROM callParts JOIN heardCalls ON id = callId WHERE userId = ? AND NOT isDeleted ${rest}`,
    ...[userId, ...values],
  );
}

export function ownCall(state: ServerState, userId: string, callId: string): OwnCall | undefined {
  return ownCalls(state, userId, 'AND id = ?', callId)[0];
}

/** Whoever was rung or came in. */
export function partsOf(state: ServerState, callId: string): CallPart[] {
  // Does not look at isDeleted: whoever deleted the call is still shown to the others as a
  // participant.
  const sql =
    'SELECT userId AS id, typeDirection, status, started, ended FROM callParts WHERE callId = ? ORDER BY rowid';
  return state.store.all<CallPart>(sql, callId).map(withoutNulls);
}

/** As its row shows it. */
export function callRecord(state: ServerState, call: OwnCall) {
  return {
    _id: call.id,
    created: call.created,
    typeMedia: call.typeMedia,
    userInitiate: call.userInitiate,
    users: partsOf(state, call.id),
    ended: call.ended ?? undefined,
    chatID: call.roomID,
    lastUpdate: call.lastUpdate,
  };
}

/** A client reads an absent time, and no null. */
export function withoutNulls<Times extends Pick<CallPart, 'started' | 'ended'>>(part: Times): Times {
  // Only null is replaced, so a time of 0 would stay. JSON then leaves the undefined fields out.
  return { ...part, started: part.started ?? undefined, ended: part.ended ?? undefined };
}
