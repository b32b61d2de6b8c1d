/*
 * Serves a user's call history over HTTP: the chats with calls, the calls within a chat, single
 * calls, missed counts and deletion. The handlers check what the request holds and leave the
 * reading and writing to the query functions, passing the id of the signed-in user along, so that
 * the answers come from that user's own rows. Opening the newest calls of a chat also writes, as
 * it marks the missed ones as seen.
 */
import { z } from 'zod';
import { chatOf } from '../chats/Chat';
import { countersOf } from '../chats/counters';
import { checked, found, Id, limitsOf, ok, type ServerState, signedIn } from '../core';
import { chatCallsRecord, chatsWithCalls, chatWithCalls, countMissedCalls, markCallsSeen } from './chatsWithCalls';
import { deleteCalls, deleteChatsWithCalls } from './deleting';
import { callRecord, ownCall, ownCalls } from './storedCalls';

const CHATS_PER_PAGE = 20;
const CALLS_PER_PAGE = 30;

/** A name without a value is no wish to delete everything. */
const Ids = z.union([Id, z.array(Id)]).transform((ids) => [ids].flat());

export const historyRoutes = [
  signedIn('GET /api/v2/user/missed', ({ state, me }) =>
    ok({ ...countersOf(state, me._id), conferenceCount: countMissedCalls(state, me._id) }),
  ),

  signedIn('GET /api/v2/user/callHistory/:page', ({ state, me, params: { page } }) => {
    // The roomID settles ties, so that chats with equal times keep their order from page to page.
    // The two placeholders take the limit and the offset, in this order.
    const rest = 'ORDER BY lastCallUpdate DESC, roomID LIMIT ? OFFSET ?';
    const chats = chatsWithCalls(state, me._id, { rest }, ...limitsOf(page, CHATS_PER_PAGE));
    const list = chats.map((chat) => chatCallsRecord(state, chat));
    // Counted over all chats, not just those on this page.
    return ok({ list, totalMissedCount: countMissedCalls(state, me._id) });
  }),

  signedIn('GET /api/v2/user/callHistory/chat/:roomID', ({ state, me, params: { roomID } }) => {
    const chat = chatWithCalls(state, me._id, roomID);
    return ok({ list: chat ? [chatCallsRecord(state, chat)] : [] });
  }),

  signedIn('DELETE /api/v2/user/callHistory', { query: z.object({ id: Ids.optional() }) }, ({ state, me, query }) => {
    // Without an id in the query this is undefined, which deletes the whole history.
    deleteChatsWithCalls(state, me, query.id);
    return ok();
  }),

  signedIn('GET /api/v2/user/conference/list/:roomID/:lastId/:direction', ({ state, me, params }) => {
    const { roomID, lastId, direction } = params;
    const isNew = checked(z.enum(['new', 'old']), direction) === 'new';
    chatOf(state, me, roomID);
    // Nothing is newer than the start value for "0", so the first request reads backwards from the
    // newest call. Calls created at 10, 20 and 30 are read as 30, 20, 10 and reversed, so the
    // client gets them oldest first, as on later "new" pages.
    const isFirst = isNew && lastId === '0';
    const calls = pageOfCalls(state, me._id, roomID, lastId, isNew && !isFirst);
    // No request says so: whoever opens the calls of a chat has seen them.
    if (isFirst) markCallsSeen(state, me._id, roomID);
    return ok({ conferences: (isFirst ? calls.reverse() : calls).map((call) => callRecord(state, call)) });
  }),

  // The client looks for the record inside a second `data`.
  signedIn('GET /api/v2/user/conference/:callId', ({ state, me, params: { callId } }) =>
    ok({ data: callRecord(state, found(ownCall(state, me._id, callId), 'Call')) }),
  ),

  signedIn('DELETE /api/v2/conference', { query: z.object({ id: Ids }) }, ({ state, me, query }) => {
    deleteCalls(state, me, query.id);
    return ok();
  }),
];

/** The calls next to one of the chat, which may have been deleted meanwhile; next to "0", the newest. */
function pageOfCalls(state: ServerState, userId: string, roomID: string, lastId: string, isForward: boolean) {
  // For "0" a time above that of every call, so that reading backwards starts at the newest.
  const created =
    lastId === '0'
      ? Number.MAX_SAFE_INTEGER
      : found(
          state.store.value<number>('SELECT created FROM callParts WHERE callId = ? AND userId = ?', lastId, userId),
          'Call',
        );
  // The pair is compared by time and then by id, so calls created at the same moment are neither
  // skipped nor repeated. With a, b and c all created at 500 and b as the last id, "<" gives a and
  // ">" gives c.
  const [sign, order] = isForward ? ['>', 'ASC'] : ['<', 'DESC'];
  const next = `AND callParts.roomID = ? AND (heardCalls.created, id) ${sign} (?, ?)
    ORDER BY heardCalls.created ${order}, id ${order} LIMIT ?`;
  return ownCalls(state, userId, next, roomID, created, lastId, CALLS_PER_PAGE);
}
