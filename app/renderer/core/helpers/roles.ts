/*
 * Answers which roles a user has, from role bits packed into one number. The `checkStatus`
 * functions test a bare status, and the `is` functions first look the user up in a member list. A
 * missing list, member or status means no role.
 */
import { userStatus } from '../consts';

type RoleBits = number | null | undefined;

type Members = readonly { id: string; status?: RoleBits }[] | null | undefined;

function hasBits(status: RoleBits, bits: number): boolean {
  // All of the bits must be set, which a test for non-zero would not ensure: 2 & 3 is 2, so status
  // 2 does not pass for 3, while 7 does.
  return ((status ?? 0) & bits) === bits;
}

function hasMember(members: Members, userId: string, hasRole: (status: RoleBits) => boolean): boolean {
  return members?.some(({ id, status }) => id === userId && hasRole(status)) ?? false;
}

export function checkStatusAdmin(status: RoleBits): boolean {
  return hasBits(status, userStatus.admin);
}

export function checkStatusSpeaker(status: RoleBits): boolean {
  return hasBits(status, userStatus.speaker);
}

export function checkStatusOwner(status: RoleBits): boolean {
  return hasBits(status, userStatus.creatorAndAdministrator);
}

export function deleteStatus(status: number, bits: number): number {
  return status & ~bits;
}

export function isAdmin(members: Members, userId: string): boolean {
  return hasMember(members, userId, checkStatusAdmin);
}

export function isSpeaker(members: Members, userId: string): boolean {
  return hasMember(members, userId, checkStatusSpeaker);
}

/** Stricter than `checkStatusOwner`: an owner who is also a speaker does not count. */
export function isOwner(members: Members, userId: string): boolean {
  return hasMember(members, userId, (status) => status === userStatus.creatorAndAdministrator);
}
