import { found, type ServerState, type User } from '../core';
import { type MediaParticipant, perform } from '../media';
import { samplePeople } from '../people/samplePeople';
import { admitToMedia, type Conference, findPlace, mediaOf, ownConference, type Place } from './Conference';
import type { MediaOff } from './mediaOff';
import { join } from './takingPart';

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

/** Somebody without a client answers the call, and is seen and heard in it. */
export function joinAsActor(state: ServerState, confId: string, userId: string, appearance?: Appearance): void {
  const own = ownConference(state, confId, userId);
  join(state, found(state.users.get(userId), 'User'), own);
  appear(state, own.conference, own.place, appearance);
}

export function appear(state: ServerState, conference: Conference, place: Place, appearance?: Appearance): void {
  admitToMedia(state, conference, place);
  state.store.afterCommit(() => changeAppearance(state, conference, place.userId, appearance));
}

/** What is not named is as at the first appearance: microphone and camera on, no screen. */
export function changeAppearance(
  state: ServerState,
  conference: Conference,
  userId: string,
  appearance: Appearance = {},
): void {
  const participant = actorIn(state, conference, userId);
  if (participant) perform(participant, { login: figureOf(found(state.users.get(userId), 'User')), ...appearance });
}

export function actorIn(state: ServerState, conference: Conference, userId: string): MediaParticipant | undefined {
  const place = findPlace(state, conference.id, userId);
  return place && mediaOf(state, conference)?.find(place.mediaId);
}

/** Somebody without a client does at once what a client would do. */
export function switchOff(
  state: ServerState,
  conference: Conference,
  userId: string,
  { media = {}, secondaryMedia = {} }: MediaOff,
): void {
  const participant = actorIn(state, conference, userId);
  if (participant?.line?.isLink !== false) return;
  const { primary, secondary } = participant.sending;
  changeAppearance(state, conference, userId, {
    hasMicrophone: primary.audio && media.audio !== 0,
    hasCamera: primary.video && media.video !== 0,
    sharesScreen: secondary.video && secondaryMedia.video !== 0,
  });
}
