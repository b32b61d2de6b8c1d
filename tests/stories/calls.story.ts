import { expect as expectSight } from 'playwright/test';
import { onTestFinished } from 'vitest';
import type { Account, LocalServer } from '../../local-server';
import { expect, test } from '../support';
import { hearsSomebody, reactToCall, seesPicture } from '../support/calls';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { OwnLine } from '../support/OwnLine';
import { PATIENCE_MS, type RunningApp } from '../support/RunningApp';
import type { Launch } from '../support/World';
import { messageField } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });
const callWindow = (app: RunningApp) => app.page.locator('.conference-modal');

/** Anna and Ben, who have written to each other. Without a sound output nobody would be heard. */
async function launchWithDevices(launch: Launch, server: LocalServer) {
  const [annaAccount, benAccount] = server.accounts;
  server.knobs.setFeature('telephony', true);
  const { roomID } = server.knobs.write(benAccount.id, annaAccount.id, 'Call me');
  server.knobs.sendSample(benAccount.id, roomID, 'contact');
  const start = async (account: Account) => (await launch()).signIn(account);
  const [anna, ben] = await Promise.all([start(annaAccount), start(benAccount)]);
  return { anna, ben, annaAccount, benAccount };
}

async function callFromHeading({ page }: RunningApp): Promise<void> {
  // Looked for in every frame of the page: a busy person ends the call half a second after it has begun.
  const rings = page.waitForFunction(() =>
    [...document.querySelectorAll('[role="dialog"]')].some(
      (dialog) => dialog.checkVisibility() && dialog.textContent?.includes('Calling...'),
    ),
  );
  await Promise.all([rings, page.locator('.heading--main .js-btn-audiocall').click()]);
}

const hangUp = (app: RunningApp) => app.page.locator('.heading--main').getByRole('button', { name: 'Hang up' }).click();

test('the page gets a camera and a microphone without a question', async ({ launch }) => {
  const { page } = await launch();
  const kinds = await page.evaluate(async () => {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true, video: true });
    return stream.getTracks().map(({ kind }) => kind);
  });
  expect(kinds.sort()).toEqual(['audio', 'video']);
});

test('two people call, see and hear each other; hanging up closes the screen picker; a contact in a message can be called', async ({
  launch,
  server,
}) => {
  const { anna, ben, annaAccount, benAccount } = await launchWithDevices(launch, server);
  await Promise.all([openChat(anna, benAccount.name), openChat(ben, annaAccount.name)]);

  for (const [caller, callee] of [
    [anna, ben],
    [ben, anna],
  ] as const) {
    await callFromHeading(caller);
    await reactToCall(callee, 'Answer');
    for (const app of [anna, ben]) await sight(callWindow(app)).toBeVisible();
    for (const app of [anna, ben]) await callWindow(app).locator('.js-tools-camera').first().click();
    await Promise.all([anna, ben].flatMap((app) => [hearsSomebody(app), seesPicture(app)]));
    await callWindow(callee).locator('.js-tools-share-screen').first().click();
    const picker = await callee.window('desktop-capture');
    await hangUp(caller);
    for (const app of [anna, ben]) await sight(callWindow(app)).toBeHidden();
    await expect.poll(() => picker.isClosed()).toBe(true);
    for (const app of [anna, ben]) await sight(messageField(app)).toBeFocused();
  }

  const callContact = messageRow(anna, 'Ines Carver').getByRole('button', { name: 'Call', exact: true });
  await callContact.click();
  await sight(anna.page.getByRole('dialog').getByText('12025550112')).toBeVisible();
  await sight(callContact).toHaveCount(0);
});

