import { openChat } from '../support/chats';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const app = await (await launch()).signIn(server.accounts[0]);
  const { page } = app;
  await openChat(app, 'Book fair');
  await app.button('Search in this chat').click();
  await page.getByRole('searchbox', { name: 'Search messages' }).fill('#todo');
  await page.locator('.found-message').first().click();
  await app.button('Choose a sender').waitFor({ state: 'attached' });
  await shoot('pins-bar-and-search', page);

  await app.button('Choose a sender').click();
  await page.getByRole('dialog').getByText('Ben Okafor').waitFor();
  await shoot('pins-sender-picker', page);
  await page.getByRole('dialog').getByText('Ben Okafor').click();
  await app.button('Choose dates').click();
  await page.getByRole('dialog').getByText('1', { exact: true }).first().dblclick();
  await app.button('Apply').click();
  await app.button('All pinned messages').click();
  await page.locator('.pinned-drawer .link-card').waitFor();
  await shoot('pins-drawer', page);

  await app.button('Close the search').click();
  await openChat(app, 'Stand screen');
  await app.button('All pinned messages').click();
  await app.button('Unpin all messages').waitFor();
  await shoot('pins-drawer-of-media', page);
  await page.locator('.pinned-drawer').getByRole('button', { name: 'Loop.webm' }).click();
  await page.getByRole('dialog').waitFor();
  await shoot('pins-video-viewer', page);
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.keyboard.press('Escape');
  await page.locator('.pinned-drawer').waitFor({ state: 'detached' });
  for (const serial of [2, 1]) {
    await page.locator('.pinned-banner__jump').click();
    await app.sees(`Pinned message #${serial}`);
  }
  await shoot('pins-bar-with-picture', page);
  await page.locator('.message__babble', { hasText: 'Ines lends us' }).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Pin', exact: true }).click();
  await shoot('pins-question', page);
}) satisfies Screens;
