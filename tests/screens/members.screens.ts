import { chooseInChatMenu, openChat } from '../support/chats';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const app = await (await launch()).signIn(server.accounts[0]);
  const { page } = app;

  for (const [size, width, height] of [['small', 800, 650] as const, ['full', 1600, 1000] as const]) {
    const shootAs = (name: string) => shoot(`members-${name}-${size}`, page, { isFixedSize: true });
    async function openPanelOf(name: string) {
      await openChat(app, name);
      if (await page.locator('.info-panel-wrapper--toggle, .info-panel-wrapper--hide').count())
        await page.locator('.info-panel-strip').click();
    }
    await page.setViewportSize({ width, height });
    await page.waitForFunction((wanted) => innerWidth === wanted, width);

    await openPanelOf('Town hall');
    await page.locator('.js-group-members').click();
    await page.locator('.group-member').nth(2).click();
    await shootAs('panel');
    await page.keyboard.press('Escape');

    await openPanelOf('Running club');
    await page.locator('.js-room-delete').scrollIntoViewIfNeeded();
    await shootAs('actions');
    await page.locator('.js-access-requests').click();
    await page.locator('.access-request').first().click();
    await page.getByRole('menuitem', { name: 'Select multiple requests' }).click();
    await page.locator('.access-request').nth(1).click();
    await shootAs('requests');

    await chooseInChatMenu(app, 'Product news', 'Leave channel');
    await app.button('Continue').click();
    await page.getByRole('option').nth(1).click();
    await shootAs('leaving');
    await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  }
}) satisfies Screens;
