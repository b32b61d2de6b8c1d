/*
 * Signs people in, out and over to another server, with one or two local servers behind the
 * program. The page shows what the user sees, while each server's record of connections, requests
 * and events shows who is really logged in and what was sent. Links arrive as they would from the
 * desktop, through a second start of the program while the first is running. Stories about
 * countdowns freeze the page's clock before the countdown begins and let it run again before going
 * on to steps in real time.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect as expectPage } from 'playwright/test';
import type { LocalServer } from '../../local-server';
import { expect, type RunningApp, test } from '../support';
import { reactToCall } from '../support/calls';
import { chatRow, openChat } from '../support/chats';
import { PATIENCE_MS } from '../support/RunningApp';
import { type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const patiently = { timeout: PATIENCE_MS };
const field = (app: RunningApp, name: string) => app.page.getByPlaceholder(name, { exact: true });
/**
 * There is one entry per open connection, so comparing with a list of one id also proves that no
 * second socket was left open.
 */
const loggedInUsers = ({ record }: LocalServer) =>
  record.connections.filter(({ isOpen }) => isOpen).map(({ userId }) => userId);

/** As the desktop opens a link: by starting the program once more. */
async function openLink(app: RunningApp, { address }: LocalServer, token: string): Promise<void> {
  // This waits for the second program only. The running one reacts in its own time, so callers go
  // on to wait for something on the page.
  await app.spawnHost([`nerlo-cordo://link?url=${address}#join/${token}`]).ended;
}

/** From here on the page's timers move only when the story says so. */
async function stopClock(app: RunningApp): Promise<void> {
  // The clock can only be paused at a time that lies ahead of it. Starting from 0 makes sure that
  // the present does, and the pause then jumps there.
  await app.page.clock.install({ time: 0 });
  await app.page.clock.pauseAt(Date.now());
}

/**
 * Looks for each secret as a substring of everything recorded, so one hidden inside a path or a
 * payload counts too. Returning the secrets, not a boolean, lets a failed check show which one
 * leaked.
 */
function secretsOfOneSeenByOther(one: LocalServer, other: LocalServer): string[] {
  const seen = JSON.stringify([other.record.requests, other.record.events]);
  return [...one.record.secrets].filter((secret) => seen.includes(secret));
}

test('three refusals lock the button for 31 seconds; then the right password works', async ({ launch, server }) => {
  const [anna] = server.accounts;
  const app = await launch();
  await app.button('Sign in').waitFor();
  // The clock has to stand still before the third refusal, or the label could have moved past
  // 00:30 by the time it is read.
  await stopClock(app);

  for (const password of ['first guess', 'second guess', 'third guess']) {
    await app.submitSignIn({ ...anna, password });
    await app.sees('Authorization error. Please check your credentials');
  }
  await expectPage(app.button('Try again in 00:30')).toBeDisabled(patiently);
  // Thirty seconds bring the label from 00:30 to 00:00 with the button still locked. One more
  // second unlocks it, which makes the 31.
  await app.page.clock.runFor(30_000);
  await expectPage(app.button('Try again in 00:00')).toBeDisabled(patiently);
  await app.page.clock.runFor(1000);
  await expectPage(app.button('Sign in')).toBeEnabled(patiently);

  // With the clock still paused, whatever the page does by timer during the sign-in would not
  // happen.
  await app.page.clock.resume();
  await app.signIn(anna);
  await expect.poll(() => loggedInUsers(server)).toEqual([anna.id]);
});

