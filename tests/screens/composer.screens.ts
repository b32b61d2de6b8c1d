import { findChatRow, openChat } from '../support/chats';
import type { Screens } from '../support/Screens';
import { beginWithMessage, messageField, send, type } from '../support/writing';

export default (async ({ launch, server, shoot }) => {
  const [anna, ben] = server.accounts;
  const question = 'Can we go through the checkout tomorrow at eleven?';
  server.knobs.addSamples();
  server.knobs.write(ben.id, `3-${server.roomId}`, question);
  const app = await (await launch()).signIn(anna);
  const { page } = app;
  const menuItem = (name: string) => page.locator('#context-menu-wrapper').getByRole('menuitem', { name, exact: true });
  await page.setViewportSize({ width: 800, height: 650 });
  await openChat(app, 'Weekly sync');

  await beginWithMessage(app, question, 'Reply');
  await type(app, 'Eleven is good for me and @');
  await shoot('composer-reply-mention', page);
  await page.keyboard.type('oka\n');
  await page.keyboard.press('Control+a');
  await messageField(app).click({ button: 'right', position: { x: 30, y: 18 } });
  await menuItem('Formatting').hover();
  await shoot('composer-menu', page, { isFixedSize: true });
  await menuItem('Add link').click();
  await page.keyboard.type('no address\n');
  await shoot('composer-link', page, { isFixedSize: true });
  await page.getByText('Cancel', { exact: true }).click();

  await app.button('Attach').click();
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), menuItem('File').click()]);
  const file = (number: number) => ({ name: `Notes ${number}.txt`, mimeType: 'text/plain', buffer: Buffer.from('x') });
  await chooser.setFiles(Array.from({ length: 100 }, (_, index) => file(index + 1)));
  await messageField(app).fill('A long line of thoughts\n'.repeat(14));
  await app.button('Cancel all (101)').waitFor();
  await shoot('composer-crowded', page);
  await app.button('Cancel all (101)').click();

  await send(app, 'See you at elven');
  await beginWithMessage(app, 'See you at elven', 'Edit');
  await shoot('composer-edit', page);
  await beginWithMessage(app, question, 'Forward');
  await shoot('composer-picking', page);
  await (await findChatRow(app, ben.name)).click();
  await app.button('Forwarding options').click();
  await shoot('composer-forward', page, { isFixedSize: true });
}) satisfies Screens;
