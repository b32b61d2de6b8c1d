import { type ClientLine, found, invalid, perServer, type ServerState, type User } from '../../core';
import {
  CALL_STATUS,
  type Conference,
  changePlace,
  findPlace,
  isInCall,
  mediaOf,
  participantOf,
  placesIn,
  requireAdmin,
  sendToParticipants,
} from '../Conference';
import { obey } from '../people/appearance';
import { tellChange } from '../records';
import { sendRequests } from '../starting';
import { leave } from '../takingPart';
import type { MediaOff } from './mediaOff';

/** In an ordinary call everybody may do what a moderated one leaves to its administrators. */
function requireHost(state: ServerState, conference: Conference, userId: string): void {
  participantOf(state, conference, userId);
  if (conference.callType === 'conference') requireAdmin(state, conference, userId);
}

/** By user: what was switched off for those whose line was down. */
const unheardOf = perServer(() => new Map<string, { conferenceId: string }[]>());

/** Whoever comes back falls silent late, as the others take them to be. */
export function tellUnheard(state: ServerState, line: ClientLine): void {
  const orders = unheardOf(state).get(line.userId) ?? [];
  unheardOf(state).delete(line.userId);
  for (const order of orders) {
    const place = findPlace(state, order.conferenceId, line.userId);
    if (place && isInCall(place)) state.sendToLines([line], 'conference_modify_media', order);
  }
}

/** The participant's own client does the switching. */
export function turnOffMedia(
  state: ServerState,
  me: User,
  conference: Conference,
  userIds: string[],
  { media, secondaryMedia }: MediaOff,
): void {
  requireAdmin(state, conference, me._id);
  const places = userIds.map((userId) => participantOf(state, conference, userId));
  const order = { conferenceId: conference.id, media, secondaryMedia };
  state.sendTo(userIds, 'conference_modify_media', order);
  const unheard = unheardOf(state);
  for (const { userId, device } of places) {
    if (device && !state.lines.isOnline(userId)) unheard.set(userId, [...(unheard.get(userId) ?? []), order]);
  }
  state.store.afterCommit(() => {
    for (const { userId } of places) obey(state, conference, userId, { media, secondaryMedia });
  });
}

export function otherParticipants(state: ServerState, me: User, conference: Conference): string[] {
  const others = placesIn(state, conference.id).filter((place) => isInCall(place) && place.userId !== me._id);
  return others.map(({ userId }) => userId);
}

export function disconnect(state: ServerState, me: User, conference: Conference, userId: string): void {
  requireAdmin(state, conference, me._id);
  if (userId === me._id) throw invalid('Nobody disconnects themselves');
  participantOf(state, conference, userId);
  leave(state, conference, userId);
}

/** Both ways of naming somebody are announced by the media service's id. */
export function spotlight(
  state: ServerState,
  me: User,
  conference: Conference,
  { userId, veskoUserId }: { userId?: string; veskoUserId?: string },
): void {
  requireAdmin(state, conference, me._id);
  const place = placesIn(state, conference.id).find(
    (each) => isInCall(each) && (veskoUserId ? each.mediaId === veskoUserId : each.userId === userId),
  );
  const shown = found(place, 'Participant');
  const about = { conferenceId: conference.id, veskoUserId: shown.mediaId, userId: shown.userId };
  sendToParticipants(state, conference, 'conference_spotlite_participant', about);
}

/** Rings a member of the call who is not in it. */
export function callAgain(state: ServerState, me: User, conference: Conference, userId: string): void {
  requireHost(state, conference, me._id);
  const place = found(findPlace(state, conference.id, userId), 'Member');
  if (isInCall(place)) throw invalid('Already in the call');
  const fields = { status: CALL_STATUS.calling, isRung: 1, ended: null } as const;
  changePlace(state, place, fields);
  sendRequests(state, conference, [{ ...place, ...fields }]);
  sendToParticipants(state, conference, 'conference_call_repeated', { userId, conferenceId: conference.id });
  tellChange(state, conference);
}

/** Recording is a flag: nothing is recorded. All members hear of it, since some may be about to join. */
export function record(state: ServerState, me: User, conference: Conference, status: 0 | 1): void {
  requireHost(state, conference, me._id);
  if (conference.isRecording === status) return;
  const { id: confId } = conference;
  state.store.run('UPDATE conferences SET isRecording = ? WHERE id = ?', status, confId);
  state.store.afterCommit(() => mediaOf(state, conference)?.setRecording(status === 1));
  state.sendTo(
    placesIn(state, confId).map(({ userId }) => userId),
    'conference_record_participant',
    { confId, status, userId: me._id },
  );
}
