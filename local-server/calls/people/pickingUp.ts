import { found, idOf, type ServerState, USER_TYPE } from '../../core';
import { CALL_STATUS, type Conference, isInCall, isPrivate, ownConference, type Place, placesIn } from '../Conference';
import { join, REJECT_TYPE, refuse } from '../takingPart';
import { appear, mirrorOther } from './appearance';
import { habitsOf, later } from './habits';

const BUSY_MOOD = 6;
const GROUP_SIZE = 4;
/** Sends the caller's own sound and picture back. */
const MIRROR = idOf('liam');
/** Never picks up when called alone, and calls back. */
export const CALLS_BACK = idOf('hannah');

/** Whoever is rung and has no client picks up after a while, or refuses. Into a group call come a few. */
export function pickUpSoon(state: ServerState, conference: Conference, rung: Place[]): void {
  const { pauseMs } = habitsOf(state);
  if (pauseMs === undefined) return;
  const idle = rung.filter(({ userId, isRung }) => isRung && !state.lines.hasWindow(userId));
  const busy = idle.filter(({ userId }) => isBusy(state, userId));
  const free = idle.filter((place) => !busy.includes(place) && !(isPrivate(conference) && place.userId === CALLS_BACK));
  const refuseOne = ({ userId }: Place) =>
    answer(state, conference, userId, (own) =>
      refuse(state, found(state.users.get(userId), 'User'), own, REJECT_TYPE.busy),
    );
  for (const place of busy) later(state, pauseMs, () => refuseOne(place));
  for (const [index, { userId }] of free.slice(0, GROUP_SIZE).entries()) {
    later(state, pauseMs * (1 + index / 2), () => pickUp(state, conference, userId));
  }
}

function isBusy(state: ServerState, userId: string): boolean {
  const { mood, doNotDisturb, inCall, type } = found(state.users.get(userId), 'User');
  return type === USER_TYPE.inner && (mood.type === BUSY_MOOD || doNotDisturb || inCall === 1);
}

function pickUp(state: ServerState, conference: Conference, userId: string): void {
  answer(state, conference, userId, (own) => {
    join(state, found(state.users.get(userId), 'User'), own);
    const caller = placesIn(state, conference.id).find((place) => isInCall(place) && place.userId !== userId);
    if (userId === MIRROR && isPrivate(conference) && caller)
      mirrorOther(state, own.conference, own.place, caller.userId);
    else appear(state, own.conference, own.place);
  });
}

/** Only while it still rings: the user may have signed in and answered meanwhile. */
function answer(
  state: ServerState,
  { id }: Conference,
  userId: string,
  act: (own: ReturnType<typeof ownConference>) => void,
): void {
  const own = ownConference(state, id, userId);
  if (own.place.status === CALL_STATUS.calling && !state.lines.hasWindow(userId)) act(own);
}
