import { expect, test } from '../support';

test('a link starts the program on its join page', async ({ world, server }) => {
  const app = await world
    .install()
    .start([`nerlo-cordo://link?url=${server.address}/a?b=1#join/${server.links.plain}`]);
  await app.page.getByPlaceholder('Display name').waitFor();
  expect(app.page.url()).toContain(`#join/${server.links.plain}?${server.address}`);
});

test('after a signed-in start an endless link is an alert, and the next link works', async ({ anna }) => {
  await anna.restart();
  expect(await anna.spawnHost([`nerlo-cordo://link?url=${'x'.repeat(100_000)}`]).ended).toBe(0);
  await anna.sees('Something went wrong, the deep link could not be opened');

  await anna.spawnHost(['nerlo-cordo://link?url=https://chat.test:8443#join/abc']).ended;
  await anna.button('Yes').waitFor();
});
