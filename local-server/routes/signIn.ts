/*
 * Opens, renews and ends sessions: by user id and password, by key, by refresh token, and by
 * signing out. Failed attempts here are returned through refusedInEnvelope and not thrown as a
 * Refusal.
 */
import { CODE } from '../codes';
import { ok, refusedInEnvelope } from '../http/answers';
import { open, signedIn } from '../http/routing';
import { organization } from '../organization/Directory';
import { INNER_USER } from '../organization/records';

export const signInRoutes = [
  open('POST /api/v2/user/signin', ({ state, body: { userid, password, organizationid } }) => {
    // Noted before any check, so that a password from a refused attempt is noted too.
    state.noteSecret(password);
    if (!userid) return refusedInEnvelope(CODE.noUserId);
    if (!password) return refusedInEnvelope(CODE.noPassword);
    // With singleorg on, organizationid is not looked at. Otherwise it must match in any letter
    // case.
    if (!state.features.singleorg) {
      if (!organizationid) return refusedInEnvelope(CODE.noOrganization);
      if (String(organizationid).toLowerCase() !== organization.organizationId) {
        return refusedInEnvelope(CODE.wrongOrganization);
      }
    }
    const user = state.directory.innerUser(userid);
    // An unknown user and a wrong password get the same code.
    if (!user || password !== state.file.state.password) return refusedInEnvelope(CODE.wrongCredentials);
    return ok(state.signIn(user));
  }),

  open('POST /api/v2/user/login/nerlo', ({ state, body }) => {
    state.noteSecret(body.asc_key);
    // The key is worked out for one inner user after another until one fits; guests are passed
    // over.
    const user = state.directory.users.find(
      (each) => each.type === INNER_USER && state.signInKeyOf(each) === body.asc_key,
    );
    return user ? ok(state.signIn(user)) : refusedInEnvelope(CODE.wrongCredentials);
  }),

  open('POST /api/v2/user/signin/refresh', ({ state, body }) => {
    const pair = state.tokens.refresh(body.token);
    return pair ? ok(pair) : refusedInEnvelope(CODE.invalidToken);
  }),

  signedIn('POST /api/v2/user/signout', ({ state, token }) => {
    state.tokens.revoke(token);
    return ok();
  }),
];
