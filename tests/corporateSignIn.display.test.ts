import { afterAll, beforeAll } from 'vitest';
import { type UserAtDisplay, userAtDisplay } from '../app/runtime/testing/userAtDisplay';
import { startVirtualDisplay, type VirtualDisplay } from '../app/runtime/testing/virtualDisplay';
import { expect, type RunningApp, test } from './support';

let display: VirtualDisplay;
let user: UserAtDisplay;
beforeAll(async () => {
  display = await startVirtualDisplay({ width: 1280, height: 900 });
  user = await userAtDisplay(display.name);
});
afterAll(async () => {
  user?.leave();
  await display?.stop();
});

const openWindow = (app: RunningApp) => app.button('Sign in via the corporate server').click();

async function openForm(app: RunningApp): Promise<void> {
  await openWindow(app);
  await expect.poll(user.windowTitles).toContain('Corporate sign-in');
  const focusedField = () =>
    app.inHost(({ runtime }) =>
      runtime.windows
        .all()[1]
        ?.views[0]?.contents.call(() => document.hasFocus() && document.activeElement?.getAttribute('name')),
    );
  await expect.poll(focusedField).toBe('login');
}

test('the corporate window is cancelled, then signs in, and the next time asks nothing', async ({ launch, server }) => {
  server.knobs.setFeature('nerlo-oauth2', true);
  const [anna] = server.accounts;
  const app = await launch({ display: display.name, settings: { APP_HAS_USER_EVER_LOGGED_IN: false } });

  await openForm(app);
  await user.does('key Tab Tab Tab Return');
  await app.sees(/access_denied/);
  await expect.poll(user.windowTitles).toHaveLength(1);

  await openForm(app);
  await user.does(`type ${anna.login}\t${anna.password}\n`);
  // The installation's first sign-in tries the devices. Without any, a note follows, which has one button.
  await app.page
    .getByRole('dialog', { name: 'Sound and video' })
    .getByRole('button', { name: /^(Cancel|Close)$/ })
    .click();
  await app.button(anna.name).click();
  await expect.poll(user.windowTitles).toHaveLength(1);

  await app.button('Logout').click();
  await openWindow(app);
  await app.button(anna.name).waitFor();
  expect(app.log()).not.toMatch(/Failed to (start )?load/);
});