test('a busy person and one who declines end the call; a group is joined by whoever likes', async ({
  launch,
  server,
}) => {
  const { anna, ben, benAccount } = await launchWithDevices(launch, server);
  const veraAccount = server.accounts[2];
  await openChat(anna, benAccount.name);
  await callFromHeading(anna);
  await reactToCall(ben, 'Decline');
  const dialled = anna.page.getByText('Calling...');
  await sight(dialled).toBeHidden();

  const { confId } = server.knobs.ringAs(veraAccount.id, benAccount.id);
  await reactToCall(ben, 'Answer');
  await seesPicture(ben);
  await callFromHeading(anna);
  await sight(dialled).toBeHidden();
  await sight(callWindow(ben)).toBeVisible();
  server.knobs.leaveCall(confId, veraAccount.id);
  await sight(callWindow(ben)).toBeHidden();

  const call = server.knobs.ringAs(veraAccount.id, server.roomId);
  server.knobs.addCallParticipants(call.confId, 2);
  // It rings no longer than twenty seconds.
  await Promise.all([reactToCall(ben, 'Answer'), reactToCall(anna, 'Decline')]);
  await Promise.all([seesPicture(ben), hearsSomebody(ben)]);
  await openChat(anna, 'Weekly sync');
  await anna.page.locator('.heading--main .js-item-call').getByRole('button').click();
  await Promise.all([seesPicture(anna), hearsSomebody(anna)]);
});

test('behind somebody who rings and hangs up again and again, the call that Anna sees is answered', async ({
  anna,
  server,
}) => {
  const [annas, bens, veras] = server.accounts;
  let { confId } = server.knobs.ringAs(bens.id, annas.id);
  for (const caller of [...Array<Account>(20).fill(bens), veras]) {
    server.knobs.endCall(confId);
    ({ confId } = server.knobs.ringAs(caller.id, annas.id));
  }
  await reactToCall(anna, 'Answer', veras.name);
  await seesPicture(anna);
  const answers = server.record.events.filter(({ name }) => name === 'conference_answer');
  expect(answers.map(({ payload }) => payload)).toEqual([{ confId }]);
});

test('in the smallest window a docked call leaves the chat in use, and goes along to the next one', async ({
  launch,
  server,
}) => {
  const [annaAccount, benAccount] = server.accounts;
  server.knobs.write(benAccount.id, annaAccount.id, 'Call me');
  const anna = await (await launch()).signIn(annaAccount);
  await anna.page.setViewportSize({ width: 800, height: 650 });
  await openChat(anna, benAccount.name);
  server.knobs.ringAs(benAccount.id, annaAccount.id);
  await reactToCall(anna, 'Answer');
  const docked = anna.page.locator('#conference-modal-mode > .conference-modal');
  await sight(docked.getByRole('button', { name: 'Turn off microphone' })).toBeVisible();

  const row = messageRow(anna, 'Call me');
  const isClear = () =>
    row.evaluate((element) => {
      const { left, right, top, height } = element.getBoundingClientRect();
      return [left + 1, right - 1].every((x) => element.contains(document.elementFromPoint(x, top + height / 2)));
    });
  await expect.poll(isClear).toBe(true);
  await messageField(anna).click();
  await anna.page.keyboard.type('I hear you');
  await anna.page.keyboard.press('Enter');
  await anna.sees('I hear you');

  await openChat(anna, 'Weekly sync');
  await sight(docked).toBeVisible();

  // The column goes with it, and covers the chat at no moment.
  const widthAfterCall = anna.page.evaluate(async () => {
    const isDocked = () => document.querySelector('#conference-modal-mode > .conference-modal') !== null;
    while (isDocked()) await new Promise(requestAnimationFrame);
    return document.querySelector('#chat-info-panel')?.getBoundingClientRect().width;
  });
  await docked.getByRole('button', { name: 'Hang up' }).click();
  expect(await widthAfterCall).toBeLessThan(30);
});

