import { openSharingMenu, showNewTable } from '../support/calls';
import { openChat } from '../support/chats';
import type { Screens } from '../support/Screens';

/** A document on the stage of a group's call: with the sharing menu, beside the mosaic, and with all the room. */
export default (async ({ launch, server, shoot }) => {
  const [anna, ben] = server.accounts;
  server.knobs.openSuiteTo(anna.id);
  const app = await (await launch()).signIn(anna);
  const { page } = app;
  const { confId } = server.knobs.ringAs(ben.id, server.roomId);
  server.knobs.addCallParticipants(confId, 4);
  await openChat(app, 'Weekly sync');
  await page.locator('.heading--main .js-item-call').getByRole('button').click();
  await showNewTable(app, 'Holidays');
  await page.frameLocator('.conference-modal iframe').getByRole('textbox').waitFor();
  await openSharingMenu(app);
  await shoot('document-in-call', page);
  await page.keyboard.press('Escape');

  await page.getByRole('button', { name: 'Switch to mosaic mode' }).click();
  await page.getByRole('menuitem', { name: 'Mosaic mode' }).click();
  await shoot('document-in-call-mosaic', page);
  await page.locator('.js-tools-full-screen').click();
  await shoot('document-in-call-full', page);
}) satisfies Screens;
