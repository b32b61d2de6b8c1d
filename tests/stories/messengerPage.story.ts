/*
 * Checks how the messenger page starts, reloads and recovers: sign-in, moving between sections,
 * stored records, an absent server, language and theme. Most of it is judged from outside, by the
 * addresses the window passes through, the documents it loads and the requests and connections the
 * server records. Listeners and counts are taken before the action they measure, so that earlier
 * events do not blur the result.
 */
import { expect as expectPage } from 'playwright/test';
import { LANGUAGES, Theme } from '../../app/shared/records';
import { expect, type RunningApp, test } from '../support';
import { PATIENCE_MS } from '../support/RunningApp';

test.scoped({ reusesPrograms: true });

const patiently = { timeout: PATIENCE_MS };
const sidebar = (app: RunningApp) => app.page.getByRole('navigation');

/** Counts the documents that the window loads from now on. */
function countLoads(app: RunningApp): { loads: number } {
  // An object and not a number, so that the caller sees later increments. Changes of the hash load
  // no document and are not counted.
  const counter = { loads: 0 };
  app.page.on('domcontentloaded', () => counter.loads++);
  return counter;
}

test('a fresh profile passes the automatic sign-in and ends on the sign-in screen', async ({ launch, server }) => {
  const app = await launch({ settings: { APP_HAS_USER_EVER_LOGGED_IN: false } });
  await app.page.waitForURL(/#login$/);
  const addresses: string[] = [];
  // Also called when only the hash changes, which makes the steps of the automatic sign-in
  // visible.
  app.page.on('framenavigated', (frame) => addresses.push(new URL(frame.url()).hash));

  await app.page.evaluate(() => {
    // Removes the hash without navigating, so that the reload starts from the bare address.
    history.replaceState(null, '', location.pathname);
    location.reload();
  });

  // A set drops repeats and keeps the order of first appearance: "", "", "#login/auto", "#login"
  // becomes the three expected steps.
  await expect.poll(() => [...new Set(addresses)], patiently).toEqual(['', '#login/auto', '#login']);
  await app.button('Sign in').waitFor();
  expect(server.record.requests.map(({ path }) => path)).toContain('/api/v2/test');
});

test('a signed-in user moves between the sections, "#login" leads back to the chats, and all that is stored is enciphered', async ({
  anna,
}) => {
  await anna.page.getByRole('link', { name: 'Calls' }).click();
  await anna.sees('Your calls will appear here');

  // Only the hash changes, so the page stays loaded and its router has to send the signed-in user
  // back to the chats.
  await anna.page.evaluate(() => location.assign('#login'));

  await anna.page.waitForURL(/#chats$/);
  await anna.sees('Select a chat to start messaging');

  const stored = await anna.page.evaluate(() => ({ ...localStorage }));
  const { _enc, _reserve, ...records } = stored;
  const enciphered: string[] = JSON.parse(_enc);
  // The _enc record lists the names of the enciphered records. What remains after the filter is
  // stored without being listed there, and nothing may remain.
  expect(Object.keys(records).filter((key) => !enciphered.includes(key))).toEqual([]);
  // The set holds the distinct characters, so the record must be one character repeated, and not
  // empty.
  expect(new Set(_reserve).size).toBe(1);
  expect(await anna.page.evaluate(() => document.cookie)).toBe('lang=en');
});

test('a normal start reloads nothing, and damaged records do not stop it; the session and the closed sidebar survive it until Anna signs out', async ({
  anna,
  server,
}) => {
  await anna.page.evaluate((userId) => {
    const keys = ['sidebar', 'localTimeAndDateFormat', 'ls_cookies', 'ls_vesko_config', 'ls_login_by_link_state'];
    // The text is cut off inside a string, so parsing it as JSON throws. The records are damaged
    // before the restart, and the page has to start in spite of them.
    for (const key of [...keys, `ls_application_state_${userId}`]) localStorage.setItem(key, '{"broken');
  }, server.accounts[0].id);

  // Marks where the new connections begin, or the one from before the restart could pass for a
  // successful sign-in.
  const connectionsBefore = server.record.connections.length;
  await anna.restart();
  await sidebar(anna).waitFor();
  await expect
    .poll(
      () => server.record.connections.slice(connectionsBefore).some(({ isOpen, userId }) => isOpen && userId),
      patiently,
    )
    .toBe(true);
  // If the page had reloaded itself, the type would be "reload". Only the host's own first load
  // gives "navigate".
  const kindOfLoad = await anna.page.evaluate(() => performance.getEntriesByType('navigation')[0]?.toJSON().type);
  expect(kindOfLoad).toBe('navigate');

  await anna.button('Hide the sidebar').click();
  await anna.restart();
  await anna.sees('Select a chat to start messaging');
  await expectPage(sidebar(anna)).toBeHidden(patiently);
  await anna.button('Show the sidebar').click();
  await anna.page.reload();
  await expectPage(sidebar(anna)).toBeVisible(patiently);

  await anna.button(server.accounts[0].name).click();
  await anna.button('Logout').click();
  await anna.button('Sign in').waitFor();
  // The server must have confirmed the sign-out before the restart, which could otherwise cut the
  // request short.
  await expect.poll(() => server.record.requests.find(({ path }) => path.endsWith('/signout'))?.status).toBe(200);
  await anna.restart();
  await anna.button('Sign in').waitFor();
  expect(new URL(anna.page.url()).hash).toBe('#login');
});

test('with the server away at start the page still opens, and reloads once when it is back; one in use by then learns what that supports without a reload', async ({
  anna,
  server,
}) => {
  await anna.quit();
  await server.stop();
  await anna.start();
  await anna.sees('Select a chat to start messaging');
  // Counting begins once the page is open without a server, so the single load expected below is
  // the reload on its return.
  const counter = countLoads(anna);

  await server.start();

  await expect.poll(() => counter.loads, patiently).toBe(1);
  await anna.sees('Select a chat to start messaging');
  await expect
    .poll(() => server.record.connections.some(({ isOpen, userId }) => isOpen && userId), patiently)
    .toBe(true);
  // Asked again after the signed-in connection is up, to catch a second reload that came late.
  expect(counter.loads).toBe(1);

  server.knobs.setFeature('telephony', true);
  const versionsTold = () => server.record.requests.filter(({ path }) => path.endsWith('/serverinfo')).length;
  // Counts the version requests that fail while the server is away, whereas versionsTold counts
  // those that reached it.
  let versionsMissed = 0;
  anna.page.on('requestfailed', (request) => {
    if (request.url().includes('/serverinfo')) versionsMissed++;
  });
  await server.stop();
  await anna.page.reload();
  // Puts the cursor into the search field, which makes the page one in use: a reload would now
  // disturb somebody.
  await anna.page.getByRole('searchbox').click();
  // The page root has given up asking.
  await expect.poll(() => versionsMissed, patiently).toBe(4);
  const loadsBefore = counter.loads;
  const toldBefore = versionsTold();
  // Changed while the page is cut off, so the new name can only appear if the page refreshes its
  // data after reconnecting.
  server.knobs.updateUser(server.accounts[0].id, { name: 'Anna Berg' });

  await server.start();

  // Only waits until it can be clicked: a click would take the cursor out of the field.
  await anna.button('Dial a number').click({ trial: true });
  await anna.button('Anna Berg').waitFor();
  // One more answered request is enough to learn of the telephony feature, and the number of loads
  // must stay as it was.
  await expect.poll(versionsTold, patiently).toBe(toldBefore + 1);
  expect(counter.loads).toBe(loadsBefore);
});

test('the page takes its language from the host, and its theme until one is saved', async ({ launch, server }) => {
  const app = await launch({ settings: { APP_LANGUAGE: LANGUAGES[0], APP_THEME: Theme.Dark } });
  await app.signIn(server.accounts[0]);

  await app.page.getByRole('link', { name: 'Контакты' }).waitFor();
  await expectPage(app.page.locator('html')).toHaveAttribute('data-theme', 'dark');
});
