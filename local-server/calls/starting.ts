import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { chatOf, privateChat, roomChat } from '../chats/Chat';
import {
  type ClientLine,
  forbidden,
  found,
  Id,
  invalid,
  randomId,
  type ServerState,
  USER_TYPE,
  type User,
} from '../core';
import { mediaServiceOf } from '../media';
import { PhoneSchema, phoneUser } from '../rooms/phones';
import { isAdmin, membersOf, ownRoom, type Room, roleOf } from '../rooms/Room';
import {
  CALL_STATUS,
  type Conference,
  changePlace,
  conferenceIn,
  DIRECTION,
  findPlace,
  GROUP_RINGING_MS,
  isInCall,
  isPrivate,
  type Place,
  placesIn,
  runningConferences,
  TARGET,
} from './Conference';
import { endConference } from './ending';
import { showRunning } from './moderation/documents';
import { pickUpSoon } from './people/pickingUp';
import { describeConference, tellChange } from './records';

const People = z.array(Id).max(10_000).default([]);

export const CallWishSchema = z.object({
  type: z.literal([TARGET.room, TARGET.person, TARGET.phone]),
  /** A room's id, a user's, or a telephone number. */
  target: z.string().min(1).max(100),
  callType: z.enum(['regular_call', 'conference']).default('regular_call'),
  selectedParticipants: People,
  excludedParticipants: People,
});

export type CallWish = z.infer<typeof CallWishSchema>;

type Plan = Pick<Conference, 'roomID' | 'typeUnion' | 'targetId' | 'callType'> & {
  members: { id: string; isRung: boolean }[];
};

/** The chat's running call, or a new one, which rings only once the caller's client says so. */
export function openConference(
  state: ServerState,
  me: User,
  wish: CallWish,
): { conference: Conference; isNew: boolean } {
  const plan = wish.type === TARGET.room ? planForRoom(state, me, wish) : planForTwo(state, me, wish);
  const running = conferenceIn(state, plan.roomID);
  if (running) return { conference: running, isNew: running.hasRung === 0 && running.userInitiate === me._id };
  if (plan.callType === 'conference' && !isAdmin(roleOf(state, plan.targetId, me._id))) {
    throw forbidden('Only an administrator starts a moderated call');
  }

  const { members, ...fields } = plan;
  const media = mediaServiceOf(state).create(fields.roomID);
  const now = state.now();
  const conference: Conference = {
    ...fields,
    id: randomId(),
    mediaId: media.id,
    userInitiate: me._id,
    created: now,
    seenAt: now,
    hasRung: 0,
    isRecording: 0,
  };
  media.on('presence', ({ id, isOnline }) => {
    const place = placesIn(state, conference.id).find(({ mediaId }) => mediaId === id);
    if (place && isOnline) showRunning(state, place.userId);
  });
  media.once('ended', () => state.store.change(() => endConference(state, conference)));
  const names = Object.keys(conference);
  state.store.run(`INSERT INTO conferences (${names}) VALUES (${names.map(() => '?')})`, ...Object.values(conference));
  for (const { id, isRung } of members) addPlace(state, conference, id, isRung);
  return { conference, isNew: true };
}

export function addPlace(state: ServerState, { id, userInitiate }: Conference, userId: string, isRung: boolean): void {
  const typeDirection = userId === userInitiate ? DIRECTION.outgoing : DIRECTION.incoming;
  state.store.run(
    `INSERT INTO places (conferenceId, userId, mediaId, typeDirection, status, isRung) VALUES (?, ?, ?, ?, ?, ?)`,
    ...[id, userId, randomUUID(), typeDirection, CALL_STATUS.calling, isRung],
  );
}

