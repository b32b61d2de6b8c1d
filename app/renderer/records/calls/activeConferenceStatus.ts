import { CALL_DIRECTIONS, CHAT_TYPES, CONFERENCE_STATE } from '../../core/consts';
import { conferenceOf } from '../chats';
import { getCallManager } from './callManager';

export interface ActiveConferenceStatus {
  isFinishing: boolean;
  /** The user is in this call, or on the way into it. */
  isTalking: boolean;
  /** It runs without the user. */
  isWaiting: boolean;
  isCalling: boolean;
  canJoin: boolean;
  isPrivate: boolean;
  isIncoming: boolean;
  /** The user's role bits in the call. */
  userStatus?: number;
}

/** How the user stands to the call of a room; nothing while it has none. */
export function activeConferenceStatus(roomID: string | null | undefined): ActiveConferenceStatus | undefined {
  const conference = conferenceOf(roomID);
  if (!conference) return undefined;
  const { status, typeUnion, userStatus, direction } = conference.attributes;
  const isTalking = getCallManager().isInCallOf(roomID);
  const isWaiting = status === CONFERENCE_STATE.talking && !isTalking;
  const isCalling = status === CONFERENCE_STATE.calling && !isTalking;
  const isIncoming = direction === CALL_DIRECTIONS.INCOMING;
  return {
    isFinishing: status === CONFERENCE_STATE.finishing,
    isTalking,
    isWaiting,
    isCalling,
    canJoin: isWaiting || (isCalling && isIncoming),
    isPrivate: typeUnion === CHAT_TYPES.PRIVATE,
    isIncoming,
    userStatus,
  };
}
