/*
 * Stores rooms and their members, answers who may do what in them, and shapes the record that a
 * user is sent. A room lives as JSON in one column, with its link and search text copied beside it
 * for queries, while the members have rows of their own. The saving functions send no events, so
 * telling people is up to their callers.
 */
import { type Avatar, avatarNamed, forbidden, found, organization, type ServerState, USER_TYPE } from '../core';

/**
 * Bits that add up in a member's status: 3 is a creator who is also an administrator, 0 a plain
 * member.
 */
export const ROLE = { creator: 1, admin: 2, speaker: 4 } as const;

const DEFAULT_SWITCHES = {
  safeChat: 0,
  mobileOnlyMessageAccess: 0,
  guestMessageAccessForbidden: 0,
  showHandRaisedUsersToAll: 1,
  showCallStatisticsAdminsOnly: 0,
  allowReactions: 1,
  hideUsersWithoutAudioVideo: 0,
} as const;

export interface Link {
  url: string;
  /** In minutes; 0 is for ever. */
  duration: number;
  byApproveAccess: 0 | 1;
  useOneTimePassword: 0 | 1;
  createdAt: number;
}

export interface Room extends Record<keyof typeof DEFAULT_SWITCHES, 0 | 1> {
  _id: string;
  name: string;
  description: string | null;
  avatar: Avatar;
  color: string;
  created: number;
  modified: number;
  /** 1 makes it a channel. */
  readOnly: 0 | 1;
  supportedCallTypes: ('regular_call' | 'conference')[];
  link: Link | null;
  extensionNumber: string | null;
}

export interface Member {
  id: string;
  status: number;
}

export const roomTables = `
  CREATE TABLE rooms (id TEXT PRIMARY KEY, linkCode TEXT UNIQUE, searchText TEXT NOT NULL, record TEXT NOT NULL);
  CREATE TABLE members (
    roomId TEXT NOT NULL REFERENCES rooms ON DELETE CASCADE, userId TEXT NOT NULL, status INTEGER NOT NULL,
    UNIQUE (roomId, userId)
  );
  CREATE INDEX membersByUser ON members (userId);`;

/**
 * The given fields come last and win over the defaults. One that is passed as undefined wins as
 * well, so leave it out instead.
 */
export function makeRoom(fields: Pick<Room, '_id' | 'name' | 'created'> & Partial<Room>): Room {
  return {
    ...DEFAULT_SWITCHES,
    description: null,
    avatar: avatarNamed('default'),
    color: '0x5b8def',
    modified: fields.created,
    readOnly: 0,
    supportedCallTypes: ['regular_call'],
    link: null,
    extensionNumber: null,
    ...fields,
  };
}

export function findRoom(state: ServerState, roomId: string): Room | undefined {
  return state.store.records<Room>('SELECT record FROM rooms WHERE id = ?', roomId)[0];
}

/** Tells nobody. */
export function saveRoom(state: ServerState, room: Room): Room {
  // The copies are rewritten with the record, so a room must be changed through here to keep them
  // in step. Only a clash of ids becomes an update; a link code that another room has makes the
  // statement fail.
  state.store.run(
    'INSERT INTO rooms VALUES (?1, ?2, ?3, ?4) ON CONFLICT (id) DO UPDATE SET linkCode = ?2, searchText = ?3, record = ?4',
    room._id,
    room.link?.url,
    [room.name, room.description].join('\n').toLowerCase(),
    JSON.stringify(room),
  );
  return room;
}

/** In the order in which they came. */
export function membersOf(state: ServerState, roomId: string): Member[] {
  return state.store.all('SELECT userId AS id, status FROM members WHERE roomId = ? ORDER BY rowid', roomId);
}

/** Tells nobody. */
export function saveMember(state: ServerState, roomId: string, { id, status }: Member): void {
  // An update keeps the row, and with it the member's place in the order of membersOf.
  state.store.run('INSERT INTO members VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET status = ?3', roomId, id, status);
}

/** Nothing for somebody who is no member. */
export function roleOf(state: ServerState, roomId: string, userId: string): number | undefined {
  // A plain member gives 0, so callers must compare with undefined and not test for truth.
  return state.store.value('SELECT status FROM members WHERE roomId = ? AND userId = ?', roomId, userId);
}

export function shareRoom(state: ServerState, userId: string, otherId: string): boolean {
  const sql =
    'SELECT 1 FROM members mine JOIN members theirs USING (roomId) WHERE mine.userId = ? AND theirs.userId = ?';
  // Also true for a user compared with themselves, if they are in any room.
  return state.store.value(sql, userId, otherId) !== undefined;
}

/** Having created a room gives no rights in it. */
export function isAdmin(status = 0): boolean {
  // For example, 3 & 2 is 2, an administrator, but 1 & 2 is 0.
  return (status & ROLE.admin) !== 0;
}

export function countMembers(state: ServerState, roomId: string, userType: number): number {
  // In SQLite a CROSS JOIN fixes the order of the tables: it goes through the room's members first
  // and looks up the user for each, instead of going through the users.
  const sql = 'SELECT count(*) FROM members CROSS JOIN users ON id = userId WHERE roomId = ? AND type = ?';
  return state.store.value(sql, roomId, userType) ?? 0;
}

export function hasGuests(state: ServerState, roomId: string): boolean {
  return countMembers(state, roomId, USER_TYPE.guest) > 0;
}

/**
 * The usual check before a member's action: it throws for a missing room first, then for somebody
 * outside it.
 */
export function ownRoom(state: ServerState, roomId: string, userId: string): Room {
  const room = found(findRoom(state, roomId), 'Room');
  if (roleOf(state, roomId, userId) === undefined) throw forbidden('Not a member');
  return room;
}

export function administeredRoom(state: ServerState, roomId: string, userId: string): Room {
  // Membership is checked first, so an outsider hears of that and not of missing rights.
  const room = ownRoom(state, roomId, userId);
  if (!isAdmin(roleOf(state, roomId, userId))) throw forbidden('Not an administrator');
  return room;
}

/** The room as it is sent to this user. */
export function roomRecord(state: ServerState, room: Room, userId: string) {
  // One reading of the members serves the list, both counts and the user's own status. That status
  // is 0 for an outsider too, so it does not prove membership.
  const users = membersOf(state, room._id);
  return {
    ...room,
    roomID: `3-${room._id}`,
    organizationId: organization.organizationId,
    linkId: room.link?.url ?? null,
    users,
    usersCount: users.length,
    userCount: users.length,
    userStatus: users.find(({ id }) => id === userId)?.status ?? 0,
    hasGuests: hasGuests(state, room._id),
  };
}
