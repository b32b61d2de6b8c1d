import { found, type ServerState, USER_TYPE, type User } from '../../core';
import { mirror, perform } from '../../media';
import { samplePeople } from '../../people/samplePeople';
import { admitToMedia, type Conference, findPlace, mediaOf, mediaRoleOf, type Place } from '../Conference';
import type { MediaOff } from '../moderation/mediaOff';

export interface Appearance {
  hasMicrophone?: boolean;
  hasCamera?: boolean;
  sharesScreen?: boolean;
}

const logins = samplePeople.map(([login]) => login);

/** Whoever has no clip borrows one, always the same. */
function figureOf({ _id, userid }: User): string {
  return logins.includes(userid) ? userid : (logins[Number.parseInt(_id.slice(0, 6), 16) % logins.length] as string);
}

function participantIn(state: ServerState, conference: Conference, userId: string) {
  const place = findPlace(state, conference.id, userId);
  return place && mediaOf(state, conference)?.find(place.mediaId);
}

/** Somebody without a client is seen and heard in the call. */
export function appear(state: ServerState, conference: Conference, place: Place, appearance?: Appearance): void {
  admitToMedia(state, conference, place);
  state.store.afterCommit(() => changeAppearance(state, conference, place.userId, appearance));
}

/** What is not named is as at the first appearance: whoever may speak has microphone and camera on, and shares no screen. */
export function changeAppearance(
  state: ServerState,
  conference: Conference,
  userId: string,
  appearance: Appearance = {},
): void {
  const user = found(state.users.get(userId), 'User');
  const participant = participantIn(state, conference, userId);
  if (!participant) return;
  const hasMicrophone = participant.role !== 'attendee';
  const hasCamera = hasMicrophone && user.type !== USER_TYPE.externalPhone;
  perform(participant, { login: figureOf(user), hasMicrophone, hasCamera, ...appearance });
}

/** Somebody who sends the other's own sound and picture back. */
export function mirrorOther(state: ServerState, conference: Conference, place: Place, otherId: string): void {
  admitToMedia(state, conference, place);
  state.store.afterCommit(() => {
    const media = mediaOf(state, conference);
    const [own, other] = [place.userId, otherId].map((userId) => participantIn(state, conference, userId));
    if (media && own && other) mirror(media, own, other);
  });
}

/** Does at once what a client would do: switches off what it is told to. */
export function obey(
  state: ServerState,
  conference: Conference,
  userId: string,
  { media = {}, secondaryMedia = {} }: MediaOff,
): void {
  const participant = participantIn(state, conference, userId);
  if (participant?.line?.isLink !== false) return;
  const { primary, secondary } = participant.sending;
  changeAppearance(state, conference, userId, {
    hasMicrophone: primary.audio && media.audio !== 0,
    hasCamera: primary.video && media.video !== 0,
    sharesScreen: secondary.video && secondaryMedia.video !== 0,
  });
}

/**
 * Brings the media service in line after a change of role or floor. Whoever has no client speaks with the right to it,
 * and falls silent without.
 */
export function followRole(state: ServerState, conference: Conference, place: Place): void {
  const participant = mediaOf(state, conference)?.find(place.mediaId);
  const role = mediaRoleOf(state, conference, findPlace(state, conference.id, place.userId) ?? place);
  if (!participant || participant.role === role) return;
  const hasNewRights = (participant.role === 'attendee') !== (role === 'attendee');
  participant.change({ role });
  if (hasNewRights && participant.line?.isLink === false) changeAppearance(state, conference, place.userId);
}
