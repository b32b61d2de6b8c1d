import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  server.knobs.setFeature('telephony', true);
  const app = await (await launch()).signIn(server.accounts[0]);
  const { page } = app;
  await app.button('new').click();
  await page.getByRole('textbox', { name: 'group name' }).fill('Launch');
  await app.button('Next').click();
  await page.getByRole('radio', { name: 'Call with moderation' }).click();
  await app.button('Next').click();
  await app.button('Next').click();
  for (let index = 1; index <= 12; index++) await page.locator('.person-row').nth(index).click();
  await app.button('Give admin permissions').first().click();
  await shoot('group-steps-people', page);
  await app.button('Add a number').click();
  await page.keyboard.type('+79123456789');
  await shoot('group-steps-phones', page, { isFixedSize: true });
  await app.button('Cancel').click();
  await app.button('Create').click();
  await page.getByText('Close', { exact: true }).click();
  await page.locator('.access-row').first().waitFor({ state: 'attached' });
  await shoot('group-steps-panel', page);
}) satisfies Screens;
