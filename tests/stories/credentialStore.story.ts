import { expect, type RunningApp, test } from '../support';
import type { HostScope } from '../support/storyHost';

test.scoped({ reusesPrograms: true });

/** A start at which the credential store's prompt is cancelled, and the box that follows is answered. */
async function startWithoutKey(app: RunningApp, answer: 'Quit' | 'Reset') {
  await app.quit();
  const prepare = ({ desktop }: HostScope) => {
    desktop.dialogs.script.message = ({ message, buttons }) => {
      console.log(message);
      return buttons.indexOf(process.env.STORY_ANSWER ?? '');
    };
  };
  const host = app.spawnHost([], { hasCredentialStore: false, prepare, environment: { STORY_ANSWER: answer } });
  expect(await host.ended).toBe(0);
  // A process can be gone before its last words have arrived.
  await expect.poll(() => host.output).toContain("The system's credential store did not open");
  return host;
}

test('a credential store that refuses costs nothing when Anna quits, and everything only when she resets', async ({
  anna,
  server,
}) => {
  await startWithoutKey(anna, 'Quit');
  await anna.start();
  await anna.button(server.accounts[0].name).waitFor();

  const host = await startWithoutKey(anna, 'Reset');
  await host.reported('relaunch');
  await anna.start();
  await anna.page.locator('#btn-login').waitFor();
});
