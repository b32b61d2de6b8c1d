import { LANGUAGES, Theme } from '../../app/shared/records';
import { expect, test } from '../support';

const settings = { APP_LANGUAGE: LANGUAGES[0], APP_THEME: Theme.Dark };

test('the about window tells the version in the language and theme of the settings, and closes', async ({ launch }) => {
  const app = await launch({ settings });
  await app.inHost(({ container, TYPES, AboutWindow }) =>
    AboutWindow.showAboutWindow(container.get(TYPES.ApplicationStateService).getMainWindow()),
  );

  const about = await app.window('about.html');
  expect(await about.locator('body').innerText()).toMatch(
    /^Nerlo-Cordo\s+Приложение Nerlo-Cordo для \w+\s+\d+\.\d+\.\d+ от \d/,
  );
  expect(await about.locator('html').getAttribute('data-theme')).toBe('dark');
  await about.getByRole('button', { name: 'Закрыть' }).dispatchEvent('click');
  await expect.poll(() => about.isClosed()).toBe(true);
});

test.for(LANGUAGES)('the release notes in $name begin with the running version', async (APP_LANGUAGE, { launch }) => {
  const app = await launch({ settings: { APP_LANGUAGE } });
  const version = await app.inHost(async ({ container, TYPES, ReleaseNotesWindow }) => {
    await ReleaseNotesWindow.showWindow(container.get(TYPES.ApplicationStateService).getMainWindow());
    return container.get(TYPES.ConfigService).version;
  });

  const notes = await app.window('release-notes.html');
  const [first, second] = (await notes.getByRole('textbox').inputValue()).split('\n');
  expect([first, second]).toEqual([version.split(' ')[0], expect.stringMatching(/^- \S/)]);
  await notes.getByRole('button').dispatchEvent('click');
  await expect.poll(() => notes.isClosed()).toBe(true);
});

test("an embedded service's loader wears the theme and cannot speak to the host", async ({ launch }) => {
  const app = await launch({ settings });
  await app.inHost(async ({ container, TYPES }) => {
    await container.get(TYPES.WindowManagementService).createView('super-app-loading');
  });

  const loader = await app.window('super-app-loading.html');
  await loader.locator('html[data-theme="dark"] .spinner').waitFor();
  expect(await loader.evaluate(() => Object.keys(Reflect.get(globalThis, 'hostBridge')))).toEqual(['process']);
});
