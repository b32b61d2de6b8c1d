import { roomChat } from '../chats/Chat';
import { perServer, type ServerState } from '../core';
import { membersOf, type Room } from '../rooms/Room';
import { conferenceIn, findPlace, placesIn } from './Conference';
import { endConference } from './ending';
import { followRole } from './people/appearance';
import { addPlace, sendRequests } from './starting';
import { leave } from './takingPart';

const farewellsOf = perServer(() => new Set<string>());

/** Whether the client of somebody who was taken out of a call with its room may still say farewell to it. Once. */
export function takeFarewell(state: ServerState, conferenceId: string, userId: string): boolean {
  return !findPlace(state, conferenceId, userId) && farewellsOf(state).delete(`${conferenceId} ${userId}`);
}

/** Brings the room's running call in line with its members: newcomers are rung, and whoever was removed is out. */
export function followRoom(state: ServerState, { _id }: Room): void {
  const conference = conferenceIn(state, roomChat(_id).roomID);
  if (!conference) return;
  const memberIds = new Set(membersOf(state, _id).map(({ id }) => id));
  const places = placesIn(state, conference.id);
  for (const { userId } of places.filter((place) => !memberIds.has(place.userId))) {
    leave(state, conference, userId);
    state.store.run('DELETE FROM places WHERE conferenceId = ? AND userId = ?', conference.id, userId);
    farewellsOf(state).add(`${conference.id} ${userId}`);
  }
  const newIds = [...memberIds].filter((id) => !places.some(({ userId }) => userId === id));
  if (!conferenceIn(state, conference.roomID)) return;
  for (const id of newIds) addPlace(state, conference, id, true);
  if (conference.hasRung && newIds.length > 0) {
    sendRequests(
      state,
      conference,
      newIds.flatMap((id) => findPlace(state, conference.id, id) ?? []),
    );
  }
  for (const place of places) state.store.afterCommit(() => followRole(state, conference, place));
}

export function endCallOf(state: ServerState, room: Room): void {
  const conference = conferenceIn(state, roomChat(room._id).roomID);
  if (conference) endConference(state, conference);
}
