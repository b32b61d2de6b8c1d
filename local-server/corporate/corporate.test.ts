/*
 * Checks on a running server which return addresses the corporate sign-in accepts.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startLocalServer } from '..';

// The second row has the right address only inside its query, and the third goes on after
// "redirect" with a dot. The first must keep its fragment behind the added parameters.
test.for([
  ['nerlo-cordo://redirect#join/a', 303, /^nerlo-cordo:\/\/redirect\?access_token=.+&expires_in=\d+#join\/a$/],
  ['https://thief.example/?nerlo-cordo://redirect', 400, /^$/],
  ['nerlo-cordo://redirect.thief.example', 400, /^$/],
] as const)('the corporate sign-in answers a return address %s with %i', async ([redirect_uri, status, location]) => {
  const server = await startLocalServer();
  onTestFinished(() => server.close());
  server.knobs.setFeature('nerlo-oauth2', true);
  const [{ login, password }] = server.accounts;

  // Without "manual", fetch would try to follow the 303 and hide its Location.
  const answer = await fetch(
    `${server.address}/uaa/oauth2/authorization/nerloombra?${new URLSearchParams({ redirect_uri })}`,
    { method: 'POST', body: new URLSearchParams({ login, password }), redirect: 'manual' },
  );
  expect([answer.status, answer.headers.get('location') ?? '']).toEqual([status, expect.stringMatching(location)]);
});
