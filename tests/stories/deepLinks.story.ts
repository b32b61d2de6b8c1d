import { expect, test } from '../support';

test.scoped({ reusesPrograms: true });

test('a link starts the program on its join page', async ({ world, server }) => {
  const app = await world
    .install()
    .start([`nerlo-cordo://link?url=${server.address}/a?b=1#join/${server.links.plain}`]);
  await app.page.getByPlaceholder('Display name').waitFor();
  expect(app.page.url()).toContain(`#join/${server.links.plain}?${server.address}`);
});

test('after a signed-in start an endless link is an alert, and the next link works', async ({ anna }) => {
  await anna.restart();
  // It goes by itself after some seconds, perhaps before the second start has ended.
  const alert = anna.sees('Something went wrong, the deep link could not be opened');
  const secondStart = anna.spawnHost([`nerlo-cordo://link?url=${'x'.repeat(100_000)}`]);
  const [exitCode] = await Promise.all([secondStart.ended, alert]);
  expect(exitCode).toBe(0);

  await anna.spawnHost(['nerlo-cordo://link?url=https://chat.test:8443#join/abc']).ended;
  await anna.button('Yes').waitFor();
});
