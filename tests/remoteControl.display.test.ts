import { expect as expectSight } from 'playwright/test';
import { afterAll, beforeAll } from 'vitest';
import {
  click,
  FakeInputService,
  keyDown,
  RELEASE,
  RUNNING,
} from '../app/main/services/remote-control/testing/FakeInputService';
import { startVirtualDisplay, type VirtualDisplay } from '../app/runtime/testing/virtualDisplay';
import { RemoteControlCommand, RemoteControlEvent } from '../app/shared/channels';
import type { HostBridge } from '../app/shared/HostBridge';
import type { Account } from '../local-server';
import { expect, type RunningApp, test } from './support';
import { reactToCall, seesPicture } from './support/calls';
import { openChat } from './support/chats';
import { PATIENCE_MS } from './support/RunningApp';
import { throughAlert } from './support/throughAlert';
import type { Launch } from './support/World';

declare const hostBridge: HostBridge;

const sight = expectSight.configure({ timeout: PATIENCE_MS });
const callWindow = (app: RunningApp) => app.page.locator('.conference-modal');

// Only a real screen can be shared: without one the browser would ask which, and nobody could answer it.
let annasDisplay: VirtualDisplay;
let bensDisplay: VirtualDisplay;
beforeAll(async () => {
  // Beside the strip of services it shows Ben's in its own size.
  annasDisplay = await startVirtualDisplay({ width: 1328, height: 832 });
  bensDisplay = await startVirtualDisplay({ width: 1280, height: 720 });
});
afterAll(() => Promise.all([annasDisplay?.stop(), bensDisplay?.stop()]));

/** Somebody at a Windows workstation, who says Yes to whoever asks for control. */
async function atWindows(launch: Launch, account: Account, display?: VirtualDisplay) {
  const input = await FakeInputService.start();
  const app = await launch({
    display: display?.name,
    hasDevices: true,
    environment: { PIPES: input.folder },
    prepare: ({ container, TYPES, runtime, desktop }) => {
      desktop.dialogs.script.message = () => 0;
      void runtime.app.whenReady().then(() => {
        container.rebind(TYPES.PlatformTarget).toConstant('win32');
        // Pages are told of it when their window is made.
        Object.defineProperty(process, 'platform', { value: 'win32' });
        container.rebind(TYPES.PipePath).toConstant((name) => `${process.env.PIPES}/${name}`);
        container.rebind(TYPES.CommandRunner).toConstant(() => Buffer.from('RUNNING'));
      });
    },
  });
  return { app: await app.signIn(account), input };
}

async function shareScreen(app: RunningApp): Promise<void> {
  await callWindow(app).locator('.js-tools-share-screen').click();
  const picker = await app.window('desktop-capture');
  await picker.getByRole('button', { name: 'Share' }).click();
}

async function askForControl(app: RunningApp, owner: string): Promise<void> {
  await callWindow(app).locator('.conference-participant', { hasText: owner }).first().click({ button: 'right' });
  await app.page.getByRole('menuitem', { name: 'Request remote control' }).click();
  await app.button('Request').click();
}

const getControl = (app: RunningApp, owner: string) =>
  throughAlert(app, 'The user has accepted the request for remote control', () => askForControl(app, owner));

test("Anna asks for Ben's shared screen, and her click lands where she sees it; Ctrl+Alt+Enter pauses", async ({
  launch,
  server,
}) => {
  const [annaAccount, benAccount] = server.accounts;
  server.knobs.openSuiteTo(annaAccount.id);
  server.knobs.write(benAccount.id, annaAccount.id, 'Can you help me with this?');
  const [anna, ben] = await Promise.all([
    atWindows(launch, annaAccount, annasDisplay),
    atWindows(launch, benAccount, bensDisplay),
  ]);
  await Promise.all([openChat(anna.app, benAccount.name), openChat(ben.app, annaAccount.name)]);
  await anna.app.page.locator('.heading--main .js-btn-audiocall').click();
  await reactToCall(ben.app, 'Answer');
  await shareScreen(ben.app);
  await seesPicture(anna.app);
  await expect.poll(() => ben.input.isConnected).toBe(true);

  await callWindow(anna.app).locator('.js-tools-expand').click();
  await getControl(anna.app, benAccount.name);
  // The tools lie over the picture until a click beside them.
  const picture = callWindow(anna.app).locator('.js-current-participant');
  const stopTool = callWindow(anna.app).locator('.js-remote-control-stop');
  await picture.click();
  await sight(stopTool).toBeHidden();
  const { x, y, width, height } = (await picture.boundingBox()) ?? expect.fail('There is no picture');
  const combination = [keyDown(162), keyDown(164), keyDown(13)];
  await anna.input.report(click(x + width / 4, y + height / 2), ...combination);
  await expect.poll(() => ben.input.injected).toEqual([click(320, 360), ...combination, RELEASE]);
  await expect.poll(() => anna.input.injected).toEqual([RUNNING, RELEASE]);

  await anna.app.page.keyboard.press('Escape');
  await throughAlert(ben.app, 'Screen control has been returned', () => stopTool.click());

  // Ben still shares, so he can be asked again, after an outage too; and is free again when Anna's machine dies.
  server.knobs.cutLine();
  await expect.poll(() => ben.input.isConnected).toBe(false);
  server.knobs.restoreLine();
  await expect.poll(() => ben.input.isConnected).toBe(true);
  await getControl(anna.app, benAccount.name);
  await throughAlert(ben.app, 'Screen control has been returned', () => anna.app.kill());
});

test('the question whether Anna may control the screen goes with the sharing, and with the call', async ({
  launch,
  server,
}) => {
  const [annaAccount, benAccount] = server.accounts;
  server.knobs.write(benAccount.id, annaAccount.id, 'Can you help me with this?');
  const [anna, ben] = await Promise.all([
    atWindows(launch, annaAccount, annasDisplay),
    atWindows(launch, benAccount, bensDisplay),
  ]);
  await ben.app.host.run(({ desktop, ownDialogs }) => {
    desktop.dialogs.script.message = (box) => ownDialogs.message(box);
  });
  await Promise.all([openChat(anna.app, benAccount.name), openChat(ben.app, annaAccount.name)]);
  for (const end of [
    () => callWindow(ben.app).getByRole('button', { name: 'Hang up' }).click(),
    () => callWindow(ben.app).locator('.js-tools-share-screen').click(),
  ]) {
    await anna.app.page.locator('.heading--main .js-btn-audiocall').click();
    await reactToCall(ben.app, 'Answer');
    await shareScreen(ben.app);
    await seesPicture(anna.app);
    await expect.poll(() => ben.input.isConnected).toBe(true);
    await callWindow(anna.app).locator('.js-tools-expand').click();
    await askForControl(anna.app, benAccount.name);
    const question = await ben.app.window('dialog.html');
    await sight(question.getByRole('button', { name: 'Yes' })).toBeVisible();
    await Promise.all([question.waitForEvent('close'), end()]);
    await expect.poll(() => ben.input.isConnected).toBe(false);
  }
});

test('a request without a server fails instead of waiting', async ({ launch, server }) => {
  const { app } = await atWindows(launch, server.accounts[0]);
  await server.stop();
  const answer = app.page.evaluate(
    ([request, failure, peer]) =>
      new Promise((resolve) => {
        hostBridge.ipc.on(failure, (_event, error) => resolve(error));
        hostBridge.ipc.send(request, peer, { width: 1920, height: 1080 });
      }),
    [RemoteControlEvent.Request, RemoteControlCommand.ERROR, server.accounts[1].id] as const,
  );
  expect(await answer).toMatchObject({ message: 'Server connection error' });
});
