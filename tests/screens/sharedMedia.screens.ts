import { openChat } from '../support/chats';
import { openInfoPanel } from '../support/openInfoPanel';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const app = await (await launch()).signIn(server.accounts[0]);
  const { page } = app;
  const items = page.locator('.js-media-messages > li');
  await page.setViewportSize({ width: 800, height: 650 });
  await openChat(app, 'Photo club');
  await openInfoPanel(app);
  await page.getByRole('button', { name: /^Photos \d/ }).waitFor();
  await shoot('media-counters', page, { isFixedSize: true });

  for (const kind of ['Files', 'Audio files', 'Video files', 'Links', 'Photos']) {
    await page.getByRole('button', { name: new RegExp(`^${kind} \\d`) }).click();
    await items.first().waitFor();
    if (kind === 'Photos' || kind === 'Files') {
      await page.locator('.js-action-button').click();
      await page.getByRole('menuitem', { name: 'Select' }).click();
      await items.nth(1).click();
    }
    await shoot(`media-list-${kind.split(' ')[0]?.toLowerCase()}`, page, { isFixedSize: kind !== 'Photos' });
    // The change of size has closed the panel.
    if (kind === 'Photos') return;
    await page.locator('.js-panel-back').click();
    await items.first().waitFor({ state: 'detached' });
  }
}) satisfies Screens;
