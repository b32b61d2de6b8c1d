import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  const [anna, ben] = server.accounts;
  server.knobs.addSamples();
  server.knobs.write(ben.id, `3-${server.roomId}`, 'Good morning');
  const app = await (await launch()).signIn(anna);
  const { page } = app;
  await page.getByRole('listitem').filter({ hasText: 'Good morning' }).click();
  await page.getByRole('link', { name: 'Contacts' }).click();
  await page.locator('.js-user-icon').last().click();
  await app.button('User info').waitFor();
  await shoot('people-profile', page);

  await page.keyboard.press('Escape');
  await page.getByRole('listitem').filter({ hasText: 'Clara Mendes' }).first().click();
  await page.locator('.js-user-profile').click();
  await shoot('people-contacts-and-menu', page);

  await page.getByRole('searchbox').fill('engineer');
  await app.sees('...engineer');
  await page.locator('.js-mood').click();
  await app.button('Cancel').waitFor();
  await shoot('people-mood', page);
  await app.button('Cancel').click();
  await shoot('people-search', page);

  await app.spawnHost([`nerlo-cordo://link?url=${server.address}#join/${server.links.byApproval}`]).ended;
  await app.button('Join').waitFor();
  await shoot('people-join', page);
}) satisfies Screens;