function planForRoom(state: ServerState, me: User, wish: CallWish): Plan {
  const room = ownRoom(state, wish.target, me._id);
  const { _id } = room;
  if (room.readOnly) throw forbidden('Nobody calls in a channel');
  const { selectedParticipants: selected, excludedParticipants: excluded } = wish;
  const isRung = (id: string) =>
    id === me._id || (selected.length > 0 ? selected.includes(id) : !excluded.includes(id));
  return {
    roomID: roomChat(_id).roomID,
    typeUnion: TARGET.room,
    targetId: _id,
    callType: callTypeOf(room),
    members: membersOf(state, _id).map(({ id }) => ({ id, isRung: isRung(id) })),
  };
}

/** The room decides, whatever the caller's client asks for. */
export function callTypeOf({ supportedCallTypes }: Room): Conference['callType'] {
  return supportedCallTypes.includes('conference') ? 'conference' : 'regular_call';
}

function planForTwo(state: ServerState, me: User, { type, target }: CallWish): Plan {
  const other = type === TARGET.phone ? subscriberOf(state, target) : found(state.users.get(target), 'User');
  if (other._id === me._id) throw invalid('Nobody calls themselves');
  const { roomID } = chatOf(state, me, privateChat(me, other).roomID);
  return {
    roomID,
    typeUnion: other.type === USER_TYPE.externalPhone ? TARGET.phone : TARGET.person,
    targetId: other._id,
    callType: 'regular_call',
    members: [me._id, other._id].map((id) => ({ id, isRung: true })),
  };
}

/** A colleague's extension rings the colleague. Known outside numbers may be named instead. */
function subscriberOf(state: ServerState, target: string): User {
  const name = target.toLowerCase();
  const [known] = state.users.select(
    `WHERE type = ?1 AND EXISTS (SELECT * FROM json_each(record, '$.sip') WHERE value ->> 'shortPhone' = ?3)
        OR type = ?2 AND (login = ?3 OR sortName = ?4) ORDER BY type LIMIT 1`,
    USER_TYPE.inner,
    USER_TYPE.externalPhone,
    target,
    name,
  );
  if (known) return known;
  const { data } = PhoneSchema.safeParse({ phone: target });
  if (!data) throw invalid('Not a telephone number');
  return phoneUser(state, data);
}

/** The caller's client shows that it is calling: everybody else learns of the call. */
export function ring(state: ServerState, conference: Conference): void {
  if (conference.hasRung) return;
  state.store.run('UPDATE conferences SET hasRung = 1 WHERE id = ?', conference.id);
  sendRequests(
    state,
    conference,
    placesIn(state, conference.id).filter((place) => !isInCall(place)),
  );
  tellChange(state, conference);
}

/** A client connects while it still rings elsewhere. Whoever does so much later finds a group's call in the chat. */
export function ringLatecomer(state: ServerState, line: ClientLine): void {
  const { userId } = line;
  // A guest comes by a link, which leads into the call without ringing.
  const isGuest = state.users.get(userId)?.type === USER_TYPE.guest;
  for (const conference of runningConferences(state)) {
    const isRinging = isPrivate(conference) || (!isGuest && state.now() - conference.created < GROUP_RINGING_MS);
    const place = findPlace(state, conference.id, userId);
    if (!conference.hasRung || !isRinging || !place?.isRung) continue;
    if (place.status !== CALL_STATUS.calling || isInCall(place)) continue;
    if (place.rungAt === null) changePlace(state, place, { rungAt: state.now() });
    state.sendToLines([line], 'conference_request', requestTo(state, conference)(userId));
  }
}

export function sendRequests(state: ServerState, conference: Conference, places: Place[]): void {
  const describe = requestTo(state, conference);
  for (const place of places.filter(({ userId }) => state.lines.isOnline(userId))) {
    changePlace(state, place, { rungAt: state.now() });
    state.sendTo(place.userId, 'conference_request', describe(place.userId));
  }
  state.store.afterCommit(() => pickUpSoon(state, conference, places));
}

function requestTo(state: ServerState, conference: Conference) {
  const { id: confId, roomID } = conference;
  const describe = describeConference(state, conference);
  return (userId: string) => {
    const confInfo = describe(userId);
    return { confId, roomID, userStatus: confInfo.userStatus, confInfo };
  };
}
