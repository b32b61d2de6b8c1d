import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  const { page } = await (await launch({ hasDevices: true })).signIn(server.accounts[0]);
  await page.locator('.js-user-profile').click();
  await page.locator('.js-settings').click();
  await page.locator('.settings-list__video[data-state="play"]').waitFor();
  await shoot('settings-media', page);
  await page.locator('.settings-list').evaluate((list) => list.scrollTo(0, list.scrollHeight));
  await shoot('settings-sound', page, { isFixedSize: true });
}) satisfies Screens;