test('another camera and a background, chosen during a call, reach the other side', async ({ launch, server }) => {
  const { anna, ben, benAccount } = await launchWithDevices(launch, server);
  await openChat(anna, benAccount.name);
  await callFromHeading(anna);
  await reactToCall(ben, 'Answer');
  await callWindow(anna).locator('.js-tools-camera').click();
  await callWindow(anna).locator('.js-tools-expand').click();
  await seesPicture(ben);

  const sent = () =>
    callWindow(anna)
      .locator('.conference-participant .conference-video--my-camera')
      .evaluate(({ srcObject }: HTMLVideoElement) => (srcObject as MediaStream).getVideoTracks()[0]?.label);
  expect(await sent()).toBe('fake_device_3');
  await callWindow(anna).locator('.js-tools-camera').press('ArrowDown');
  await anna.page.getByRole('option', { name: 'fake_device_0' }).click();
  await expect.poll(sent).toBe('fake_device_0');
  await seesPicture(ben);

  const corner = () =>
    callWindow(ben)
      .locator('#video')
      .evaluate((video: HTMLVideoElement) => {
        const context = new OffscreenCanvas(1, 1).getContext('2d');
        context?.drawImage(video, 0, 0, 8, 8, 0, 0, 1, 1);
        const [red = 0, green = 0, blue = 0, opacity = 0] = context?.getImageData(0, 0, 1, 1).data ?? [];
        return opacity === 0 ? 'nothing' : green > red + blue ? 'the drawn camera' : 'a background';
      });
  await expect.poll(corner).toBe('the drawn camera');

  await callWindow(anna).locator('.js-tools-media-settings').click();
  const dialog = anna.page.getByRole('dialog');
  await dialog.locator('.background-list__img').last().click();
  await dialog.getByRole('button', { name: 'Save' }).click();
  // Ten megabytes are loaded for the first effect.
  await expect.poll(corner, { timeout: 2 * PATIENCE_MS }).toBe('a background');

  await anna.quit();
  await expect.poll(() => server.record.events.map(({ name }) => name)).toContain('conference_exit');
});

test('a call whose media break off says that it is connecting again, until they are back or the user hangs up', async ({
  launch,
  server,
}) => {
  const [annas, bens] = server.accounts;
  server.knobs.write(bens.id, annas.id, 'Call me');
  const start = async (account: Account) => (await launch({ hasDevices: true })).signIn(account);
  const [anna, ben] = await Promise.all([start(annas), start(bens)]);
  await openChat(anna, bens.name);
  await callFromHeading(anna);
  await reactToCall(ben, 'Answer');
  await Promise.all([hearsSomebody(anna), hearsSomebody(ben)]);

  const sign = (app: RunningApp) => app.page.getByRole('status').filter({ hasText: 'Connecting to the call' });
  const quality = (app: RunningApp) => callWindow(app).locator('.js-connection-quality');
  for (const name of [annas.name, bens.name]) {
    server.knobs.cutMedia(name, true);
    for (const app of [anna, ben]) {
      await sight(sign(app)).toBeVisible();
      await sight(quality(app)).toHaveText('Connection quality: No connection');
    }
    server.knobs.cutMedia(name, false);
    for (const app of [anna, ben]) await sight(sign(app)).toBeHidden();
  }
  await ben.kill();
  await sight(sign(anna)).toBeVisible();
  await hangUp(anna);
  await sight(sign(anna)).toBeHidden();
});

test('a call that was taken on another device while the line was down stays there when it is back', async ({
  launch,
  server,
}) => {
  const [annas, bens] = server.accounts;
  const { knobs, record } = server;
  const line = await OwnLine.open(server);
  onTestFinished(() => line.close());
  const start = async (address: string) => {
    const app = await (await launch({ settings: { APP_SERVER_ADDRESS: address } })).signIn(annas);
    await openChat(app, 'Weekly sync');
    return app;
  };
  const [laptop, other] = await Promise.all([start(line.address), start(server.address)]);
  const connecting = laptop.page.getByText('Connecting to the call');

  for (const moment of ['while its window opens', 'in the call']) {
    const { confId, mediaId } = knobs.ringAs(bens.id, server.roomId);
    if (moment !== 'in the call') knobs.holdOffers(mediaId);
    await reactToCall(laptop, 'Answer');
    await (moment === 'in the call' ? seesPicture(laptop) : sight(connecting).toBeVisible());
    line.cut();
    knobs.release();
    const join = (app: RunningApp) => app.page.locator('.heading--main .js-item-call').getByRole('button');
    await join(other).click();
    await seesPicture(other);
    line.restore();

    await sight(laptop.page.getByRole('button', { name: 'Hang up' })).toHaveCount(0);
    await sight(connecting).toBeHidden();
    await sight(callWindow(laptop)).toBeHidden();
    await Promise.all([seesPicture(other), hearsSomebody(other)]);
    expect(record.events.map(({ name }) => name)).not.toContain('conference_exit');
    knobs.endCall(confId);
    await sight(callWindow(other)).toBeHidden();
  }
});
