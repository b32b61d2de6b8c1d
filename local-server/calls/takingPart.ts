import type { ClientLine, ServerState, User } from '../core';
import {
  admitToMedia,
  CALL_STATUS,
  type Conference,
  changePlace,
  DIRECTION,
  findPlace,
  GROUP_RINGING_MS,
  isInCall,
  isPrivate,
  mediaOf,
  type Place,
  placesIn,
} from './Conference';
import { endConference } from './ending';
import { showInCall } from './inCall';
import { endSharing } from './moderation/documents';
import { lowerHand, setFloor } from './moderation/hands';
import { tellChange } from './records';

export const REJECT_TYPE = { busy: 2, refused: 3 } as const;

/** Tells the client that acted "..._mine", and the user's other ones "..._mine_another". */
function answerOwnLines(
  state: ServerState,
  userId: string,
  line: ClientLine | undefined,
  command: string,
  confId: string,
  secret: object = {},
): void {
  const others = state.lines.of(userId).filter((each) => each !== line);
  if (line) state.sendToLines([line], `${command}_mine`, { confId, ...secret });
  state.sendToLines(others, `${command}_mine_another`, { confId });
}

export function join(
  state: ServerState,
  me: User,
  { conference, place }: { conference: Conference; place: Place },
  line?: ClientLine,
): void {
  const { id: confId } = conference;
  const now = state.now();
  changePlace(state, place, {
    ...{ status: CALL_STATUS.talking, started: place.started ?? now, ended: null },
    device: line?.processId ?? null,
  });
  const others = placesIn(state, confId).filter(({ userId }) => userId !== me._id);
  const caller = others.find((other) => isInCall(other) && other.status === CALL_STATUS.calling);
  if (caller) {
    changePlace(state, caller, { status: CALL_STATUS.talking, started: now });
    showInCall(state, caller.userId, true);
  }
  const participantToken = admitToMedia(state, conference, place);
  answerOwnLines(state, me._id, line, 'conference_answer', confId, { participantToken });
  const answer = { confId, userId: me._id, veskoUserId: place.mediaId };
  state.sendTo(
    others.map(({ userId }) => userId),
    'conference_answer_participant',
    answer,
  );
  showInCall(state, me._id, true);
  tellChange(state, conference);
}

/** The clocks of client and server need not keep quite the same time. */
const CLOCK_TOLERANCE_MS = 500;

/** A client refuses a group's call in the same words when nobody has touched it until it rang no longer. */
function hasRungOut(state: ServerState, conference: Conference, { rungAt }: Place): boolean {
  return !isPrivate(conference) && rungAt !== null && state.now() - rungAt >= GROUP_RINGING_MS - CLOCK_TOLERANCE_MS;
}

/**
 * Nobody refuses a group's call for those whom it has not reached, or whose client went while it rang: they have missed it
 * once it can ring nowhere any more, which a client that came last begins to do just before it has rung out elsewhere.
 */
export function missRungOut(state: ServerState, conference: Conference, places: Place[]): void {
  if (isPrivate(conference) || !conference.hasRung) return;
  const now = state.now();
  const since = ({ rungAt }: Place) => rungAt ?? conference.created;
  const missed = places.filter(
    (place) =>
      place.isRung &&
      place.status === CALL_STATUS.calling &&
      !isInCall(place) &&
      now - since(place) >= 2 * GROUP_RINGING_MS,
  );
  for (const place of missed) {
    changePlace(state, place, { status: CALL_STATUS.missed, ended: since(place) + GROUP_RINGING_MS });
  }
  if (missed.length > 0) tellChange(state, conference);
}

/** Only who has been rung and has not answered can refuse. A group call stays open to them. */
export function refuse(
  state: ServerState,
  me: User,
  { conference, place }: { conference: Conference; place: Place },
  rejectType: number,
  line?: ClientLine,
): void {
  if (place.status !== CALL_STATUS.calling || place.typeDirection === DIRECTION.outgoing) return;
  const isMissed = rejectType === REJECT_TYPE.busy || hasRungOut(state, conference, place);
  const status = isMissed ? CALL_STATUS.missed : CALL_STATUS.rejected;
  changePlace(state, place, { status, ended: state.now() });
  answerOwnLines(state, me._id, line, 'conference_reject', conference.id);
  if (isPrivate(conference)) endConference(state, conference);
  else tellChange(state, conference);
}

/** The last one to leave ends the call, and in a call of two everybody is the last. */
export function leave(state: ServerState, conference: Conference, userId: string, line?: ClientLine): void {
  const place = findPlace(state, conference.id, userId);
  if (!place || !isInCall(place)) return;
  const { id: confId } = conference;
  const others = placesIn(state, confId).filter((other) => other.userId !== userId);
  lowerHand(state, conference, place);
  setFloor(state, conference, place, false);
  endSharing(state, conference, place);
  const status = place.status === CALL_STATUS.talking ? CALL_STATUS.finished : CALL_STATUS.missed;
  changePlace(state, place, { status, ended: state.now(), device: null });
  state.store.afterCommit(() => mediaOf(state, conference)?.expel(place.mediaId));

  state.sendToLines(line ? [line] : state.lines.of(userId), 'conference_exit_mine', { confId });
  state.sendTo(
    others.map((other) => other.userId),
    'conference_exit_participant',
    { confId, userId, veskoUserId: place.mediaId },
  );
  showInCall(state, userId, false);
  if (isPrivate(conference) || !others.some(isInCall)) endConference(state, conference);
  else tellChange(state, conference);
}
