import { openChat } from '../support/chats';
import { messageRow, scrollUpTo } from '../support/history';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  await server.knobs.addSamples();
  const app = await (await launch()).signIn(server.accounts[0]);
  await openChat(app, 'Ben Okafor');
  await messageRow(app, 'Coffee first?').waitFor();
  await shoot('bubbles-latest', app.page);
  await scrollUpTo(app, 'That goes on the back wall');
  await shoot('bubbles-media', app.page);
  await scrollUpTo(app, 'Cheaper than last year');
  await shoot('bubbles-files', app.page);

  await openChat(app, 'Spring release');
  await messageRow(app, 'The bank has answered').click({ button: 'right' });
  await app.page.getByRole('menuitem', { name: 'Select' }).waitFor();
  await shoot('bubbles-menu', app.page, { isFixedSize: true });
  await app.page.getByRole('menuitem', { name: 'Select' }).click();
  await shoot('bubbles-selecting', app.page);

  await openChat(app, 'Notifications');
  await messageRow(app, 'Running club').last().waitFor();
  await shoot('bubbles-notices', app.page);
}) satisfies Screens;
