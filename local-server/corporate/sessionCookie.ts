/*
 * Recognises a returning browser by a cookie that holds the user's sign-in key. No list of
 * sessions is kept here: the key is worked out again for the account holders and compared.
 */
import type { IncomingHttpHeaders } from 'node:http';
import type { ServerState, User } from '../core';
import { accountHolders, signInKeyOf } from '../people/sessions';

const COOKIE = 'corporate_session';

/** Cookies ignore ports, so the suite's pages get this one too. */
export function sessionCookie(state: ServerState, user: User): { 'Set-Cookie': string } {
  const key = signInKeyOf(state, user);
  state.noteSecret(key);
  return { 'Set-Cookie': `${COOKIE}=${key}; Path=/; HttpOnly; SameSite=Lax` };
}

export function cookieHolder(state: ServerState, { cookie }: IncomingHttpHeaders): User | undefined {
  // Whole name=value pairs are compared, so part of a key matches nobody.
  const cookies = cookie?.split('; ') ?? [];
  return accountHolders(state).find((each) => cookies.includes(`${COOKIE}=${signInKeyOf(state, each)}`));
}
