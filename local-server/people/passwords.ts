/*
 * Checks and changes passwords, keeping a salted scrypt hash for those who chose their own. A user
 * without a row in the table is measured against state.password instead.
 */
import { randomBytes, scryptSync } from 'node:crypto';
import { CODE, Refusal, type ServerState, type User } from '../core';

export const passwordTable =
  'CREATE TABLE passwords (userId TEXT PRIMARY KEY, salt TEXT NOT NULL, hash TEXT NOT NULL);';

const SHORTEST_LENGTH = 8;

/**
 * The salt goes in as its hex text, not as decoded bytes; checking and storing must both do so, or
 * no stored hash would match.
 */
const hashOf = (password: string, salt: string) => scryptSync(password, salt, 32).toString('hex');

/** The installation's password opens every account whose owner has chosen no other. */
function isPasswordOf(state: ServerState, user: User, password: string): boolean {
  const own = state.store.one<{ salt: string; hash: string }>('SELECT * FROM passwords WHERE userId = ?', user._id);
  return own ? hashOf(password, own.salt) === own.hash : password === state.password;
}

export function userWithPassword(state: ServerState, login: string, password: string): User | undefined {
  const user = state.users.byLogin(login);
  return user && isPasswordOf(state, user, password) ? user : undefined;
}

/** Whoever is signed in stays so. */
export function changePassword(state: ServerState, user: User, current: string, next: string): void {
  const refuse = (reason: string) => new Refusal(400, CODE.invalidInput, reason);
  // The current password is checked first, so a caller who doesn't know it learns nothing about
  // the new one.
  if (!isPasswordOf(state, user, current)) throw refuse('Wrong password');
  if (next.length < SHORTEST_LENGTH) throw refuse('Invalid new password');
  if (next === current) throw refuse('Same password');
  const salt = randomBytes(16).toString('hex');
  // userId is the primary key, so the new row replaces the old one, salt included.
  state.store.run('INSERT OR REPLACE INTO passwords VALUES (?, ?, ?)', user._id, salt, hashOf(next, salt));
}
