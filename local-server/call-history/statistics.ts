/*
 * Reports on ended calls: one route gives the totals of a call, the other a page of those who were
 * connected. Both go through statisticsFor, which finds the call, checks who is asking and only
 * then reads the participants. Connected means having a start time, so somebody who was only rung
 * counts among the users but not among the connected.
 */
import { z } from 'zod';
import { administers, chatOf } from '../chats/Chat';
import { CHAT_TYPE } from '../chats/entries';
import {
  type CallSnapshot,
  forbidden,
  found,
  limitsOf,
  ok,
  paging,
  type ServerState,
  signedIn,
  type User,
} from '../core';
import { findRoom } from '../rooms/Room';
import { partsOf } from './storedCalls';

export const statisticsRoutes = [
  signedIn('GET /api/v2/conference/:callId/statistics', ({ state, me, params: { callId } }) => {
    const { call, users, connected } = statisticsFor(state, me, callId);
    return ok({
      _id: call.id,
      userInitiate: call.userInitiate,
      typeUnion: call.typeUnion,
      created: call.created,
      ended: call.ended,
      callType: call.callType,
      targetId: call.targetId,
      duration: Number(call.ended) - call.created,
      usersCount: users.length,
      roomID: call.roomID,
      connectedUsersCount: connected.length,
      notConnectedUsersCount: users.length - connected.length,
    });
  }),

  signedIn(
    'GET /api/v2/conference/:callId/participants/statistics',
    { query: z.object(paging(7)) },
    ({ state, me, params: { callId }, query: { page, size } }) => {
      const { connected } = statisticsFor(state, me, callId);
      const [limit, offset] = limitsOf(page, size);
      // Cut out of the full list, because totalCount needs its length anyway.
      const list = connected.slice(offset, offset + limit).map((part) => participantRecord(state, part));
      return ok({ list, page, size, totalCount: connected.length });
    },
  ),
];

/** Of an ended call, for the members of its chat, or only for those who administer it. */
function statisticsFor(state: ServerState, me: User, callId: string) {
  // A running call is reported as not found, so `ended` is set for all that follows. The row
  // itself has no `users`, whatever its type says; they come from partsOf.
  const call = found(
    state.store.one<CallSnapshot>('SELECT * FROM heardCalls WHERE id = ? AND ended IS NOT NULL', callId),
    'Ended call',
  );
  const chat = chatOf(state, me, call.roomID);
  // Only a room can limit its statistics to administrators; in other chats the check below falls
  // away.
  const room = chat.chatType === CHAT_TYPE.room ? findRoom(state, chat.chatId) : undefined;
  if (room?.showCallStatisticsAdminsOnly && !administers(state, me, chat)) throw forbidden('Not an administrator');
  const users = partsOf(state, callId);
  return { call, users, connected: users.filter(({ started }) => started) };
}

function participantRecord(state: ServerState, { id, started, ended }: CallSnapshot['users'][number]) {
  const { name, type, avatar } = found(state.users.get(id), 'User');
  // Counts from the participant's own start, unlike the duration of the call: joining at 5000 and
  // leaving at 61000 gives 56000.
  return { _id: id, name, type, avatar, startedAt: started, endedAt: ended, duration: Number(ended) - Number(started) };
}
