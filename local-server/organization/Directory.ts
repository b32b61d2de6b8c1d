/*
 * Builds the organisation's people, their one room and its four invitation links from the sample
 * rows, in memory. The field initialisers of Directory run in order: users first, then the room
 * made from a slice of them, then the links carrying the room's id; the constructor body adds the
 * given guests last. Lookups scan the arrays and give undefined when nothing matches.
 */
import { createHash } from 'node:crypto';
import { PERSON_COLORS, pick } from './pictures';
import { avatarNamed, GUEST, INNER_USER, type Link, type Organization, ROLE, type Room, type User } from './records';
import { samplePeople } from './samplePeople';

export const organization: Organization = { _id: 1, organizationId: 'larkfield', name: 'Larkfield Studio' };

export const linkIds = {
  plain: 'weekly-sync',
  oneTimeCode: 'weekly-sync-code',
  byApproval: 'weekly-sync-approval',
  expired: 'weekly-sync-expired',
} as const;

export interface Guest {
  id: string;
  name: string;
  email: string;
  roomId: string;
  created: number;
}

const FOUNDED = Date.UTC(2024, 0, 15);
const DAY_MS = 86_400_000;
const ROOM_SIZE = 12;

/** The people, rooms and invitation links of the organisation. Sample ids are the same at every start. */
export class Directory {
  readonly users = samplePeople.map(makePerson);
  /**
   * Must stay below users, which it slices. The first twelve sample people, anna to jonas, become
   * the members.
   */
  readonly rooms = [makeRoom(this.users.slice(0, ROOM_SIZE))];
  readonly links = makeLinks(idOf('weekly-sync'));

  constructor(guests: Guest[]) {
    for (const guest of guests) this.addGuest(guest);
  }

  user(id: unknown): User | undefined {
    return this.users.find((user) => user._id === id);
  }

  /**
   * Guests are passed over. Only the given login is lower-cased, so 'Anna' finds anna, while a
   * stored userid with capitals would not match.
   */
  innerUser(login: unknown): User | undefined {
    return this.users.find((user) => user.type === INNER_USER && user.userid === String(login).toLowerCase());
  }

  room(id: unknown): Room | undefined {
    return this.rooms.find((room) => room._id === id);
  }

  /**
   * The type after the spread overrides the INNER_USER that makeUser sets. With an unknown roomId
   * the guest is still added, but to no room.
   */
  addGuest({ id, name, email, roomId, created }: Guest): User {
    const user: User = { ...makeUser(id, name, email, created), type: GUEST };
    this.users.push(user);
    this.room(roomId)?.users.push({ id, status: 0 });
    return user;
  }
}

/**
 * The first 24 hex digits of the hash: one name gives one id, which is how makeRoom and the links
 * agree without sharing a value.
 */
export function idOf(name: string): string {
  return createHash('sha256').update(name).digest('hex').slice(0, 24);
}

function makeUser(_id: string, name: string, userid: string, created: number): User {
  return {
    _id,
    name,
    userid,
    created,
    type: INNER_USER,
    avatar: avatarNamed('default'),
    color: '0x8c9bb0',
    attributes: [],
    companyName: organization.name,
    organization,
    organizationId: organization.organizationId,
    mood: { type: 0, text: '' },
    onlineStatus: 0,
    sip: [],
    doNotDisturb: false,
    lastSeen: null,
    inCall: 0,
    showCallStatus: 1,
  };
}

function makePerson(
  [login, name, position, , type = 0, text = '']: (typeof samplePeople)[number],
  index: number,
): User {
  // The index sets the date, colour and extension. Index 8, igor, gets 23 January 2024, extension
  // 109 and, as 8 % 8 is 0, the first colour again.
  return {
    ...makeUser(idOf(login), name, login, FOUNDED + index * DAY_MS),
    avatar: avatarNamed(login),
    color: `0x${pick(PERSON_COLORS, index)}`,
    mood: { type, text },
    position,
    extensionNumber: String(101 + index),
    sip: [{ shortPhone: String(101 + index) }],
  };
}

function makeRoom(members: User[]): Room {
  // The first member gets 1 | 2 = 3, creator and admin at once; the others get 0.
  return {
    _id: idOf('weekly-sync'),
    name: 'Weekly sync',
    description: 'Where the invitation links lead',
    color: '0x5b8def',
    created: FOUNDED + 30 * DAY_MS,
    users: members.map((user, index) => ({ id: user._id, status: index === 0 ? ROLE.creator | ROLE.admin : 0 })),
  };
}

function makeLinks(roomId: string): Link[] {
  const link = { roomId, hasExpired: false, byApproveAccess: 0, useOneTimePassword: 0 } as const;
  return [
    { ...link, url: linkIds.plain },
    { ...link, url: linkIds.oneTimeCode, useOneTimePassword: 1 },
    { ...link, url: linkIds.byApproval, byApproveAccess: 1 },
    { ...link, url: linkIds.expired, hasExpired: true },
  ];
}
