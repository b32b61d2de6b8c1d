import { type CallSnapshot, found, type ServerState } from '../../core';
import { CALL_STATUS, DIRECTION, findConference, isInCall, mediaOf, placesIn, TARGET } from '../Conference';
import { endConference } from '../ending';
import { callAsActor } from './acting';
import { habitsOf, later } from './habits';
import { CALLS_BACK } from './pickingUp';

const PAUSES_UNTIL_RETURN = 4;

/** Sample people leave with the last one who has a client, and return a call that they have missed. */
export function mindManners(state: ServerState, call: CallSnapshot): void {
  const { pauseMs, standing } = habitsOf(state);
  if (pauseMs === undefined || standing.has(call.id)) return;
  if (call.ended === undefined) {
    if (isDeserted(state, call.id)) later(state, 0, () => endDeserted(state, call.id));
    return;
  }
  const hasMissedIt = call.users.some(
    ({ id, status, typeDirection }) =>
      id === CALLS_BACK && status === CALL_STATUS.missed && typeDirection === DIRECTION.incoming,
  );
  if (hasMissedIt && call.typeUnion === TARGET.person) {
    returnCall(state, call.userInitiate, pauseMs * PAUSES_UNTIL_RETURN);
  }
}

/** Everybody in the call is an actor of the media service's. */
function isDeserted(state: ServerState, confId: string): boolean {
  const conference = findConference(state, confId);
  const media = conference && mediaOf(state, conference);
  const participants = placesIn(state, confId).filter(isInCall);
  return participants.every(({ mediaId }) => media?.find(mediaId)?.line?.isLink === false);
}

function endDeserted(state: ServerState, confId: string): void {
  const conference = findConference(state, confId);
  if (conference && isDeserted(state, confId)) endConference(state, conference);
}

/** As soon as the other is free, as long as they are there at all. */
function returnCall(state: ServerState, callerId: string, delayMs: number): void {
  later(state, delayMs, () => {
    if (!state.lines.hasWindow(callerId)) return;
    const { inCall } = found(state.users.get(callerId), 'User');
    if (inCall) returnCall(state, callerId, delayMs);
    else callAsActor(state, CALLS_BACK, { type: TARGET.person, target: callerId });
  });
}
