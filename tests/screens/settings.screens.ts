import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  const app = await (await launch({ hasDevices: true })).signIn(server.accounts[0]);
  await app.page.locator('.js-user-profile').click();
  await app.page.locator('.js-settings').click();
  await app.page.locator('.settings-list__video').and(app.page.locator('[data-state="play"]')).waitFor();
  await shoot('settings-media', app.page);
}) satisfies Screens;
