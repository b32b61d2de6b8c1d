import { chatRow, findChatRow } from '../support/chats';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const app = await (await launch()).signIn(server.accounts[0]);
  await chatRow(app, 'Ben Okafor').waitFor();
  await shoot('chats-list', app.page);

  await (await findChatRow(app, 'Ben Okafor')).click({ button: 'right' });
  await app.page.getByRole('menuitem').first().waitFor();
  await shoot('chats-menu', app.page);
}) satisfies Screens;
