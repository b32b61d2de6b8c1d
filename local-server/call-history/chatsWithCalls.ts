import { CALL_STATUS, DIRECTION } from '../calls/Conference';
import { subjectOf } from '../chats/chatRecord';
import type { Entry } from '../chats/entries';
import type { CallSnapshot, ServerState } from '../core';
import { withoutNulls } from './storedCalls';

const IS_MISSED = `(status = ${CALL_STATUS.missed} AND typeDirection = ${DIRECTION.incoming} AND NOT isSeen)`;

interface ChatWithCalls extends Entry, Omit<CallSnapshot['users'][number], 'id'> {
  lastCallUpdate: number;
  missedCount: number;
}

/** The chats in which the user has calls left, each with the last of these. `rest` is SQL that follows the grouping. */
export function chatsWithCalls(
  state: ServerState,
  userId: string,
  { where = '', rest = '' } = {},
  ...values: (string | number)[]
): ChatWithCalls[] {
  return state.store.all(
    // With one max() alone, the other columns are those of its row.
    `SELECT entries.*, max(callParts.created), typeDirection, status, started, ended,
       coalesce(ended, started, callParts.created) AS lastCallUpdate,
       sum(${IS_MISSED}) AS missedCount
     FROM callParts JOIN entries USING (userId, roomID)
     WHERE userId = ? AND NOT isDeleted ${where} GROUP BY roomID ${rest}`,
    ...[userId, ...values],
  );
}

export function chatWithCalls(state: ServerState, userId: string, roomID: string): ChatWithCalls | undefined {
  return chatsWithCalls(state, userId, { where: 'AND roomID = ?' }, roomID)[0];
}

/** One row of the calls list. */
export function chatCallsRecord(state: ServerState, chat: ChatWithCalls) {
  return { ...callsOf(chat), ...subjectOf(state, chat) };
}

/** Not the id of the chat itself, which stands in another list. */
export function callsIdOf({ id }: Pick<Entry, 'id'>): string {
  return `calls-${id}`;
}

/** What a search hit says of its calls. */
export function callsOf(chat: ChatWithCalls) {
  const { roomID, chatId, chatType, isMuted, lastCallUpdate, missedCount } = chat;
  const { status, typeDirection, started, ended } = chat;
  return {
    ...{ _id: callsIdOf(chat), roomID, chatId, chatType, isMuted, lastUpdate: lastCallUpdate },
    lastConference: withoutNulls({ status, typeDirection, started, ended }),
    missedCount,
    lastUpdateMissedCount: missedCount ? lastCallUpdate : 0,
  };
}

export function countMissedCalls(state: ServerState, userId: string): number {
  const sql = `SELECT count(*) FROM callParts JOIN entries USING (userId, roomID) WHERE userId = ? AND NOT isDeleted AND ${IS_MISSED}`;
  return state.store.value(sql, userId) ?? 0;
}

export function markCallsSeen(state: ServerState, userId: string, roomID: string): void {
  const sql = `UPDATE callParts SET isSeen = 1 WHERE userId = ? AND NOT isDeleted AND roomID = ? AND ${IS_MISSED}`;
  state.store.run(sql, userId, roomID);
}
