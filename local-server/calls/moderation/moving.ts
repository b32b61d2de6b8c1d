/*
 * Turns a private call into the call of a group while keeping its id. The refusals come before the
 * first write, so a refused move changes nothing; then the row is rewritten, members get places,
 * and the parties are told before the others are rung.
 */
import { roomChat } from '../../chats/Chat';
import { invalid, type ServerState, type User } from '../../core';
import { membersOf, ownRoom } from '../../rooms/Room';
import {
  type Conference,
  conferenceIn,
  findPlace,
  isInCall,
  isPrivate,
  participantOf,
  placesIn,
  TARGET,
} from '../Conference';
import { followRole } from '../people/appearance';
import { describeConference, tellChange } from '../records';
import { addPlace, callTypeOf, sendRequests } from '../starting';

/** A call between two goes on as the call of a group in which both are, and rings its other members. */
export function moveToRoom(state: ServerState, me: User, conference: Conference, roomId: string): void {
  participantOf(state, conference, me._id);
  if (!isPrivate(conference)) throw invalid('Only a private call can move');
  const room = ownRoom(state, roomId, me._id);
  const { roomID } = roomChat(room._id);
  const memberIds = membersOf(state, room._id).map(({ id }) => id);
  // Read before places are added, so it holds the original parties only.
  const parties = placesIn(state, conference.id);
  if (conferenceIn(state, roomID)) throw invalid('The group has a call already');
  if (!parties.every(({ userId }) => memberIds.includes(userId))) throw invalid('Somebody of the call is no member');

  // The order of these keys must match the placeholders of the statement below, which
  // `Object.values` fills.
  const fields = { roomID, typeUnion: TARGET.room, targetId: room._id, callType: callTypeOf(room) };
  const moved: Conference = { ...conference, ...fields };
  state.store.run(
    'UPDATE conferences SET roomID = ?, typeUnion = ?, targetId = ?, callType = ? WHERE id = ?',
    ...Object.values(fields),
    conference.id,
  );
  const newIds = memberIds.filter((id) => !findPlace(state, conference.id, id));
  for (const id of newIds) addPlace(state, moved, id, true);
  const describe = describeConference(state, moved);
  for (const { userId } of parties) {
    state.sendTo(userId, 'conference_moved', { confId: moved.id, roomID, confInfo: describe(userId) });
  }
  // Read anew to include the added members; a party who has not answered is rung too.
  sendRequests(
    state,
    moved,
    placesIn(state, moved.id).filter((place) => !isInCall(place)),
  );
  // The group's roles may differ, so the media follow after the commit.
  for (const place of parties) state.store.afterCommit(() => followRole(state, moved, place));
  tellChange(state, moved);
}
