import { expect, test } from '../support';

test('a first start shows the sign-in screen, and quitting leaves no process', async ({ launch }) => {
  const app = await launch({ settings: null });
  await app.button('Войти').waitFor();
  expect(app.engineProcesses()).not.toEqual([]);

  expect(await app.quit()).toBe(0);
  await expect.poll(() => app.engineProcesses()).toEqual([]);
});

test('a killed host takes its browser along, and the next start works', async ({ launch }) => {
  const app = await launch();
  await app.kill();
  await expect.poll(() => app.engineProcesses()).toEqual([]);

  await app.start();
  await app.button('Sign in').waitFor();
});
