import { expect as expectSight } from 'playwright/test';
import type { LocalServer } from '../../local-server';
import { expect, test } from '../support';
import { hearsSomebody, seesPicture } from '../support/calls';
import { PATIENCE_MS, type RunningApp } from '../support/RunningApp';

const sight = expectSight.configure({ timeout: PATIENCE_MS });
const dialog = (app: RunningApp) => app.page.getByRole('dialog', { name: 'Sound and video' });

async function triesDevices(app: RunningApp): Promise<void> {
  const picture = () =>
    dialog(app)
      .locator('video')
      .evaluate((video: HTMLVideoElement) => video.videoWidth);
  const level = () =>
    dialog(app)
      .locator('meter')
      .evaluate((meter: HTMLMeterElement) => meter.value);
  await sight.poll(picture).toBeGreaterThan(0);
  await sight.poll(level).toBeGreaterThan(0);
}

async function enterByLink(app: RunningApp, { address, links }: LocalServer): Promise<void> {
  await app.button('Sign in').waitFor();
  await app.spawnHost([`nerlo-cordo://link?url=${address}#join/${links.plain}`]).ended;
  await app.page.getByPlaceholder('Display name', { exact: true }).fill('Maria Lindqvist');
  await app.button('Sign in').click();
}

test('the first sign-in of an installation tries the devices, and no later start does', async ({ launch, server }) => {
  const app = await launch({ hasDevices: true, settings: { APP_HAS_USER_EVER_LOGGED_IN: false } });
  await app.signIn(server.accounts[0]);
  await triesDevices(app);
  await app.button('Save').click();
  await sight(dialog(app)).toBeHidden();

  await app.restart();
  await app.button(server.accounts[0].name).waitFor();
  expect(await dialog(app).count()).toBe(0);
});

test('a guest who comes by a link tries the devices, and joins the running call', async ({ launch, server }) => {
  const { confId } = server.knobs.ringAs(server.accounts[2].id, server.roomId);
  server.knobs.addCallParticipants(confId, 2);
  const app = await launch({ hasDevices: true });
  await enterByLink(app, server);
  await triesDevices(app);
  await dialog(app).getByRole('button', { name: 'Join the call' }).click();
  await Promise.all([seesPicture(app), hearsSomebody(app)]);
});
