import { openChat } from '../support/chats';
import { historyOf } from '../support/history';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const app = await (await launch()).signIn(server.accounts[0]);
  const rows = historyOf(app).locator('li.message');

  await openChat(app, 'Spring release');
  await rows.first().waitFor();
  await shoot('dialog-group', app.page);

  await openChat(app, 'Ben Okafor');
  await rows.last().click({ position: { x: 2, y: 8 } });
  await shoot('dialog-selection', app.page);
  await app.button('Show').hover();
  await shoot('dialog-selection-menu', app.page, { isFixedSize: true });
  await app.page.locator('.drop-menu .js-forward').click();
  await shoot('dialog-forward', app.page, { isFixedSize: true });
  await app.page.keyboard.press('Escape');

  await openChat(app, 'Кухня');
  await rows.first().waitFor();
  await historyOf(app).evaluate((list) => list.scrollBy(0, -200));
  await shoot('dialog-unread', app.page);

  await openChat(app, 'Salary review');
  await shoot('dialog-notice', app.page, { isFixedSize: true });
}) satisfies Screens;
