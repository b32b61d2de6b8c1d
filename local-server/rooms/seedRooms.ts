/*
 * Gives the sample server four rooms, each with a link of its own kind. The table holds names,
 * members and link settings; sampleLinkCodes takes one code per kind from the state's facts, and
 * seedRooms joins the two into links, saved rooms and seated members.
 */
import { idOf, type ServerState } from '../core';
import { samplePeople } from '../people/samplePeople';
import { DAY_MS, FOUNDED } from '../people/seedPeople';
import { makeLink, randomLinkCode } from './links';
import { seatMember } from './membership';
import { type Link, makeRoom, ROLE, saveRoom } from './Room';

type LinkKind = 'plain' | 'oneTimeCode' | 'byApproval' | 'expired';

/**
 * The table picks members by position in this list, so reordering the sample people changes who
 * sits in a room and who administers it.
 */
const logins = samplePeople.map(([login]) => login);

/** The first member administers the room. */
const LINKED_ROOMS: [LinkKind, name: string, description: string, members: string[], Partial<Link>][] = [
  ['plain', 'Weekly sync', 'Mondays at ten: what is done, what is next', logins.slice(0, 12), {}],
  ['oneTimeCode', 'Client review', 'Drafts that clients may see', logins.slice(2, 6), { useOneTimePassword: 1 }],
  ['byApproval', 'Book club', 'One book a month, no spoilers', logins.slice(2, 8), { byApproveAccess: 1 }],
  ['expired', 'Winter fair', 'Stand, shifts and deliveries', logins.slice(2, 5), { duration: 60 }],
];

/**
 * Must repeat the name in the table, because seedRooms derives the saved room's id from that name.
 */
export const FIRST_ROOM_ID = idOf('Weekly sync');

export function sampleLinkCodes(state: ServerState) {
  const codes = LINKED_ROOMS.map(([kind]) => [kind, state.fact(`link ${kind}`, randomLinkCode)]);
  return Object.fromEntries(codes) as Record<LinkKind, string>;
}

export function seedRooms(state: ServerState): void {
  const codes = sampleLinkCodes(state);
  const created = FOUNDED + 30 * DAY_MS;
  for (const [kind, name, description, members, settings] of LINKED_ROOMS) {
    const link = makeLink(state, { createdAt: created, ...settings }, codes[kind]);
    state.noteSecret(link.url);
    const room = saveRoom(state, makeRoom({ _id: idOf(name), name, description, created, link }));
    for (const [index, login] of members.entries()) {
      // Winter fair takes positions 2 to 4: the person at 2 gets both role bits, the other two get
      // 0.
      seatMember(state, room, { id: idOf(login), status: index === 0 ? ROLE.creator | ROLE.admin : 0 }, created);
    }
  }
}
