import { roomChat } from '../../chats/Chat';
import { found, idOf, type ServerState } from '../../core';
import { findRoom, membersOf } from '../../rooms/Room';
import { conferenceIn, participantOf, TARGET } from '../Conference';
import { showInCall } from '../inCall';
import { giveFloor, raiseHand } from '../moderation/hands';
import { callAsActor, joinAsActor } from './acting';
import { habitsOf } from './habits';

const ROOM = idOf('Town hall');
const [HOST, PRESENTER, NEWCOMER] = ['grace', 'samuel', 'anna'].map(idOf) as [string, string, string];
const SPEAKERS = ['benjamin', 'elena', 'yulia'].map(idOf);
const WITH_RAISED_HANDS = ['clara', 'kirill'].map(idOf);

/** The moderated conference that a newcomer finds running. It goes on when the newcomer leaves. */
export function openTownHall(state: ServerState): void {
  const room = findRoom(state, ROOM);
  if (!room || conferenceIn(state, roomChat(ROOM).roomID)) return;
  // Whoever is not selected hears of the call without a sound.
  const conference = callAsActor(state, HOST, { type: TARGET.room, target: ROOM, selectedParticipants: [HOST] });
  habitsOf(state).standing.add(conference.id);

  const listeners = membersOf(state, ROOM).filter(({ id }) => id !== HOST && id !== NEWCOMER);
  for (const { id } of listeners) {
    joinAsActor(state, conference.id, id, { sharesScreen: id === PRESENTER });
  }
  const host = found(state.users.get(HOST), 'User');
  for (const id of SPEAKERS) giveFloor(state, host, conference, id, true);
  for (const id of WITH_RAISED_HANDS) {
    const place = participantOf(state, conference, id);
    raiseHand(state, found(state.users.get(id), 'User'), conference, place);
  }
  // They would seem busy all day, and refuse the newcomer's calls.
  for (const id of [HOST, ...listeners.map((listener) => listener.id)]) showInCall(state, id, false);
}
