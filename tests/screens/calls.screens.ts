import type { Screens } from '../support/Screens';

/** The calls of a newcomer: one chat's, the chat beside them, an ended conference, and the question before a deletion. */
export default (async ({ server, launch, shoot }) => {
  server.knobs.addSamples();
  const { page } = await (await launch()).signIn(server.accounts[0]);
  const openRow = (name: string) => page.getByRole('listitem').filter({ hasText: name }).click();
  await page.getByRole('link', { name: 'Calls' }).click();
  await openRow('Support desk');
  await page.getByRole('option').nth(2).click();
  await shoot('calls-history', page);

  await openRow('Town hall');
  await page.getByRole('option').first().click();
  await page.locator('.message-tools .js-info').click();
  await page.getByText('Nora Ashby').waitFor();
  await shoot('calls-statistics', page);
  await page.keyboard.press('Escape');

  await page.getByRole('button', { name: 'Call list actions' }).click();
  await page.getByRole('menuitem', { name: 'Select' }).click();
  await openRow('Spring release');
  await page.locator('.js-delete-select-calls').click();
  await shoot('calls-deletion', page);
}) satisfies Screens;
