/*
 * Starts a client that has never signed in, with a configuration file in its data folder. A usable
 * file fills in server and organisation, so name and password are enough; an unreadable one gives
 * an alert and leaves the usual sign-in working. Both stories write the file before the start, as
 * it is read while the client comes up.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from '../support';

const NEVER_SIGNED_IN = { APP_HAS_USER_EVER_LOGGED_IN: false };

test("the very first start takes server and organisation from the administrator's file", async ({ world, server }) => {
  const [anna] = server.accounts;
  // This address is not that of the running server, so the sign-in below depends on the one in the
  // preset file.
  const app = world.install({ server: 'http://127.0.0.1:1', settings: NEVER_SIGNED_IN });
  const preset = { server: server.address, organization: anna.organization };
  writeFileSync(join(app.appDataFolder, 'nerlo-tenant-config.json'), JSON.stringify(preset));
  await app.start();

  await app.page.waitForURL(/isAutoLogged=true/);
  await app.page.locator('[name="username"]').fill(anna.login);
  expect(await app.page.locator('[name="organization"]').inputValue()).toBe(anna.organization);
  await app.page.locator('[name="password"]').fill(anna.password);
  await app.button('Sign in').click();
  await app.button(anna.name).waitFor();
});

test('a file that is no JSON is an alert, and the usual sign-in follows', async ({ world, server }) => {
  const app = world.install({ settings: NEVER_SIGNED_IN });
  writeFileSync(join(app.appDataFolder, 'nerlo-tenant-config.json'), '<html>');
  await app.start();
  await expect.poll(() => app.log()).toContain('[renderer] [error] by-config-file-with-server-and-organization: ');
  // The alert goes by itself after some seconds, perhaps before anybody could look. Its page shows it again.
  const alert = app.page.getByRole('dialog').getByText('Something went wrong when trying to sign in automatically');
  const look = async () => {
    // Each round of the poll opens the alert's page anew, as a single look could come too late.
    await app.page.evaluate(() => location.assign('#login/auto'));
    return alert.isVisible();
  };
  await expect.poll(look).toBe(true);
  await app.signIn(server.accounts[0]);
});
