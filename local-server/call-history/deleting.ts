/*
 * Hides calls from one user's history by setting isDeleted on that user's own rows in callParts,
 * so the histories of the others stay as they are. Both functions touch ended calls only and then
 * send the user an event about what has gone. Deleting single calls can also leave a chat without
 * any, which is found by comparing the chats before and after the update.
 */
import { invalid, type ServerState, type User } from '../core';
import { callsIdOf, chatsWithCalls } from './chatsWithCalls';

const ENDED = '(SELECT id FROM heardCalls WHERE heardCalls.ended IS NOT NULL)';

/** Each user deletes for themselves, on all their devices. A running call stays. */
export function deleteCalls(state: ServerState, me: User, ids: string[]): void {
  const asked = JSON.stringify(ids);
  // Shared by the SELECT and the UPDATE, so both bind the user id first and the JSON array second.
  const mine = `userId = ? AND NOT isDeleted AND callId IN ${ENDED} AND callId IN (SELECT value FROM json_each(?))`;
  const calls = state.store.all<{ callId: string; roomID: string }>(
    `SELECT callId, roomID FROM callParts WHERE ${mine}`,
    ...[me._id, asked],
  );
  // Unknown, running and already deleted calls drop out quietly; an error comes only if no call is
  // left.
  if (calls.length === 0) throw invalid('None of these calls can be deleted');

  const before = chatsWithCalls(state, me._id);
  state.store.run(`UPDATE callParts SET isDeleted = 1 WHERE ${mine}`, me._id, asked);
  state.sendTo(me._id, 'conference_deleted', { ids: calls.map(({ callId }) => callId) });

  const left = chatsWithCalls(state, me._id).map(callsIdOf);
  const emptied = before.map(callsIdOf).filter((id) => !left.includes(id));
  if (emptied.length > 0) state.sendTo(me._id, 'callHistory_deleted', { ids: emptied });
}

/** Without ids, the whole history. */
export function deleteChatsWithCalls(state: ServerState, me: User, ids?: string[]): void {
  const chats = chatsWithCalls(state, me._id).filter((chat) => !ids || ids.includes(callsIdOf(chat)));
  // Clearing a whole history that is already empty is no error.
  if (ids && chats.length === 0) throw invalid('No such call history');
  state.store.run(
    `UPDATE callParts SET isDeleted = 1
     WHERE userId = ? AND callId IN ${ENDED} AND roomID IN (SELECT value FROM json_each(?))`,
    ...[me._id, JSON.stringify(chats.map(({ roomID }) => roomID))],
  );
  state.sendTo(me._id, 'callHistory_deleted', ids && { ids: chats.map(callsIdOf) });
}
