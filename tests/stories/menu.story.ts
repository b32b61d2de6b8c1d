/*
 * Works the program's own menu and checks what outlasts a restart or a reload. Confirmations are
 * answered inside the host process, so agreeToEverything has to run before an item that asks.
 */
import { expect, type RunningApp, test } from '../support';

test.scoped({ reusesPrograms: true });

async function choose({ page }: RunningApp, menu: string, item: string): Promise<void> {
  await page.getByRole('menuitem', { name: menu, exact: true }).click();
  await page.getByRole('menu').getByText(item, { exact: true }).click();
}

const agreeToEverything = (app: RunningApp) =>
  app.inHost(({ desktop }) => {
    // Replaces the answer to message boxes with 0, the index of the first button, for as long as
    // this host process runs.
    desktop.dialogs.script.message = () => 0;
  });

test('after "Clear session data" the next start is signed out', async ({ anna }) => {
  await agreeToEverything(anna);
  // The page may be gone before it has confirmed the click.
  await Promise.all([choose(anna, 'File', 'Clear session data').catch(() => {}), anna.host.reported('relaunch')]);
  // The old process has to be gone before a new one starts on the same profile.
  await anna.host.ended;

  await anna.start();
  await anna.button('Sign in').waitFor();
});

test('debug mode shows in the title bar, and both it and the menu are back after "Reload the client"', async ({
  anna,
}) => {
  await agreeToEverything(anna);
  await choose(anna, 'Support', 'Recording debug information for support');
  await anna.sees('debugging');

  // The wait for the load begins together with the click, or a quick reload could be over before
  // anyone listens.
  await Promise.all([anna.page.waitForEvent('load'), choose(anna, 'File', 'Reload the client')]);
  await anna.page.getByRole('navigation').first().waitFor();
  await anna.sees('debugging');
  await anna.page.getByRole('menuitem', { name: 'Support' }).click();
  await anna.page.getByRole('menuitemcheckbox', { checked: true }).waitFor();
  expect(anna.log()).toContain('Контекстное меню сейчас откроется');
});
