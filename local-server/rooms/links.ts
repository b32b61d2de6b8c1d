/*
 * Makes the links that lead into rooms and finds the room behind a code, refusing unknown codes
 * with 404 and, through roomBehindValid, expired links with 400.
 */
import { randomBytes } from 'node:crypto';
import { CODE, Refusal, type ServerState } from '../core';
import type { Link, Room } from './Room';

type LinkedRoom = Room & { link: Link };

/** Whoever knows a code can enter its room, so nobody may be able to guess one. */
export function randomLinkCode(): string {
  // Twelve random bytes become 24 hexadecimal digits.
  return randomBytes(12).toString('hex');
}

export function makeLink(state: ServerState, settings: Partial<Link>, url = randomLinkCode()): Link {
  // The url comes last, so settings cannot replace it.
  return { duration: 0, byApproveAccess: 0, useOneTimePassword: 0, createdAt: state.now(), ...settings, url };
}

export function roomBehind(state: ServerState, code: string): LinkedRoom {
  const [room] = state.store.records<LinkedRoom>('SELECT record FROM rooms WHERE linkCode = ?', code);
  if (!room) throw new Refusal(404, CODE.linkNotFound, 'Link not found');
  return room;
}

export function hasExpired(state: ServerState, { createdAt, duration }: Link): boolean {
  // The duration is in minutes and 0 means without end. With 60, the link still works exactly
  // 3,600,000 ms after createdAt and fails after that.
  return duration > 0 && createdAt + duration * 60_000 < state.now();
}

export function roomBehindValid(state: ServerState, code: string): LinkedRoom {
  const room = roomBehind(state, code);
  if (hasExpired(state, room.link)) throw new Refusal(400, CODE.linkExpired, 'The link has expired');
  return room;
}
