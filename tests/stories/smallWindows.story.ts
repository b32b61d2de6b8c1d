/*
 * Checks the program's secondary windows and the main window's title bar. The windows are opened
 * by code that runs in the host through `inHost`, then found by the name of their HTML page and
 * read like any other page. Language and theme are given as settings at launch, so the first story
 * expects Russian texts and the dark theme, while the second repeats the release notes with the
 * default settings.
 */
import { LANGUAGES, Theme } from '../../app/shared/records';
import { expect, type RunningApp, test } from '../support';

test.scoped({ reusesPrograms: true });

/** Opens the release notes, which begin with the running version, and closes them. */
async function readReleaseNotes(app: RunningApp): Promise<void> {
  const version = await app.inHost(async ({ container, TYPES, ReleaseNotesWindow }) => {
    await ReleaseNotesWindow.showWindow(container.get(TYPES.ApplicationStateService).getMainWindow());
    return container.get(TYPES.ConfigService).version;
  });
  const notes = await app.window('release-notes.html');
  // The first line must be the running version up to its first space, so "1.2.3 beta" calls for
  // "1.2.3". The second must be a list entry with some text after the dash.
  const [first, second] = (await notes.getByRole('textbox').inputValue()).split('\n');
  expect([first, second]).toEqual([version.split(' ')[0], expect.stringMatching(/^- \S/)]);
  // The event goes straight to the button, without the mouse and without Playwright's checks that
  // the button can be clicked.
  await notes.getByRole('button').dispatchEvent('click');
  await expect.poll(() => notes.isClosed()).toBe(true);
}

test("version, release notes and an embedded service's loader keep to the language and theme of the settings", async ({
  launch,
}) => {
  const app = await launch({ settings: { APP_LANGUAGE: LANGUAGES[0], APP_THEME: Theme.Dark } });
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

  await readReleaseNotes(app);

  await app.inHost(async ({ container, TYPES }) => {
    await container.get(TYPES.WindowManagementService).createView('super-app-loading');
  });
  const loader = await app.window('super-app-loading.html');
  await loader.locator('html[data-theme="dark"] .spinner').waitFor();
  // It cannot speak to the host.
  expect(await loader.evaluate(() => Object.keys(Reflect.get(globalThis, 'hostBridge')))).toEqual(['process']);
});

test('the release notes are there in English, too', async ({ launch }) => {
  await readReleaseNotes(await launch());
});

test('a double click on "Maximize" or on the title bar leaves the window large', async ({ anna }) => {
  const { page } = anna;
  const [maximize, restore] = [anna.button('Maximize'), anna.button('Restore')];
  // Each round begins by restoring, so it needs a large window. The check at its end guarantees
  // one for the next round.
  for (const target of [maximize, page.locator('.title-bar__title')]) {
    await restore.click();
    await maximize.waitFor();
    // Measured only after the restore, because the layout moves with the window's size. The point
    // is the middle of the target, 10 pixels below its top: x 100 and width 40 give 120.
    const { x = 0, y = 0, width = 0 } = (await target.boundingBox()) ?? {};
    await page.mouse.move(x + width / 2, y + 10);
    // The two clicks are sent separately to leave room for a wait between them. The first click on
    // the button already enlarges the window, while on the title bar it changes nothing, so
    // waiting there would never end.
    await page.mouse.down();
    await page.mouse.up();
    // Only then does something else lie under the mouse.
    if (target === maximize) await restore.waitFor();
    await page.mouse.down({ clickCount: 2 });
    await page.mouse.up({ clickCount: 2 });
    await restore.waitFor();
    // The button only tells what the page believes, so the host is asked as well.
    const isLarge = await anna.inHost(
      ({ container, TYPES }) => container.get(TYPES.ApplicationStateService).getMainWindow().state.isMaximized,
    );
    expect(isLarge).toBe(true);
  }
});
