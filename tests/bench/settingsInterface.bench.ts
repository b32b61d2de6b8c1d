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

/** Changes the theme's attribute alone, and resolves when the page has painted it. */
const changeAttribute = (page: Page, theme: string) =>
  page.evaluate(async (name) => {
    document.documentElement.dataset.theme = name;
    await new Promise(requestAnimationFrame);
    await new Promise((painted) => setTimeout(painted));
  }, theme);

async function measureSave(app: RunningApp): Promise<Figure> {
  const { page } = app;
  await openChat(app, `${MESSAGES} messages`);
  await historyOf(app).locator('li.message').first().waitFor();
  const { costMsOf } = await mainThreadOf(page);
  const [saves, changes]: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    const dialog = await openSettings(app, 'Interface');
    await dialog.getByText(round % 2 ? 'Classic' : 'Dark', { exact: true }).click();
    saves.push(
      await costMsOf(() =>
        page.locator('#settings-save-btn').evaluate(async (button: HTMLElement) => {
          button.click();
          await new Promise(requestAnimationFrame);
          await new Promise((painted) => setTimeout(painted));
        }),
      ),
    );
    const saved = round % 2 ? 'classic' : 'dark';
    changes.push(await costMsOf(() => changeAttribute(page, round % 2 ? 'dark' : 'classic')));
    await changeAttribute(page, saved);
  }
  return {
    name: `Save of a theme with ${MESSAGES} messages, against a change of the attribute`,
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
    await dialog.getByRole('button', { name: `Picture ${count + 2}`, exact: true, pressed: true }).waitFor();
  }
  await dialog.getByRole('button', { name: 'Save' }).click();
  while ((await storedPictures(app)) < UPLOADS) await app.page.waitForTimeout(100);
}

/** The last of the pictures lies behind the chats, so that the start has to read them. */
async function measureStarts(withUploads: RunningApp, without: RunningApp): Promise<Figure> {
  await uploadPictures(withUploads);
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
    return [await measureSave(one), await measureStarts(one, other)];
  });
}
