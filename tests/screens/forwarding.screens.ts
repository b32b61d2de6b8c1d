import { findChatRow, openChat } from '../support/chats';
import type { Screens } from '../support/Screens';
import { beginWithMessage, messageField } from '../support/writing';

export default (async ({ launch, server, shoot }) => {
  const [anna, ben, vera] = server.accounts;
  server.knobs.addSamples();
  server.knobs.write(ben.id, anna.id, 'The plan is ready');
  const app = await (await launch()).signIn(anna);
  const { page } = app;
  await page.setViewportSize({ width: 800, height: 650 });
  await openChat(app, ben.name);
  await beginWithMessage(app, 'The plan is ready', 'Forward');
  await findChatRow(app, 'Новости компании');
  await shoot('forwarding-one', page);

  await page.getByRole('switch', { name: 'Select multiple' }).click();
  for (const name of ['Weekly sync', 'Saved Messages']) await (await findChatRow(app, name)).click();
  await messageField(app).fill('see this');
  await shoot('forwarding-few', page);

  await page.getByRole('searchbox').fill('ver');
  await page.getByRole('list', { name: 'Users' }).getByRole('listitem').filter({ hasText: vera.name }).click();
  await shoot('forwarding-search', page);
  await page.getByRole('searchbox').fill('');
  await shoot('forwarding-found', page);
}) satisfies Screens;
