import { openChat } from '../support/chats';
import { refusePosition } from '../support/refusePosition';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const app = await (await launch()).signIn(server.accounts[0]);
  const { page } = app;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await openChat(app, 'Spring release');

  // The panel closes when the window changes its size.
  await page.setViewportSize({ width: 800, height: 650 });
  await button('Emoji and stickers').press('Enter');
  await button('😀').waitFor();
  await shoot('stickers-emoji', page, { isFixedSize: true });
  await button('Flags').press('Enter');
  await button('🇦🇷').focus();
  await shoot('stickers-flags', page, { isFixedSize: true });
  await page.getByRole('tab', { name: 'Stickers' }).press('Enter');
  await button('Sticker 1').first().waitFor();
  await shoot('stickers-packs', page, { isFixedSize: true });
  await page.keyboard.press('Escape');

  await refusePosition(app);
  await page.locator('.js-message-attachment').click();
  await page.getByRole('menuitem', { name: 'Location' }).click();
  await page.getByText('Westmoor, Larkfield').waitFor();
  await button('About the map').click();
  await shoot('stickers-map', page);
}) satisfies Screens;
