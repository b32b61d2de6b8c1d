import { found, limitsOf, type ServerState, USER_TYPE, type User } from '../core';
import { isAdmin } from '../rooms/Room';
import { type Conference, isSpeaker, mediaOf, type Place, placesIn, roleIn } from './Conference';

const GROUP_BY_TYPE = {
  [USER_TYPE.inner]: 'innerOnline',
  [USER_TYPE.guest]: 'link',
  [USER_TYPE.externalPhone]: 'phone',
} as const;

type Group = 'moderators' | 'speakers' | 'attendees' | 'innerOnline' | 'link' | 'phone' | 'notConnected';

const asBits = ({ audio, video }: { audio: boolean; video: boolean }) => ({
  audio: Number(audio),
  video: Number(video),
});

/** Somebody as the lists of a call show them. */
function rosterEntry(state: ServerState, conference: Conference, place: Place) {
  const participant = mediaOf(state, conference)?.find(place.mediaId);
  const { primary, secondary } = participant?.sending ?? {};
  return {
    ...found(state.users.get(place.userId), 'User'),
    veskoUserId: place.mediaId,
    confId: conference.id,
    userStatus: roleIn(state, conference, place.userId),
    isTempSpeaker: place.isTempSpeaker,
    handRaisedAt: place.handRaisedAt,
    docSharingId: place.docSharingId,
    media: primary && asBits(primary),
    secondaryMedia: secondary && asBits(secondary),
    isConnected: participant?.isOnline ?? false,
  };
}

type Entry = ReturnType<typeof rosterEntry>;

/** Clients of older servers expect everybody without a role in one group. */
export function rosterOf(state: ServerState, conference: Conference, isOldFormat: boolean, mediaId?: string) {
  const places = placesIn(state, conference.id);
  const participants: Record<Group, Omit<Entry, 'isConnected'>[]> = isOldFormat
    ? ({ moderators: [], speakers: [], attendees: [], notConnected: [] } as never)
    : ({ moderators: [], speakers: [], innerOnline: [], link: [], phone: [], notConnected: [] } as never);
  for (const place of places.filter((each) => !mediaId || each.mediaId === mediaId)) {
    const { isConnected, ...entry } = rosterEntry(state, conference, place);
    const group = isConnected ? groupOf(conference, entry) : 'notConnected';
    participants[isOldFormat && !(group in participants) ? 'attendees' : group].push(entry);
  }
  return { participants, userCount: places.length, allParticipants: !mediaId };
}

function groupOf(
  { callType }: Conference,
  { userStatus, isTempSpeaker, type }: Pick<User, 'type'> & Partial<Entry>,
): Group {
  if (callType === 'conference' && isAdmin(userStatus)) return 'moderators';
  if (callType === 'conference' && (isSpeaker(userStatus ?? 0) || isTempSpeaker)) return 'speakers';
  return GROUP_BY_TYPE[type];
}

/** Oldest first. */
export function listHands(
  state: ServerState,
  conference: Conference,
  { page, size, keyword, ids }: { page: number; size: number; keyword: string; ids: string[] },
) {
  const hands = placesIn(state, conference.id)
    .filter(({ userId, handRaisedAt }) => handRaisedAt !== null && (ids.length === 0 || ids.includes(userId)))
    .sort((one, other) => Number(one.handRaisedAt) - Number(other.handRaisedAt))
    // The people of the standing conference are in it, too, though they may be called.
    .map((place) => ({ ...rosterEntry(state, conference, place), inCall: 1 }))
    .filter(({ name }) => name.toLowerCase().includes(keyword));
  const [limit, offset] = limitsOf(page, size);
  return { list: hands.slice(offset, offset + limit), page, size, totalCount: hands.length };
}

/** What a tile shows of somebody. */
export function infoOf(state: ServerState, conference: Conference, place: Place) {
  const { name, avatar, type, color } = found(state.users.get(place.userId), 'User');
  return {
    ...{ veskoUserId: place.mediaId, userId: place.userId, name, avatar, type, color },
    userStatus: roleIn(state, conference, place.userId),
    handRaisedAt: place.handRaisedAt,
    isTempSpeaker: place.isTempSpeaker,
  };
}
