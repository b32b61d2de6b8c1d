/*
 * Measures what the info panel's list of photos loads when it opens, and what the panel and the
 * viewers of pinned messages leave behind after use. The chat is filled through the server before
 * the app starts. Loading is counted at the very first opening; only then are opening and closing
 * repeated under leftBehind, which needs work that ends where it began.
 */
import type { Figure } from '../../app/shared/Figure';
import { openChat } from '../support/chats';
import { leftBehind } from '../support/leftBehind';
import { openInfoPanel } from '../support/openInfoPanel';
import { World } from '../support/World';

const PHOTOS = 2000;
/** Three pages: the window's height, and the engine's own reach beyond it. */
const THUMBNAILS_NEAR = 60;

export default function measurePanel(): Promise<Figure[]> {
  return World.during(async ({ server, launch }) => {
    const [account, partner] = server.accounts;
    const { roomID } = server.knobs.write(partner.id, account.id, 'Look');
    const pinned = (['photo', 'video'] as const).map((kind) => server.knobs.sendSample(partner.id, roomID, kind)._id);
    server.knobs.pin(account.id, pinned);
    // Starts at 1 because the pinned photo is already one of the 2,000. The button below is found
    // by the exact sum, 'Photos 2000'.
    for (let count = 1; count < PHOTOS; count++) server.knobs.sendSample(partner.id, roomID, 'tinyPhoto');
    // These lines come after the photos, so the newest messages of the chat are plain text.
    for (let line = 0; line < 60; line++) server.knobs.write(partner.id, roomID, `Line ${line}`);
    server.knobs.read(account.id, roomID);
    const anna = await (await launch()).signIn(account);
    const { page } = anna;
    await openChat(anna, partner.name);
    await openInfoPanel(anna);

    const thumbnails = page.locator('.js-media-messages img');
    const open = async () => {
      await page.getByRole('button', { name: `Photos ${PHOTOS}` }).dispatchEvent('click');
      await page.locator('.info-panel-details--open .js-media-messages').waitFor();
    };
    const close = async () => {
      await page.locator('.js-panel-back').dispatchEvent('click');
      // Closed means that the thumbnails have left the page; otherwise the next opening could meet
      // those of the last one.
      await thumbnails.first().waitFor({ state: 'detached' });
    };

    await open();
    // Gives the pictures near the view time to load before they are counted.
    await page.waitForTimeout(3000);
    // Images that have no source yet are in the list too and are left out of the count.
    const loaded = await thumbnails.evaluateAll(
      (all: HTMLImageElement[]) => all.filter((one) => one.currentSrc).length,
    );
    await close();
    const ofPanel = await leftBehind(page, 'the list of photos', () => open().then(close));

    await anna.button('All pinned messages').click();
    const ofViewers = await leftBehind(page, "the drawer's viewers", async () => {
      // Pairs the beginning of a button's label with the element that proves its viewer open.
      // Escape is pressed only after that element has shown, and returns to the drawer for the
      // next kind.
      for (const [kind, shown] of Object.entries({ Photo: '.media-gallery__image', Video: 'media-control-bar' })) {
        await page.locator(`.pinned-drawer button[aria-label^="${kind}"]:enabled`).dispatchEvent('click');
        await page.locator(shown).waitFor();
        await page.keyboard.press('Escape');
      }
    });

    const name = 'Thumbnails that a list of 2,000 photos loads at its opening';
    return [{ name, value: loaded, unit: 'pictures', against: THUMBNAILS_NEAR, limit: 1 }, ...ofPanel, ...ofViewers];
  });
}
