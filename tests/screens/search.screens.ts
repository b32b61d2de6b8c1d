import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.addSamples();
  const app = await (await launch()).signIn(server.accounts[0]);
  const field = app.page.getByRole('searchbox');
  await field.fill('ben');
  await app.page.locator('.js-groups-list .contacts-list__item').first().click();
  await shoot('search-all-kinds', app.page);

  await field.fill('the');
  await app.page.locator('.js-messages-list .text--search', { hasText: 'the' }).first().waitFor();
  await app.page.locator('.js-messages-list .js-search-all').click();
  await app.page.locator('.js-messages-list .contacts-list__item').nth(4).click();
  await shoot('search-messages', app.page);
}) satisfies Screens;
