/*
 * Switches microphone and camera during calls while something on the way to them is held back or
 * fails, and checks that what the page shows agrees with what flows. Gates in the page hinder
 * parts of the browser, the server's knobs hinder the services. The called person mirrors sound
 * and picture, so what comes back tells what was really sent. The last click counts: a device
 * switched off must not come alive when a delayed step completes. Each round of obstacles begins
 * and ends with both devices off.
 */
import { expect as expectSight } from 'playwright/test';
import type { Account, RecordedRequest } from '../../local-server';
import { expect, type RunningApp, test } from '../support';
import { reactToCall } from '../support/calls';
import { openChat } from '../support/chats';
import { countMedia, type Gate, installMediaGates, type Mishap } from '../support/mediaGates';
import { openSettings } from '../support/openSettings';
import { PATIENCE_MS } from '../support/RunningApp';

test.scoped({ reusesPrograms: true });

const patiently = { timeout: PATIENCE_MS, interval: 50 };
const sight = expectSight.configure({ timeout: PATIENCE_MS });
const callOf = ({ page }: RunningApp) => page.locator('.conference-modal');
const both = (use: 'on' | 'off') => ({ microphone: use, camera: use });
const look = ({ page }: RunningApp) => page.evaluate(() => mediaGates.look());

/** Clicks so often on microphone and camera, and tells what each click has led to in the same turn. */
const click = ({ page }: RunningApp, times = 1) =>
  page.evaluate((count) => {
    const tools = document.querySelectorAll<HTMLElement>(
      '.conference-modal :is(.js-tools-microphone, .js-tools-camera)',
    );
    // The rounds run in one turn of the page, so asynchronous work cannot finish between them.
    // Three clicks give three looks, and the second tells how things stood after the second click.
    return Array.from({ length: count }, () => {
      for (const tool of tools) tool.click();
      return mediaGates.look();
    });
  }, times);

/** What comes back from the other side now, who mirrors sound and picture. */
const receives = ({ page }: RunningApp) =>
  page.evaluate(async () => {
    const before = await countReceived();
    await new Promise((resolve) => setTimeout(resolve, 150));
    const now = await countReceived();
    const use = (device: keyof typeof now) => (now[device] > before[device] ? 'on' : 'off');
    return { microphone: use('microphone'), camera: use('camera') };
  });

