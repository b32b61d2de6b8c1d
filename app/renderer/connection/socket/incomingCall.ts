/*
 * Flattens the payload of a call invitation into one record by spreading layers, each overwriting
 * the one before: the conference's fields, general values from its info, what describes the other
 * side, then the payload. Nested values are read through asRecord, so a missing info or avatar
 * gives empty values.
 */
import { CHAT_TYPES } from '../../core/consts';
import { asRecord } from '../session';

type Fields = Record<string, unknown>;

function avatarPath(folder: 'user' | 'room', owner: Fields): string | null {
  const { nameOnServer } = asRecord(asRecord(owner.avatar).thumbnail);
  return nameOnServer ? `${folder}/${nameOnServer}` : null;
}

function describeTarget(conference: Fields, info: Fields, ownId: string | null): Fields {
  if (conference.typeUnion === CHAT_TYPES.PRIVATE) {
    const targetID = conference.targetId || conference.userID;
    // A private call aimed at the own id is shown under its initiator: with targetId 'me' and
    // ownId 'me', the name is the caller's.
    const otherParty = asRecord(targetID === ownId ? info.initiator : info.user);
    return { targetID, name: otherParty.name ?? '', avatar: avatarPath('user', otherParty), usersCount: 1 };
  }
  if (conference.typeUnion === CHAT_TYPES.ROOM || conference.typeUnion === CHAT_TYPES.CHANNEL) {
    return { targetID: conference.targetId || conference.roomID, avatar: avatarPath('room', info) };
  }
  return {};
}

/** The call record of a "conference_request". The payload's own fields win. */
export function toIncomingCall(payload: Fields, ownId: string | null): Fields {
  const { deletedFor: _deletedFor, info: givenInfo, ...conference } = asRecord(payload.confInfo);
  const info = asRecord(givenInfo);
  return {
    ...conference,
    id: payload.confId,
    name: info.name ?? '',
    usersCount: info.usersCount ?? null,
    roomID: payload.roomID,
    userStatus: payload.userStatus,
    ...describeTarget(conference, info, ownId),
    ...payload,
  };
}
