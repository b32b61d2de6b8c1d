/*
 * Signs a user in on a corporate page and sends the browser back to the application with tokens in
 * the address. GET does so at once for a holder of the session cookie and otherwise shows the
 * form; POST takes that form, and redirects or shows it again with a refusal. Both work only while
 * the feature is switched on.
 */
import { z } from 'zod';
import { type Answer, type Area, found, open, type ServerState, type User } from '../core';
import { userWithPassword } from '../people/passwords';
import { settingsOf } from '../system/settings';
import { cookieHolder, sessionCookie } from './sessionCookie';
import { signInPage } from './signInPage';

const PATH = '/uaa/oauth2/authorization/nerloombra';

/** The tokens travel in this address, so it may lead nowhere but to the application. */
const query = z.object({ redirect_uri: z.url().regex(/^nerlo-cordo:\/\/redirect(?:[/?#]|$)/) });
/**
 * Missing fields become empty strings, so they lead to the refusal on the page and not to a
 * validation error.
 */
const form = z.object({ login: z.string().catch(''), password: z.string().catch(''), cancel: z.unknown().optional() });

function requireFeature(state: ServerState): void {
  found(settingsOf(state).features['nerlo-oauth2'] || undefined, 'Corporate sign-in');
}

function redirect(address: string, parameters: Record<string, string>, headers?: Answer['headers']): Answer {
  const target = new URL(address);
  for (const [name, value] of Object.entries(parameters)) target.searchParams.set(name, value);
  // A 303 makes the browser go on with GET, also after the form's POST.
  return { status: 303, body: '', headers: { ...headers, Location: target.href } };
}

function redirectWithSession(state: ServerState, user: User, address: string): Answer {
  const { accessToken, refreshToken, tokenExpiresIn } = state.tokens.issue(user._id);
  return redirect(
    address,
    { access_token: accessToken, refresh_token: refreshToken, expires_in: String(tokenExpiresIn) },
    sessionCookie(state, user),
  );
}

/** The organisation's identity pages. Whoever has their cookie is signed in without a question. */
export const corporate = {
  routes: [
    open(`GET ${PATH}`, { query }, ({ state, headers, query }) => {
      requireFeature(state);
      const user = cookieHolder(state, headers);
      return user ? redirectWithSession(state, user, query.redirect_uri) : signInPage({ isRefused: false });
    }),

    open(`POST ${PATH}`, { query, body: form }, ({ state, query, body: { login, password, cancel } }) => {
      requireFeature(state);
      // Comes before the look at cancel, because a cancelled form can carry a typed password too.
      state.noteSecret(password);
      if (cancel) return redirect(query.redirect_uri, { error: 'access_denied' });
      const user = userWithPassword(state, login, password);
      return user ? redirectWithSession(state, user, query.redirect_uri) : signInPage({ isRefused: true });
    }),
  ],
} satisfies Area;
