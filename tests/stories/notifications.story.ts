import { expect as expectPage } from 'playwright/test';
import { build, type Rolldown } from 'vite-8';
import type { PersistenceNotification } from '../../app/renderer/notifications/display/PersistenceNotification';
import { expect, type RunningApp, test } from '../support';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { PATIENCE_MS } from '../support/RunningApp';
import { messageField } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sees = expectPage.configure({ timeout: PATIENCE_MS });
const lastNotice = (app: RunningApp) =>
  app.inHost(({ desktop }) => {
    const { title, body, isSilent } = desktop.notices.at(-1)?.notice ?? {};
    return { title, body, isSilent, count: desktop.notices.length };
  });

test('a hidden messenger tells of new messages, and of a muted group only at a mention', async ({ anna, server }) => {
  const [{ id: annaId }, ben] = server.accounts;
  const group = `3-${server.roomId}`;
  const statuses = () => server.record.requests.filter(({ path }) => path.endsWith('/user/status'));
  await expect.poll(() => server.record.events.map(({ name }) => name)).toContain('login');

  await anna.page.getByRole('link', { name: 'Contacts' }).click();
  await anna.page.getByRole('searchbox').click();
  await anna.hideWindow();
  await expect.poll(() => statuses().at(-1)?.body).toEqual({ status: 0 });
  for (const text of ['One', 'Two', '<b>Three</b>']) server.knobs.write(ben.id, group, text);
  await expect.poll(() => anna.page.title()).toBe('(3) new messages');
  await expect.poll(() => lastNotice(anna)).toMatchObject({ body: 'Ben Okafor: <b>Three</b>', isSilent: true });

  await anna.inHost(({ desktop }) => desktop.notices.at(-1)?.emit('click'));
  await expect.poll(() => statuses().at(-1)?.body).toEqual({ status: 1 });
  await anna.lookAtWindow();
  await messageRow(anna, '<b>Three</b>').waitFor();
  await sees(messageField(anna)).toBeFocused();

  await server.knobs.requestAs(annaId, `POST /history/${group}/notification`, { action: 'mute' });
  await anna.page.reload();
  await expect.poll(() => server.record.events.filter(({ name }) => name === 'login').length).toBe(2);
  await anna.hideWindow();
  const { count: before } = await lastNotice(anna);
  server.knobs.write(ben.id, group, 'Unheard');
  const entities = [{ type: 1, offset: 0, length: 5, userId: annaId, roomID: group }];
  server.knobs.write(ben.id, group, '@Anna, look', { entities });
  await expect.poll(() => lastNotice(anna)).toMatchObject({ body: 'Ben Okafor: @Anna, look', count: before + 1 });
  server.knobs.ringAs(ben.id, annaId);
  await expect
    .poll(() => lastNotice(anna))
    .toMatchObject({ title: 'Ben Okafor', body: 'Incoming call', count: before + 2 });
});

test('a click goes to the message also in the chat that is open, beside the chats and the contacts', async ({
  launch,
  server,
}) => {
  const [annas, bens] = server.accounts;
  for (let number = 1; number <= 45; number++) server.knobs.write(annas.id, bens.id, `Line ${number}`);
  const anna = await (await launch()).signIn(annas);
  await openChat(anna, bens.name);

  for (const section of ['Chats', 'Contacts']) {
    await anna.page.getByRole('link', { name: section }).click();
    await messageRow(anna, 'Line 45').waitFor();
    await messageRow(anna, 'Line 45').hover();
    await anna.page.mouse.wheel(0, -800);
    await sees(messageRow(anna, 'Line 45')).not.toBeInViewport();
    await anna.page.getByRole('searchbox').first().click();
    await anna.hideWindow();
    const body = `While you were in the ${section}`;
    server.knobs.write(bens.id, annas.id, body);
    await expect.poll(() => lastNotice(anna)).toMatchObject({ body });

    await anna.inHost(({ desktop }) => desktop.notices.at(-1)?.emit('click'));
    await anna.lookAtWindow();
    await sees(messageRow(anna, body)).toBeInViewport();
    await anna.page.keyboard.type(`I was in the ${section}. `);
    await sees(messageField(anna)).toContainText(section);
  }
});

/** The product never selects this strategy, so the story brings it along. */
async function bundleStrategy(): Promise<string> {
  const entry = 'app/renderer/notifications/display/PersistenceNotification.ts';
  const lib = { entry, name: 'persistent', formats: ['iife' as const] };
  const bundles = await build({ configFile: false, logLevel: 'error', build: { lib, write: false } });
  return `${(bundles as Rolldown.RolldownOutput[])[0]?.output[0].code}; window.strategy = new persistent.PersistenceNotification()`;
}

test('the service worker installs, drops older caches and shows notifications; the sounds load', async ({ launch }) => {
  const { page } = await launch();
  expect(await page.evaluate(() => navigator.serviceWorker.getRegistration())).toBeUndefined();
  await page.evaluate(async () => {
    await caches.open('v1::fundamentals');
    await navigator.serviceWorker.register('service-worker.js');
  });
  await expect.poll(() => page.evaluate(() => navigator.serviceWorker.controller?.state)).toBe('activated');
  expect(await page.evaluate(() => caches.keys())).toEqual(['v2::fundamentals']);
  const iconWidths = await page.evaluate(async () => {
    const [_page, ...icons] = await (await caches.open('v2::fundamentals')).matchAll();
    return Promise.all(icons.map(async (icon) => (await createImageBitmap(await icon.blob())).width));
  });
  expect(iconWidths).toEqual([48, 16, 96, 194]);

  await page.evaluate(await bundleStrategy());
  const strategy = await page.evaluateHandle<PersistenceNotification>('window.strategy');
  const standing = () =>
    page.evaluate(async () => (await (await navigator.serviceWorker.ready).getNotifications()).map(({ tag }) => tag));
  for (const tag of ['message', 'call']) {
    await strategy.evaluate((own, tag) => own.show({ title: 'Ben', options: { tag } }), tag);
  }
  await strategy.evaluate((own) => own.close('call'));
  await expect.poll(standing).toEqual(['message']);

  const seam = await page.evaluate(async () => {
    const file = await (await fetch('assets/sounds/ringtone.mp3')).arrayBuffer();
    const samples = (await new OfflineAudioContext(1, 1, 44_100).decodeAudioData(file)).getChannelData(0);
    return Math.max(...[...samples.slice(0, 100), ...samples.slice(-100)].map(Math.abs));
  });
  expect(seam).toBeLessThan(0.001);
});
