import { CALL_DIRECTIONS, CHAT_TYPES, CONFERENCE_STATE } from '../../../core/consts';
import { injector } from '../../../core/injector';
import { conferenceOf } from './followConferences';

/** What chats ask of the call manager, which lies on a higher floor. */
interface CallState {
  isCalling: boolean;
  getActiveCallRoomId(): string | null | undefined;
}

export function callState(): CallState | undefined {
  const key = 'call.manager' as never;
  return injector.has(key) ? (injector.get(key) as CallState) : undefined;
}

export type ActiveConference = NonNullable<ReturnType<typeof activeConferenceOf>>;

/** How the user stands to the room's conference; nothing when none runs there. */
export function activeConferenceOf(roomID: string | null | undefined) {
  const conference = conferenceOf(roomID);
  if (!conference) return undefined;
  const { status, typeUnion, userStatus, direction } = conference.attributes;
  const isTalking = callState()?.getActiveCallRoomId() === roomID;
  return {
    isFinishing: status === CONFERENCE_STATE.finishing,
    isTalking,
    isWaiting: status === CONFERENCE_STATE.talking && !isTalking,
    isCalling: status === CONFERENCE_STATE.calling && !isTalking,
    isPrivate: typeUnion === CHAT_TYPES.PRIVATE,
    userStatus: userStatus as number | undefined,
    isIncoming: direction === CALL_DIRECTIONS.INCOMING,
  };
}
