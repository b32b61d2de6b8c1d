import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  server.knobs.openSuiteTo();
  const app = await (await launch()).signIn(server.accounts[0]);
  const { page } = app;
  const entry = (name: string) => page.getByRole('menuitem', { name, exact: true });
  await openChat(app, 'Team handbook');
  await messageRow(app, 'report.final').waitFor();
  await shoot('documents-chat', page);

  await page.locator('.js-message-attachment').click();
  await entry('Document for collaboration').hover();
  await entry('Create a table').waitFor();
  await shoot('documents-menu', page, { isFixedSize: true });
  await entry('Create a table').click();
  await page.getByRole('dialog').getByRole('textbox').fill('Holidays');
  await app.button('Create').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await app.button('Ombra').click();
  await shoot('documents-preview', page, { isFixedSize: true });
}) satisfies Screens;