test('nothing is live that looks off, whatever the browser or the server holds back or refuses', async ({
  launch,
  server,
}) => {
  const { accounts, knobs, record } = server;
  const [annas] = accounts;
  const liam = accounts.find(({ login }) => login === 'liam') as Account;
  knobs.letPeoplePickUp();
  knobs.write(liam.id, annas.id, 'Call me, and I mirror you');
  const anna = await (await launch()).signIn(annas);
  await openChat(anna, liam.name);
  await installMediaGates(anna);
  await countMedia(anna);

  const open = () => anna.page.evaluate(() => mediaGates.open());
  const close = (gate: Gate, mishap: Mishap) =>
    anna.page.evaluate(([name, how]) => mediaGates.close(name, how), [gate, mishap] as const);
  // Empties the list while returning it, so a check concerns what was noted since the last one.
  const takeLies = () => anna.page.evaluate(() => mediaGates.lies.splice(0));
  const settle = (use: 'on' | 'off', message: string) =>
    expect
      .poll(() => Promise.all([look(anna), receives(anna)]), { ...patiently, message })
      .toEqual([both(use), both(use)]);
  const comeToRest = () => expect.poll(async () => Object.values(await look(anna)), patiently).not.toContain('opening');

  async function hangUp(): Promise<void> {
    await callOf(anna).getByRole('button', { name: 'Hang up' }).click();
    await sight(callOf(anna)).toBeHidden();
    expect(await look(anna)).toEqual(both('off'));
  }

  // Its worklet is loaded by the first microphone, and once for the whole call.
  await close('noise filter', 'fails');
  await anna.page.locator('.heading--main .js-btn-audiocall').click();
  await sight(callOf(anna)).toBeVisible();
  await expect.poll(() => look(anna), patiently).toEqual({ microphone: 'on', camera: 'off' });
  await callOf(anna).locator('.js-tools-microphone').click();
  await settle('off', 'as the call begins');

  type Obstacle = [name: string, close: (mishap: Mishap) => unknown, open: () => unknown];
  const inBrowser = (gate: Gate): Obstacle => [gate, (mishap) => close(gate, mishap), open];
  // A held server path keeps its requests waiting, a failing one answers 500 up to twenty times;
  // behave ends both.
  const answersOf = (name: string, path: string): Obstacle => [
    name,
    (mishap) => (mishap === 'held' ? knobs.hold(path) : knobs.answerWith({ path, status: 500, times: 20 })),
    () => knobs.behave(),
  ];
  // The path carries two 36-character parts known just at run time, so it is taken from the newest
  // recorded request of that shape.
  const offer = record.requests.findLast(({ path }) => /^(\/[\w-]{36}){2}\/$/.test(path)) as RecordedRequest;
  const obstacles = [
    ...(['noise filter', 'device list', 'capture', 'permissions'] as const).map(inBrowser),
    answersOf('media service', offer.path),
    answersOf('both servers', ''),
  ];
  for (const [name, hinder, free] of obstacles) {
    await hinder('fails');
    await click(anna);
    await comeToRest();
    await free();
    // Some can be done without.
    for (const [device, use] of Object.entries(await look(anna))) {
      // Clicking a device that is already on would switch it off.
      if (use === 'off') await callOf(anna).locator(`.js-tools-${device}`).click();
    }
    await settle('on', `${name}: on after a failure`);
    await hinder('fails');
    expect(await click(anna), `${name}: off while it fails`).toEqual([both('off')]);
    await settle('off', `${name}: off while it fails`);
    await free();

    await hinder('held');
    await click(anna);
    // Taken back while the start is still held: once freed, the late result must not bring the
    // devices to life.
    expect(await click(anna), `${name}: taken back`).toEqual([both('off')]);
    await free();
    await settle('off', `${name}: taken back`);
    await hinder('held');
    // Index 1 is the off in the middle, and the last wish must win after the release.
    expect((await click(anna, 3))[1], `${name}: on, off, on`).toEqual(both('off'));
    await free();
    await settle('on', `${name}: on, off, on`);
    await hinder('held');
    expect(await click(anna), `${name}: off while it is held`).toEqual([both('off')]);
    // Checked before the release, so switching off cannot depend on the held step.
    await settle('off', `${name}: off while it is held`);
    await free();
  }

  await click(anna);
  await settle('on', 'before another choice');
  await close('device list', 'held');
  for (const [device, name] of Object.entries({ microphone: 'Fake Audio Input 1', camera: 'fake_device_0' })) {
    await callOf(anna).locator(`.js-tools-${device}`).press('ArrowDown');
    await anna.page.getByRole('option', { name }).click();
  }
  // The change of device is still waiting for the list when both are switched off, and opening the
  // gate must not switch them on again.
  expect(await click(anna), 'off after another choice').toEqual([both('off')]);
  await open();
  await settle('off', 'after another choice');
  expect(await takeLies()).toEqual([]);

  // Here both are tried, whatever the call does.
  const settings = await openSettings(anna, 'Sound and video');
  const preview = { microphone: 'off (1 live)', camera: 'off (1 live)' };
  await expect.poll(() => look(anna), patiently).toEqual(preview);
  await settings.locator('.background-list__img').last().click();
  await settings.getByRole('button', { name: 'Save' }).click();
  await sight(settings).toBeHidden();
  expect(await look(anna)).toEqual(both('off'));
  // What was noted during the preview is dropped, as live devices are expected there.
  await takeLies();
  for (const gate of ['background picture', 'background model'] as const) {
    await close(gate, 'fails');
    await click(anna);
    await comeToRest();
    // A camera whose chosen background cannot be loaded stays off rather than go live without it.
    expect(await look(anna), gate).toEqual({ microphone: 'on', camera: 'off' });
    await anna.sees('its background could not be loaded');
    await close(gate, 'held');
    // The microphone is on from the step before, so just the camera is clicked; the next click on
    // both then means off for either.
    await callOf(anna).locator('.js-tools-camera').click();
    // Without this wait the click could come before the background is asked for and miss the case.
    await anna.page.waitForFunction(() => mediaGates.isHolding);
    expect(await click(anna), gate).toEqual([both('off')]);
    await open();
    await settle('off', gate);
  }

  // A wish ends with its call.
  await close('device list', 'held');
  await close('capture', 'held');
  await click(anna);
  // Both starts are still held when the first call ends. The gates open during the second call,
  // where the camera must stay off.
  await hangUp();
  knobs.ringAs(liam.id, annas.id);
  await reactToCall(anna, 'Answer');
  await sight(callOf(anna)).toBeVisible();
  await open();
  await expect.poll(() => look(anna), patiently).toEqual({ microphone: 'on', camera: 'off' });
  await hangUp();
  expect(await takeLies()).toEqual([]);
});
