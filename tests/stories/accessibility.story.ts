import type { Page } from 'playwright';
import { expect, type RunningApp, test } from '../support';
import { reactToCall } from '../support/calls';
import { openChat } from '../support/chats';
import { findAxeFaults, findCutOffControls, findMotion } from '../support/faultsInSight';
import { messageRow } from '../support/history';
import { openInfoPanel } from '../support/openInfoPanel';
import { openSettings } from '../support/openSettings';

test.scoped({ reusesPrograms: true });

/** Axe reads each of many screens twice, which takes long on a busy machine. */
const PATIENCE_MS = 600_000;
/** A screen of 1600 x 1080 at a zoom of 200 %. */
const ZOOMED = { width: 800, height: 540 };

const press = async (app: RunningApp, ...names: string[]) => {
  for (const name of names) await app.button(name).first().click();
};

/** Each is opened from the one before it, as a user would. */
const SCREENS: [name: string, open: (app: RunningApp) => Promise<unknown>][] = [
  ['a chat', (app) => openChat(app, 'Ben Okafor')],
  ['the menu of a message', ({ page }) => page.locator('li.message').last().click({ button: 'right' })],
  [
    'the viewer',
    async ({ page }) => {
      await page.keyboard.press('Escape');
      await page.locator('.dialog').getByRole('link', { name: /lake/ }).last().click();
      await page.locator('.media-gallery__image').waitFor();
    },
  ],
  [
    'the details of a chat',
    async (app) => {
      await app.page.keyboard.press('Escape');
      await openInfoPanel(app);
    },
  ],
  [
    'search results',
    async ({ page }) => {
      await page.keyboard.press('Escape');
      await page.getByRole('searchbox').first().fill('the');
      await page.locator('.js-messages-list .contacts-list__item').first().waitFor();
    },
  ],
  ['the contacts', ({ page }) => page.getByRole('link', { name: 'Contacts' }).click()],
  [
    'the calls',
    async ({ page }) => {
      await page.getByRole('link', { name: 'Calls' }).click();
      await page.getByRole('listitem').filter({ hasText: 'Support desk' }).click();
      await page.getByRole('option').first().waitFor();
    },
  ],
  [
    'a new group',
    async (app) => {
      await app.page.getByRole('link', { name: 'Chats' }).click();
      await press(app, 'new');
      await app.page.getByRole('textbox', { name: 'group name' }).fill('Launch');
    },
  ],
  ['its calls and links', (app) => press(app, 'Next')],
  ['its permissions', (app) => press(app, 'Next')],
  [
    'its people',
    async (app) => {
      await press(app, 'Next');
      await app.page.locator('.person-row').nth(1).waitFor();
    },
  ],
  [
    'the invitation to it',
    async (app) => {
      await press(app, 'Create');
      await app.sees('Anna Lindgren invites you to a group chat in Nerlo-Cordo.');
    },
  ],
];

/** Settles when the page is painted in the theme. Its colours change at once: the way between would take a second. */
const wear = (page: Page, theme: string) =>
  page.evaluate(async (value) => {
    const haste = new CSSStyleSheet();
    haste.replaceSync('*, ::before, ::after { transition: none !important }');
    document.adoptedStyleSheets.push(haste);
    document.documentElement.dataset.theme = value;
    await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
    document.adoptedStyleSheets.pop();
  }, theme);

async function findFaults(page: Page): Promise<string[]> {
  const found = await findMotion(page);
  await wear(page, 'classic');
  found.push(...(await findCutOffControls(page)), ...(await findAxeFaults(page)));
  for (const theme of ['light', 'dark']) {
    await wear(page, theme);
    // Only the colours differ.
    found.push(...(await findAxeFaults(page, ['color-contrast'])).map((fault) => `${theme}: ${fault}`));
  }
  return found;
}

