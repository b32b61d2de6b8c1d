import { type CallSnapshot, found, type ServerState, type User } from '../core';
import { findRoom } from '../rooms/Room';
import { type Conference, isPrivate, type Place, placesIn, roleIn } from './Conference';

const AUDIO = 1;

const asParty = ({ _id, name, avatar, color, type }: User) => ({ _id, name, avatar, color, type });

const times = ({ started, ended }: Place) => ({ started: started ?? undefined, ended: ended ?? undefined });

/** Gives the call as each user sees it. What they share is read once. */
export function describeConference(state: ServerState, conference: Conference) {
  const { id, mediaId, hasRung: _hasRung, seenAt: _seenAt, isRecording, ...fields } = conference;
  const places = placesIn(state, id);
  const user = (userId: string) => asParty(found(state.users.get(userId), 'User'));
  const room = isPrivate(conference) ? undefined : found(findRoom(state, conference.targetId), 'Room');
  const initiator = user(conference.userInitiate);
  const target = room ? undefined : user(conference.targetId);
  const shared = {
    ...fields,
    _id: id,
    veskoConfId: mediaId,
    chatID: conference.roomID,
    userID: conference.userInitiate,
    typeMedia: AUDIO,
    recording: isRecording === 1,
    usersCount: places.length,
    users: places.map((place) => ({
      id: place.userId,
      start: place.started ?? conference.created,
      ...times(place),
      status: place.status,
      typeDirection: place.typeDirection,
      veskoConfId: mediaId,
    })),
  };

  return (userId: string) => {
    const userStatus = roleIn(state, conference, userId);
    const { name, avatar } = room ?? found(target?._id === userId ? initiator : target, 'User');
    const place = places.find((each) => each.userId === userId);
    return {
      ...shared,
      name,
      avatar: `${room ? 'room' : 'user'}/${avatar.thumbnail.nameOnServer}`,
      info: { name, avatar, usersCount: places.length, initiator, user: target },
      room: room && { _id: room._id, name, users: [{ id: userId, status: userStatus }] },
      userStatus,
      isTempSpeaker: place?.isTempSpeaker === 1,
      ...(place?.isRung === 0 && { silentNotification: true }),
    };
  };
}

/** Ends the running change of a call: whoever keeps a history learns of it. */
export function tellChange(state: ServerState, conference: Conference, ended?: number): void {
  const { id, roomID, typeUnion, targetId, callType, userInitiate, created } = conference;
  const call: CallSnapshot = {
    ...{ id, roomID, typeUnion, targetId, callType, userInitiate, created, ended },
    typeMedia: AUDIO,
    users: placesIn(state, id)
      .filter(({ isRung, started }) => isRung || started !== null)
      .map((place) => ({
        id: place.userId,
        typeDirection: place.typeDirection,
        status: place.status,
        ...times(place),
      })),
  };
  state.tellCallChange(call);
}
