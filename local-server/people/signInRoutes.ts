/*
 * Signs people in by password or by a derived key, renews their tokens and signs them out. Both
 * ways of signing in end in signIn, which issues the tokens, while a refresh answers with the new
 * pair alone.
 */
import { z } from 'zod';
import { CODE, ok, open, organization, refusedInEnvelope, signedIn } from '../core';
import { settingsOf } from '../system/settings';
import { userWithPassword } from './passwords';
import { accountHolders, signIn, signInKeyOf } from './sessions';

/** What is missing or no text counts as empty: these routes refuse in the envelope, with a code for each field. */
const Typed = z.string().catch('');

export const signInRoutes = [
  open(
    'POST /api/v2/user/signin',
    { body: z.object({ userid: Typed, password: Typed, organizationid: Typed }) },
    ({ state, body: { userid, password, organizationid } }) => {
      // Ahead of the checks, so that refused attempts are noted too.
      state.noteSecret(password);
      if (!userid) return refusedInEnvelope(CODE.noUserId);
      if (!password) return refusedInEnvelope(CODE.noPassword);
      if (!settingsOf(state).features.singleorg) {
        if (!organizationid) return refusedInEnvelope(CODE.noOrganization);
        // Only the given id is lower-cased, so the organisation's own must be in lower case to
        // match.
        if (organizationid.toLowerCase() !== organization.organizationId) {
          return refusedInEnvelope(CODE.wrongOrganization);
        }
      }
      // An unknown login and a wrong password both come back as undefined, and so get the same
      // code.
      const user = userWithPassword(state, userid, password);
      return user ? ok(signIn(state, user)) : refusedInEnvelope(CODE.wrongCredentials);
    },
  ),

  open('POST /api/v2/user/login/nerlo', { body: z.object({ asc_key: Typed }) }, ({ state, body }) => {
    state.noteSecret(body.asc_key);
    // The key names no user, so each sample person's key is computed until one fits. An empty key
    // fits nobody, as real ones have 32 digits.
    const user = accountHolders(state).find((each) => signInKeyOf(state, each) === body.asc_key);
    return user ? ok(signIn(state, user)) : refusedInEnvelope(CODE.wrongCredentials);
  }),

  open('POST /api/v2/user/signin/refresh', { body: z.object({ token: Typed }) }, ({ state, body }) => {
    const pair = state.tokens.refresh(body.token);
    return pair ? ok(pair) : refusedInEnvelope(CODE.invalidToken);
  }),

  signedIn('POST /api/v2/user/signout', ({ state, token }) => {
    state.tokens.revoke(token);
    return ok();
  }),
];
