import type { Screens } from '../support/Screens';

/** The calls of a newcomer. */
export default (async ({ server, launch, shoot }) => {
  server.knobs.addSamples();
  const anna = await (await launch()).signIn(server.accounts[0]);
  await anna.page.getByRole('link', { name: 'Calls' }).click();
  await anna.sees('Support desk');
  await shoot('calls', anna.page);
}) satisfies Screens;
