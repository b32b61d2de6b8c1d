import { expect, test } from './support';
import { sharedDisplay } from './support/sharedDisplay';

test('a sign-in form that changes while the user looks a password up in another window keeps the cursor', async ({
  launch,
  server,
}) => {
  const { name: display } = await sharedDisplay({ width: 1280, height: 900 });
  server.knobs.setFeature('singleorg', true);
  server.knobs.setFeature('nerlo-oauth2', true);
  for (const [typed, focused] of [
    ['', 'username'],
    ['lark', 'organization'],
  ] as const) {
    server.knobs.hold('/system/feature');
    const app = await launch({ display });
    await app.page.locator('[name="organization"]').waitFor();
    await app.page.keyboard.type(typed);
    await app.lookElsewhere();
    server.knobs.release();
    await app.button('Sign in via the corporate server').waitFor();
    await app.lookAtWindow();
    expect(await app.page.evaluate(() => document.activeElement?.getAttribute('name'))).toBe(focused);
    await app.quit();
  }
});
