/*
 * Measures two costs of the interface settings: saving a theme while a long chat is open, and
 * starting with uploaded pictures. Two apps are signed in to the same account, but only the first
 * saves themes and receives the pictures. The saves come first because they need a running app,
 * while the starts begin by quitting both. Each cost is the median of several rounds beside that
 * of a plainer counterpart.
 */
import type { Page } from 'playwright';
import { type Figure, median } from '../../app/shared/Figure';
import { openChat } from '../support/chats';
import { historyOf } from '../support/history';
import { mainThreadOf } from '../support/mainThread';
import { openSettings } from '../support/openSettings';
import { timingStarts } from '../support/paintedStart';
import type { RunningApp } from '../support/RunningApp';
import { noisyPicture, storedPictures, uploadPicture } from '../support/uploads';
import { World } from '../support/World';

const ROUNDS = 7;
const MESSAGES = 300;
const UPLOADS = 10;
const SIDE_OF_3_MB = 1000;

/** Presses a button of the settings, after a bare change of the attribute if a theme is given, until it is painted. */
const closeWith = (page: Page, button: string, theme?: string) =>
  page.locator(button).evaluate(async (element: HTMLElement, wanted) => {
    // Set in the same task as the click, so that one frame paints both the new theme and the
    // closed dialog. Without a theme the attribute stays as it is.
    if (wanted) document.documentElement.dataset.theme = wanted;
    element.click();
    await new Promise(requestAnimationFrame);
    await new Promise((painted) => setTimeout(painted));
  }, theme);

async function measureSave(app: RunningApp): Promise<Figure> {
  const { page } = app;
  await openChat(app, `${MESSAGES} messages`);
  // The messages have to be there before the first round, as they are what a change of theme has
  // to restyle.
  await historyOf(app).locator('li.message').first().waitFor();
  const { costMsOf } = await mainThreadOf(page);
  const [saves, changes]: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    // Both close the dialog, which costs more than either change.
    await openSettings(app, 'Interface');
    changes.push(await costMsOf(() => closeWith(page, '#settings-cancel-btn', round % 2 ? 'classic' : 'dark')));
    // Puts the other theme back so that the save has a change to make. In round 0 the bare change
    // sets dark, this returns to classic, and the save then picks Dark; round 1 goes the opposite
    // way.
    await page.evaluate(
      (theme) => document.documentElement.setAttribute('data-theme', theme),
      round % 2 ? 'dark' : 'classic',
    );
    const dialog = await openSettings(app, 'Interface');
    // Choosing the theme lies outside the measured work, which begins with the press of the save
    // button.
    await dialog.getByText(round % 2 ? 'Classic' : 'Dark', { exact: true }).click();
    saves.push(await costMsOf(() => closeWith(page, '#settings-save-btn')));
  }
  return {
    name: `Save of a theme with ${MESSAGES} messages, against a change of the attribute alone`,
    value: median(saves),
    unit: 'ms',
    against: median(changes),
    limit: 1.5,
  };
}

async function uploadPictures(app: RunningApp): Promise<void> {
  const dialog = await openSettings(app, 'Interface');
  for (let count = 1; count <= UPLOADS; count++) {
    await uploadPicture(app, dialog, 'photo.png', noisyPicture(SIDE_OF_3_MB));
    // The first upload becomes Picture 3 and the tenth Picture 12. Waiting until it is pressed
    // keeps the uploads one after another and leaves the last one chosen.
    await dialog.getByRole('button', { name: `Picture ${count + 2}`, exact: true, pressed: true }).waitFor();
  }
  await dialog.getByRole('button', { name: 'Save' }).click();
  // The click doesn't wait for the pictures to be stored, and the app is quit soon afterwards, so
  // the store is asked until it holds all ten.
  while ((await storedPictures(app)) < UPLOADS) await app.page.waitForTimeout(100);
}

/** The last of the pictures lies behind the chats, so that the start has to read them. */
async function measureStarts(withUploads: RunningApp, without: RunningApp): Promise<Figure> {
  await uploadPictures(withUploads);
  // Both apps have to be down before the timing, which starts them anew.
  for (const app of [withUploads, without]) await app.quit();
  return timingStarts(`${MESSAGES} messages`, async (measure) => {
    const [loaded, bare]: [number[], number[]] = [[], []];
    // In turns, so that the machine's load weighs on both alike.
    for (let round = 0; round < ROUNDS; round++) {
      loaded.push((await measure(withUploads)).sinceRequestMs);
      bare.push((await measure(without)).sinceRequestMs);
    }
    return {
      name: `Start with ${UPLOADS} uploaded pictures of 3 MB, against one without`,
      value: median(loaded),
      unit: 'ms',
      against: median(bare),
      limit: 1.05,
    };
  });
}

export default function measureInterfaceSettings(): Promise<Figure[]> {
  return World.during(async ({ launch, server }) => {
    server.knobs.addLongChat(MESSAGES);
    const enter = async () => (await launch()).signIn(server.accounts[0]);
    const [one, other] = [await enter(), await enter()];
    // The array's entries are awaited in turn, so the save is finished before the second
    // measurement quits the apps.
    return [await measureSave(one), await measureStarts(one, other)];
  });
}