test('an expired link leads back to the sign-in; by a good one a guest enters with the mailed code, and is still there after a restart', async ({
  launch,
  server,
}) => {
  const app = await launch();
  await app.button('Sign in').waitFor();
  await openLink(app, server, server.links.expired);
  await app.sees('The link has expired');
  await app.button('Go back').click();
  await field(app, 'Login').waitFor();

  await openLink(app, server, server.links.oneTimeCode);
  await field(app, 'Display name').fill('Maria Lindqvist');
  await field(app, 'Email').first().fill('maria@partner.example');
  // Stopped before the click, so that the countdown is still at its first value, 01:30, when the
  // check looks.
  await stopClock(app);
  await app.button('Sign in').click();
  await app.sees('Code sending will be available in 01:30');
  await app.page.clock.resume();

  // The mail with the code may lie beside the one with the invitation.
  await openLink(app, server, server.links.oneTimeCode);
  // Each opening of the link asks the server about it once, so two requests show that the second
  // opening has got through. Typing the code earlier could put it into a form that is about to be
  // replaced.
  const checks = () => server.record.requests.filter(({ path }) => path.endsWith(`/link/${server.links.oneTimeCode}`));
  await expect.poll(checks).toHaveLength(2);
  await field(app, 'Code').fill('00000');
  await app.button('Confirm').click();
  await app.sees('Incorrect confirmation code');
  // The wrong attempt has not used up the code: the one from the first mail is still accepted.
  await field(app, 'Code').fill(server.record.mails[0]?.code ?? '');
  await app.button('Confirm').click();
  await app.button('Maria Lindqvist').waitFor();

  await app.restart();
  await app.button('Maria Lindqvist').waitFor();
});

test('no other server hears of a sign-in, not even one that knows stolen passwords', async ({ launch, server }) => {
  const app = await launch({ hasNetworkLog: true });
  await app.signIn(server.accounts[0]);
  await app.quit();

  // Read only after the program has quit, when it no longer writes to the log.
  const log = readFileSync(join(app.appDataFolder, 'network.json'), 'utf8');
  const asked = [...log.matchAll(/"url":"(https?:\/\/[^/"]+)/g)].map(([, origin]) => new URL(String(origin)).hostname);
  expect([...new Set(asked)].sort()).toEqual(['127.0.0.1', 'app.localhost']);
});

test('a chosen server gets the sign-in and the socket, also after a restart', async ({
  launch,
  server,
  startServer,
}) => {
  const other = await startServer();
  // The feature is set on the second server alone. The corporate button further down therefore
  // shows that the page has taken its features from the chosen server.
  other.knobs.setFeature('nerlo-oauth2', true);
  const app = await launch();
  await app.button('Change server').click();
  // An address with a path that leads nowhere is refused, and the form stays open for another try.
  await field(app, 'Server URL').fill(`${other.address}/nothing-here`);
  await app.button('Save').click();
  await app.sees('The server is unavailable');

  // A query string after the address does no harm, and Enter saves just as the button does.
  await field(app, 'Server URL').fill(`${other.address}/?from=mail`);
  await app.page.keyboard.press('Enter');
  await app.button('Sign in via the corporate server').waitFor();
  await app.signIn(other.accounts[0]);
  await app.restart();

  await app.button(other.accounts[0].name).waitFor();
  // After the restart the socket must go to the chosen server again. The single entry also means
  // that the connection from before the restart is closed.
  await expect.poll(() => loggedInUsers(other)).toEqual([other.accounts[0].id]);
  expect(secretsOfOneSeenByOther(other, server)).toEqual([]);
});

