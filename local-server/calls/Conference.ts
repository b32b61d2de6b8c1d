import { forbidden, found, type ServerState } from '../core';
import { type MediaParticipant, mediaServiceOf } from '../media';
import { isAdmin, ROLE, roleOf } from '../rooms/Room';

/** What a call is with. */
export const TARGET = { phone: 0, person: 1, room: 3 } as const;
export const CALL_STATUS = { calling: 1, talking: 2, missed: 4, finished: 5, rejected: 6 } as const;
export const DIRECTION = { incoming: 1, outgoing: 2 } as const;
/** As long as the clients let a group's call ring. */
export const GROUP_RINGING_MS = 20_000;

/** One running call. A chat has one at most; a call that is over leaves nothing here. */
export interface Conference {
  id: string;
  /** Its id in the media service. */
  mediaId: string;
  roomID: string;
  typeUnion: (typeof TARGET)[keyof typeof TARGET];
  targetId: string;
  callType: 'regular_call' | 'conference';
  userInitiate: string;
  created: number;
  /** 0 until the caller's client shows that it is calling. */
  hasRung: 0 | 1;
  isRecording: 0 | 1;
  /** When somebody was last in it; kept for the end that a crash of the server makes. */
  seenAt: number;
}

/** Somebody's place in a call. Everybody who may join has one. */
export interface Place {
  conferenceId: string;
  userId: string;
  /** The participant's id in the media service. */
  mediaId: string;
  typeDirection: number;
  status: number;
  /** 0 for those who are told of the call without a sound. */
  isRung: 0 | 1;
  /** Since when it rings at any of the user's clients. */
  rungAt: number | null;
  started: number | null;
  ended: number | null;
  /** The process id of the client that is in the call. */
  device: string | null;
  handRaisedAt: number | null;
  isTempSpeaker: 0 | 1;
  /** The document that this participant shows to all. */
  docSharingId: string | null;
}

export const conferenceTables = `
  CREATE TABLE conferences (
    id TEXT PRIMARY KEY, mediaId TEXT NOT NULL, roomID TEXT NOT NULL UNIQUE, typeUnion INTEGER NOT NULL,
    targetId TEXT NOT NULL, callType TEXT NOT NULL, userInitiate TEXT NOT NULL, created INTEGER NOT NULL,
    hasRung INTEGER NOT NULL DEFAULT 0, isRecording INTEGER NOT NULL DEFAULT 0,
    seenAt INTEGER NOT NULL
  );
  CREATE TABLE places (
    conferenceId TEXT NOT NULL REFERENCES conferences ON DELETE CASCADE, userId TEXT NOT NULL, mediaId TEXT NOT NULL,
    typeDirection INTEGER NOT NULL, status INTEGER NOT NULL, isRung INTEGER NOT NULL, rungAt INTEGER, started INTEGER,
    ended INTEGER, device TEXT, handRaisedAt INTEGER, isTempSpeaker INTEGER NOT NULL DEFAULT 0, docSharingId TEXT,
    UNIQUE (conferenceId, userId)
  );
  CREATE INDEX placesByUser ON places (userId);`;

export function findConference(state: ServerState, id: string): Conference | undefined {
  return state.store.one('SELECT * FROM conferences WHERE id = ?', id);
}

export function conferenceIn(state: ServerState, roomID: string): Conference | undefined {
  return state.store.one('SELECT * FROM conferences WHERE roomID = ?', roomID);
}

export function runningConferences(state: ServerState): Conference[] {
  return state.store.all('SELECT * FROM conferences');
}

/** In the order in which they came. */
export function placesIn(state: ServerState, conferenceId: string): Place[] {
  return state.store.all('SELECT * FROM places WHERE conferenceId = ? ORDER BY rowid', conferenceId);
}

export function findPlace(state: ServerState, conferenceId: string, userId: string): Place | undefined {
  return state.store.one('SELECT * FROM places WHERE conferenceId = ? AND userId = ?', conferenceId, userId);
}

/** Tells nobody. */
export function changePlace(state: ServerState, place: Place, fields: Partial<Place>): void {
  const names = Object.keys(fields).map((name) => `${name} = ?`);
  state.store.run(
    `UPDATE places SET ${names} WHERE conferenceId = ? AND userId = ?`,
    ...Object.values(fields),
    place.conferenceId,
    place.userId,
  );
}

/** A call that the user may take part in, with the user's own place. */
export function ownConference(state: ServerState, conferenceId: string, userId: string) {
  const conference = found(findConference(state, conferenceId), 'Conference');
  const place = findPlace(state, conferenceId, userId);
  if (!place) throw forbidden('Not a member of the call');
  return { conference, place };
}

/** Whoever talks, and the caller who still waits for the first answer. */
export function isInCall({ status, typeDirection }: Place): boolean {
  return status === CALL_STATUS.talking || (status === CALL_STATUS.calling && typeDirection === DIRECTION.outgoing);
}

export function isPrivate({ typeUnion }: Conference): boolean {
  return typeUnion !== TARGET.room;
}

/** The user's role bits in the call's room. */
export function roleIn(state: ServerState, { typeUnion, targetId }: Conference, userId: string): number {
  return (typeUnion === TARGET.room && roleOf(state, targetId, userId)) || 0;
}

export function isSpeaker(role: number): boolean {
  return (role & ROLE.speaker) !== 0;
}

export function administersCall(state: ServerState, conference: Conference, userId: string): boolean {
  return isAdmin(roleIn(state, conference, userId));
}

export function requireAdmin(state: ServerState, conference: Conference, userId: string): void {
  if (!administersCall(state, conference, userId)) throw forbidden('Only an administrator of the call may do this');
}

export function mediaOf(state: ServerState, { mediaId }: Conference) {
  return mediaServiceOf(state).find(mediaId);
}

/** In a moderated call, whoever has neither a role nor the floor only listens. */
export function mediaRoleOf(state: ServerState, conference: Conference, { userId, isTempSpeaker }: Place) {
  const role = roleIn(state, conference, userId);
  if (isAdmin(role)) return 'moderator';
  return conference.callType === 'regular_call' || isSpeaker(role) || isTempSpeaker ? 'speaker' : 'attendee';
}

/** Lets somebody into the media conference, and gives the token that opens it. */
export function admitToMedia(state: ServerState, conference: Conference, place: Place): string {
  const user = found(state.users.get(place.userId), 'User');
  const participant: MediaParticipant = found(mediaOf(state, conference), 'Conference').admit({
    id: place.mediaId,
    name: user.name,
    role: mediaRoleOf(state, conference, place),
  });
  state.noteSecret(participant.token);
  return participant.token;
}

/** The place of somebody who is in the call now. */
export function participantOf(state: ServerState, conference: Conference, userId: string): Place {
  const place = findPlace(state, conference.id, userId);
  return found(place && isInCall(place) ? place : undefined, 'Participant');
}

export function sendToParticipants(state: ServerState, { id }: Conference, event: string, payload: object): void {
  const participants = placesIn(state, id).filter(isInCall);
  state.sendTo(
    participants.map(({ userId }) => userId),
    event,
    payload,
  );
}
