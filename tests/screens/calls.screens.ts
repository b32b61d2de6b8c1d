import type { Screens } from '../support/Screens';

/** The calls of a newcomer, and those of one chat. */
export default (async ({ server, launch, shoot }) => {
  server.knobs.addSamples();
  const { page } = await (await launch()).signIn(server.accounts[0]);
  await page.getByRole('link', { name: 'Calls' }).click();
  await page.getByRole('listitem').filter({ hasText: 'Support desk' }).click();
  await page.getByRole('option').first().waitFor();
  await page.getByRole('option').nth(2).click();
  await shoot('calls-history', page);

  await page.getByRole('button', { name: 'Cancel the action' }).click();
  await page.getByRole('button', { name: 'Call list actions' }).click();
  await page.getByRole('menuitem', { name: 'Select' }).click();
  await page.getByRole('listitem').filter({ hasText: 'Spring release' }).click();
  await page.getByRole('button', { name: 'Delete' }).click();
  await shoot('calls-deletion', page);
}) satisfies Screens;