test('a link to another server and the way back: neither server sees a secret of the other', async ({
  anna,
  server,
  startServer,
}) => {
  const other = await startServer();
  // Needs a running session or sign-in form to leave. It ends on the guest form of the other
  // server, whose address must be on show, so that the user knows where the name will go.
  const followLink = async () => {
    await openLink(anna, other, other.links.plain);
    await anna.button('Yes').click();
    await field(anna, 'Display name').waitFor();
    await anna.sees(other.address);
  };

  // Whoever is in a call with her must not wait there alone.
  server.knobs.ringAs(server.accounts[1].id, server.accounts[0].id);
  await reactToCall(anna, 'Answer');
  await anna.page.locator('.conference-modal').waitFor();
  await openChat(anna, 'Saved Messages');
  await type(anna, 'Half a thought');
  await followLink();
  // The server hears that she has left the call, and only after that is her socket checked to be
  // closed. Leaving for another server must do both.
  await expect.poll(() => server.record.events.map(({ name }) => name)).toContain('conference_exit');
  await expect.poll(() => loggedInUsers(server)).toEqual([]);
  await anna.button('Go back').click();
  await anna.button(server.accounts[0].name).waitFor();
  // Going back resumes her session without a password, and the half-written text is still in the
  // chat list.
  await expect.poll(() => loggedInUsers(server)).toEqual([server.accounts[0].id]);
  await chatRow(anna, 'Saved Messages').getByText('Half a thought').waitFor();

  await followLink();
  await field(anna, 'Display name').fill('Anna from Larkfield');
  await anna.button('Sign in').click();
  await anna.button('Anna from Larkfield').waitFor();
  // The guest's id is made up by the server, so any string will do, but there must be exactly one.
  await expect.poll(() => loggedInUsers(other)).toEqual([expect.any(String)]);
  expect([secretsOfOneSeenByOther(server, other), secretsOfOneSeenByOther(other, server)]).toEqual([[], []]);

  // Whoever comes after the sign-out must not find the way back into her session.
  await anna.button('Anna from Larkfield').click();
  await anna.button('Logout').click();
  await field(anna, 'Login').waitFor();
  // The same steps as before with a different end: earlier "Go back" brought her name back, now it
  // must stop at the login form.
  await openLink(anna, other, other.links.plain);
  await anna.button('Go back').click();
  await field(anna, 'Login').waitFor();
});

test('after Anna has signed out, Ben signs in as himself, and stays himself', async ({ anna: app, server }) => {
  const [anna, ben] = server.accounts;
  await app.button(anna.name).click();
  await app.button('Logout').click();
  // The login is kept for next time, the password is not. Waiting for the login first means that
  // the two checks below look at the finished form.
  await expectPage(field(app, 'Login')).toHaveValue(anna.login, patiently);
  await expectPage(field(app, 'Password')).toHaveValue('');
  expect(await app.page.evaluate(() => Object.keys(localStorage))).not.toContain('ls_password');

  await app.signIn(ben);
  await expect.poll(() => loggedInUsers(server)).toEqual([ben.id]);
  await expectPage(app.page.getByText(anna.name)).toHaveCount(0);

  // Without tokens, the next start signs in with whatever was kept.
  await app.quit();
  // Revoked between quit and start, so that the new start cannot resume Ben's session by token. If
  // Anna's credentials had been kept instead of his, her name would come up here.
  server.knobs.revokeTokens(ben.id);
  await app.start();
  await app.button(ben.name).waitFor();
  await expect.poll(() => loggedInUsers(server)).toEqual([ben.id]);
});

test('a corporate sign-in leads on to the invitation, from a page that was loaded anew meanwhile', async ({
  launch,
  server,
}) => {
  server.knobs.setFeature('nerlo-oauth2', true);
  const app = await launch();
  await app.button('Sign in').waitFor();
  await openLink(app, server, server.links.plain);
  await app.page.getByRole('tab', { name: 'Internal user' }).click();
  await app.button('Sign in via the corporate server').click();
  // The reload may come only once the corporate sign-in is under way, which this request shows.
  await expect.poll(() => server.record.requests.some(({ path }) => path.startsWith('/uaa/'))).toBe(true);

  await app.page.reload();
  // By now the guest's form stands there again.
  await field(app, 'Display name').waitFor();
  // The token comes back by link, as after a sign-in outside the page. The page that began the
  // sign-in is gone by then, so the "Join" button proves that the invitation was remembered across
  // the reload.
  const { newToken } = server.issueSession(server.accounts.at(-1)?.id ?? '');
  await app.spawnHost([`nerlo-cordo://redirect?access_token=${newToken}&expires_in=3600`]).ended;
  await app.button('Join').click();
  await chatRow(app, 'Weekly sync').waitFor();
});
