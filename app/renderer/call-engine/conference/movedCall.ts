/*
 * Turns the notice of a move into the fields that make a private call's record a group's, filling
 * gaps in the notice with fallbacks.
 */
import { CALL_DIRECTIONS, CHAT_TYPES, userStatus } from '../../core/consts';
import type { ConferenceModel } from './ConferenceModel';

export interface MoveNotice {
  confId?: string;
  roomID: string;
  confInfo?: {
    targetId?: string;
    roomID?: string;
    userStatus?: number;
    created?: number;
    callType?: string;
    info?: { name?: string; usersCount?: number; avatar?: { thumbnail?: { nameOnServer?: string } } };
  };
}

/** What a private call's record becomes when the call has moved to a group. */
export function describeMovedCall({ roomID, confInfo = {} }: MoveNotice, model: ConferenceModel): object {
  const { info } = confInfo;
  const target = confInfo.targetId ?? confInfo.roomID;
  const picture = info?.avatar?.thumbnail?.nameOnServer;
  // The side that placed the private call gets the role of creator and administrator in the group,
  // whatever role the notice carries. The other side takes the role from the notice, which may be
  // undefined.
  const isCaller = model.get('direction') === CALL_DIRECTIONS.OUTGOING;
  return {
    roomID,
    typeUnion: CHAT_TYPES.ROOM,
    targetID: target,
    targetId: target,
    name: info?.name ?? '',
    usersCount: info?.usersCount ?? null,
    userStatus: isCaller ? userStatus.creatorAndAdministrator : confInfo.userStatus,
    ...(picture && { avatar: `room/${picture}` }),
    created: confInfo.created,
    supportedCallTypes: confInfo.callType,
  };
}