test(
  'each main screen has no fault that axe finds, cuts nothing off at 200 % zoom, and keeps still on request',
  async ({ launch, server }) => {
    const [anna, ben] = server.accounts;
    server.knobs.addSamples();
    server.knobs.sendSample(ben.id, server.knobs.write(ben.id, anna.id, 'Look').roomID, 'photo');
    const app = await launch();
    const { page } = app;
    await page.setViewportSize(ZOOMED);
    await page.emulateMedia({ reducedMotion: 'reduce' });
    // What had begun before goes on, as the colours of a window that has just become the active one.
    await page.evaluate(() => Promise.allSettled(document.getAnimations().map(({ finished }) => finished)));

    const faults: Record<string, string[]> = {};
    async function look(name: string): Promise<void> {
      const found = await findFaults(page);
      if (found.length > 0) faults[name] = found;
    }

    await page.locator('#tb-password').waitFor();
    await look('sign-in');
    await app.signIn(anna);
    for (const [name, open] of SCREENS) {
      await open(app);
      await look(name);
    }
    await press(app, 'Close');
    for (const section of ['Profile', 'Interface', 'Sound and video']) {
      await openSettings(app, section);
      await look(`settings: ${section}`);
      await page.keyboard.press('Escape');
    }
    expect(faults).toEqual({});
  },
  PATIENCE_MS,
);

test('a window of 640 x 400 cuts nothing off either, and leaves all of it in reach', async ({ launch, server }) => {
  const [anna, ben] = server.accounts;
  server.knobs.addSamples();
  server.knobs.sendSample(ben.id, `3-${server.roomId}`, 'contact');
  const app = await (await launch()).signIn(anna);
  const { page } = app;
  await page.setViewportSize({ width: 640, height: 400 });
  const faults: string[] = [];
  const look = async () => faults.push(...(await findCutOffControls(page)));

  await openChat(app, 'Team handbook');
  await messageRow(app, 'report.final').waitFor();
  await look();
  await openChat(app, 'Weekly sync');
  await messageRow(app, 'Ines Carver').waitFor();
  await look();
  await app.button('Emoji and stickers').press('Enter');
  await app.button('😀').waitFor();
  await look();
  await page.keyboard.press('Escape');
  await page.locator('.js-user-profile').click();
  await look();
  await page.keyboard.press('Escape');
  expect(faults).toEqual([]);

  // The preview, which stays in sight in a higher window, would lie over all that is scrolled up.
  const settings = await openSettings(app, 'Interface');
  await settings.locator('.settings-list').evaluate((list) => list.scrollTo(0, list.scrollHeight));
  const isInSight = await settings.getByRole('slider').evaluate((slider) => {
    const { left, top, width, height } = slider.getBoundingClientRect();
    return document.elementFromPoint(left + width / 2, top + height / 2) === slider;
  });
  expect(isInSight).toBe(true);
});

test(
  'a call has no such fault either, neither while it rings nor in its window',
  async ({ launch, server }) => {
    const [anna, ben] = server.accounts;
    server.knobs.setFeature('telephony', true);
    const app = await (await launch()).signIn(anna);
    const { page } = app;
    await page.emulateMedia({ reducedMotion: 'reduce' });
    const { confId } = server.knobs.ringAs(ben.id, server.roomId);
    server.knobs.addCallParticipants(confId, 3);
    const ringing = await app.window('call-request');
    await ringing.emulateMedia({ reducedMotion: 'reduce' });
    await ringing.getByRole('button', { name: 'Answer' }).waitFor();
    const faults: Record<string, string[]> = { ringing: await findFaults(ringing) };

    await reactToCall(app, 'Answer');
    await page.locator('.conference-modal video[data-state="play"]').filter({ visible: true }).first().waitFor();
    faults.window = await findFaults(page);

    // The call takes room from its dialogs, and from the page's header.
    await page.setViewportSize({ width: 640, height: 400 });
    await app.button('Add participants').click();
    await page.getByRole('dialog').getByText('Tessa de Vries').click();
    await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
    await app.button('Minimize the call').click();
    faults.small = await findCutOffControls(page);
    expect(faults).toEqual({ ringing: [], window: [], small: [] });
  },
  PATIENCE_MS,
);
