import { CALL_DIRECTIONS, CONFERENCE_STATE } from '../../core/consts';
import type { OutgoingCall } from '../../records/calls';
import type { CreatedConference } from '../conference/ConferenceService';
import type { ConferenceAttributes } from '../conference/records';

export type CompleteWish = OutgoingCall & Required<Pick<OutgoingCall, 'targetID' | 'typeMedia' | 'typeUnion'>>;

export function isCompleteWish(call: OutgoingCall | null | undefined): call is CompleteWish {
  return Boolean(call?.targetID) && typeof call?.typeMedia === 'number' && typeof call.typeUnion === 'number';
}

function avatarOf({ isExternal, avatar }: OutgoingCall, { targetUser }: CreatedConference): string | null {
  const thumbnail = isExternal && targetUser?.avatar?.thumbnail?.nameOnServer;
  return thumbnail ? `user/${thumbnail}` : (avatar ?? null);
}

/** The record of a call that the server has just made for the user, or had already. What the wish leaves open, the server fills in. */
export function dialledConference(wish: OutgoingCall, created: CreatedConference): ConferenceAttributes {
  const { confId, confInfo, userStatus, participantToken, availableConfExist: isRunning } = created;
  const { callType = wish.callType, userInitiate } = confInfo;
  const wished = Object.fromEntries(Object.entries(wish).filter(([, value]) => value !== undefined && value !== null));
  return {
    ...confInfo,
    ...wished,
    _id: confId,
    userInitiate,
    // The room decides, whatever was asked for.
    callType,
    userStatus,
    status: isRunning ? CONFERENCE_STATE.talking : CONFERENCE_STATE.calling,
    direction: isRunning ? CALL_DIRECTIONS.INCOMING : CALL_DIRECTIONS.OUTGOING,
    participantToken,
    avatar: avatarOf(wish, created),
  };
}
