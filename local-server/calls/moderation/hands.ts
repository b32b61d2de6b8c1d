/*
 * Handles raised hands and the floor in group calls. A hand is the time in `handRaisedAt` on a
 * place, and the floor is its `isTempSpeaker`; both are written first and announced afterwards.
 * Functions that take `me` check the rights, while `lowerHand` and `setFloor` take the change as
 * decided and only skip what is already so. Each change to the hands ends with a fresh count for
 * the participants.
 */
import { forbidden, invalid, type ServerState, type User } from '../../core';
import { findRoom, isAdmin } from '../../rooms/Room';
import {
  administersCall,
  type Conference,
  changePlace,
  isInCall,
  isPrivate,
  isSpeaker,
  type Place,
  participantOf,
  placesIn,
  requireAdmin,
  roleIn,
  sendToParticipants,
} from '../Conference';
import { followRole } from '../people/appearance';

export function countHands(state: ServerState, { id }: Conference): number {
  const sql = 'SELECT count(*) FROM places WHERE conferenceId = ? AND handRaisedAt IS NOT NULL';
  return state.store.value(sql, id) ?? 0;
}

/** A moderated room may keep the raised hands to those who can give the floor. */
export function seesHands(state: ServerState, conference: Conference, userId: string): boolean {
  // Nobody sees hands in a private call. In a regular call everybody does; in a moderated one the
  // room's setting may open them to all, and otherwise only administrators and speakers see them.
  // A room that is not found counts as not open.
  if (isPrivate(conference)) return false;
  const isOpen =
    conference.callType === 'regular_call' || findRoom(state, conference.targetId)?.showHandRaisedUsersToAll;
  const role = roleIn(state, conference, userId);
  return Boolean(isOpen) || isAdmin(role) || isSpeaker(role);
}

export function raiseHand(state: ServerState, me: User, conference: Conference, place: Place): void {
  if (isPrivate(conference)) throw invalid('There are no hands in a private call');
  if (!isInCall(place)) throw forbidden('Not in the call');
  // Raising a hand twice keeps the first time and sends no second event.
  if (place.handRaisedAt) return;
  const handRaisedAt = state.now();
  changePlace(state, place, { handRaisedAt });
  announce(state, conference, place, 'conference_hand_raised', { userName: me.name, handRaisedAt });
  announceCount(state, conference);
}

/** One's own, or with the right to give the floor to that person. */
export function lowerHandOf(state: ServerState, me: User, conference: Conference, userId: string): void {
  const place = participantOf(state, conference, userId);
  // Lowering one's own hand needs no role, so the ranks are compared only for somebody else's.
  if (userId !== me._id && !outranks(state, conference, me._id, userId)) throw forbidden('Not your hand');
  lowerHand(state, conference, place);
}

export function lowerHand(state: ServerState, conference: Conference, place: Place): void {
  if (!place.handRaisedAt) return;
  changePlace(state, place, { handRaisedAt: null });
  announce(state, conference, place, 'conference_hand_lowered');
  announceCount(state, conference);
}

export function lowerAllHands(state: ServerState, me: User, conference: Conference): void {
  requireAdmin(state, conference, me._id);
  // With no hand up, nobody is told anything.
  if (countHands(state, conference) === 0) return;
  // One statement and one event for all, instead of an announcement for each hand.
  state.store.run('UPDATE places SET handRaisedAt = NULL WHERE conferenceId = ?', conference.id);
  sendToParticipants(state, conference, 'conference_hand_lowered_all', { conferenceId: conference.id });
  announceCount(state, conference);
}

/** Lets somebody without a role speak in a moderated call, or takes that back. */
export function giveFloor(
  state: ServerState,
  me: User,
  conference: Conference,
  userId: string,
  isGiven: boolean,
): void {
  const place = participantOf(state, conference, userId);
  if (conference.callType !== 'conference') throw invalid('Everybody speaks in this call');
  // Not even an administrator gives the floor to himself, although `outranks` alone would allow
  // it.
  if (userId === me._id || !outranks(state, conference, me._id, userId)) throw forbidden('No right to give the floor');
  if (isSpeaker(roleIn(state, conference, userId))) throw invalid('A speaker has the floor');
  setFloor(state, conference, place, isGiven);
}

export function setFloor(state: ServerState, conference: Conference, place: Place, isGiven: boolean): void {
  // The place holds 1 or 0, so the boolean is turned into a number before comparing. A repeated
  // wish ends here without an event.
  if (place.isTempSpeaker === Number(isGiven)) return;
  changePlace(state, place, { isTempSpeaker: isGiven ? 1 : 0 });
  announce(state, conference, place, `conference_${isGiven ? 'set' : 'unset'}_as_temp_speaker`);
  // Waits for the commit, so the media side follows a floor that is really stored.
  state.store.afterCommit(() => followRole(state, conference, place));
}

/** Administrators stand above everybody, speakers above all but administrators. */
function outranks(state: ServerState, conference: Conference, userId: string, otherId: string): boolean {
  // A speaker stands above members and also above other speakers, but not above an administrator.
  // An administrator passes against anybody, another administrator included.
  const role = roleIn(state, conference, userId);
  return isAdmin(role) || (isSpeaker(role) && !administersCall(state, conference, otherId));
}

/** Whoever it is about hears it in any case. */
function announce(state: ServerState, conference: Conference, place: Place, event: string, more: object = {}): void {
  const about = { conferenceId: conference.id, userId: place.userId, veskoUserId: place.mediaId, ...more };
  // The event's name decides who hears it: those that begin with `conference_hand` go only to
  // whoever may see hands and to the person concerned, those about the floor to all in the call. A
  // new event about hands needs this prefix to stay as private.
  const isHand = event.startsWith('conference_hand');
  const listeners = placesIn(state, conference.id)
    .filter(isInCall)
    .map(({ userId }) => userId)
    .filter((userId) => !isHand || userId === place.userId || seesHands(state, conference, userId));
  state.sendTo(listeners, event, about);
}

/**
 * The bare number goes out without the filter of `seesHands`, so participants who may not see
 * whose hands are up still learn how many there are.
 */
function announceCount(state: ServerState, conference: Conference): void {
  const raisedHands = countHands(state, conference);
  sendToParticipants(state, conference, 'raised_hands_counter', { conferenceId: conference.id, raisedHands });
}
