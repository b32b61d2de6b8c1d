/*
 * Lets inner users ask to enter a room whose link works by approval and take the request back, and
 * lets administrators count, list and answer the requests. answerRoutes builds the same three
 * routes for accepting and for rejecting, and differs between them in the paths and in the
 * function it is given. That function gets one room at a time with requests of that room, after
 * administeredRoom has settled the right to answer them.
 */
import { z } from 'zod';
import { roomChat } from '../chats/Chat';
import { forbidden, found, Id, limitsOf, ok, paging, type ServerState, signedIn, USER_TYPE, type User } from '../core';
import {
  acceptRequests,
  cancelRequest,
  type JoinRequest,
  rejectRequests,
  requesterRecord,
  requestOf,
  requestsIn,
  submitRequest,
} from './joinRequests';
import { hasExpired } from './links';
import { administeredRoom, findRoom, roleOf } from './Room';

export const requestRoutes = [
  signedIn('POST /api/v2/room/:roomId/request', ({ state, params, me }) => {
    const room = found(findRoom(state, params.roomId), 'Room');
    // A guest asks by signing in with the link: this route takes no code.
    if (me.type !== USER_TYPE.inner || !room.link?.byApproveAccess || hasExpired(state, room.link)) {
      // One refusal covers guests, rooms without a link, links that admit at once and expired
      // links.
      throw forbidden('This room takes no requests');
    }
    // A member makes no request but still gets the room's ID.
    if (roleOf(state, room._id, me._id) === undefined) submitRequest(state, room, me);
    return ok({ roomID: roomChat(room._id).roomID });
  }),

  signedIn('DELETE /api/v2/room/:roomId/request', ({ state, params: { roomId }, me }) => {
    // The request is looked up by the caller's own id, so nobody can take back another's.
    cancelRequest(state, found(findRoom(state, roomId), 'Room'), found(requestOf(state, roomId, me._id), 'Request'));
    return ok();
  }),

  signedIn('GET /api/v2/request/room/:roomId/count', ({ state, params, me }) =>
    ok({ count: requestsIn(state, administeredRoom(state, params.roomId, me._id)._id).length }),
  ),

  signedIn(
    'GET /api/v2/request/list/room/:roomId',
    { query: z.object({ ...paging(12), keyword: z.string().toLowerCase().default('') }) },
    ({ state, params, query, me }) => {
      // The page is cut after the keyword filter. Cutting first would drop matches that stand
      // further down: with limit 12 and offset 12 the caller gets matches 13 to 24.
      const [limit, offset] = limitsOf(query.page, query.size);
      // The line break between name and login stops a keyword from matching across the end of one
      // and the start of the other.
      const list = requestsIn(state, administeredRoom(state, params.roomId, me._id)._id)
        .map(({ id, userId }) => ({ _id: id, user: requesterRecord(found(state.users.get(userId), 'User')) }))
        .filter(({ user }) => `${user.name}\n${user.login}`.toLowerCase().includes(query.keyword));
      return ok({ list: list.slice(offset, offset + limit) });
    },
  ),

  ...answerRoutes('accept', 'acceptAll', acceptRequests),
  ...answerRoutes('reject', 'clear', rejectRequests),
];

/** An administrator answers several requests, one, or all but some. */
function answerRoutes(verb: 'accept' | 'reject', verbForAll: 'acceptAll' | 'clear', answer: typeof acceptRequests) {
  /** Ids that were answered or taken back meanwhile are passed over. */
  function answerByIds(state: ServerState, me: User, ids: string[]) {
    // The ids travel as one JSON value, so the statement stays the same for any number of them.
    const sql = 'SELECT * FROM joinRequests WHERE id IN (SELECT value FROM json_each(?))';
    const requests = state.store.all<JoinRequest>(sql, JSON.stringify(ids));
    // Refuses only if none of the ids is found.
    found(requests[0], 'Request');
    // The ids may belong to several rooms, and the right is checked for each of them.
    for (const roomId of new Set(requests.map((request) => request.roomId))) {
      answer(
        state,
        administeredRoom(state, roomId, me._id),
        requests.filter((request) => request.roomId === roomId),
      );
    }
    return ok();
  }

  // The middle part of the path is a request's id for a single answer but a room's id for the
  // answer to all.
  return [
    signedIn(`POST /api/v2/request/${verb}`, { body: z.object({ ids: z.array(Id) }) }, ({ state, body, me }) =>
      answerByIds(state, me, body.ids),
    ),
    signedIn(`POST /api/v2/request/:requestId/${verb}`, ({ state, params, me }) =>
      answerByIds(state, me, [params.requestId]),
    ),
    signedIn(
      `POST /api/v2/request/:roomId/${verbForAll}`,
      { body: z.object({ excludeIds: z.array(Id).default([]) }) },
      ({ state, params, body, me }) => {
        // Unlike answering by ids, this does not refuse when nobody is waiting.
        const room = administeredRoom(state, params.roomId, me._id);
        answer(
          state,
          room,
          requestsIn(state, room._id).filter(({ id }) => !body.excludeIds.includes(id)),
        );
        return ok();
      },
    ),
  ];
}
