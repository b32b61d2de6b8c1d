import type { Locator } from 'playwright/test';
import {
  click,
  FakeInputService,
  keyDown,
  RELEASE,
  RUNNING,
} from '../../app/main/services/remote-control/testing/FakeInputService';
import { RemoteControlCommand, RemoteControlEvent } from '../../app/shared/channels';
import type { HostBridge } from '../../app/shared/HostBridge';
import type { Account } from '../../local-server';
import { expect, test } from '../support';
import { reactToCall } from '../support/calls';
import { openChat } from '../support/chats';
import type { RunningApp } from '../support/RunningApp';
import type { Launch } from '../support/World';

declare const hostBridge: HostBridge;
declare const told: unknown[][];

/** Somebody at a Windows workstation, who says Yes to whoever asks for control. */
async function atWindows(launch: Launch, account: Account) {
  const input = await FakeInputService.start();
  const app = await launch({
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
  await app.signIn(account);
  await app.page.evaluate((channels) => {
    Object.assign(window, { told: [] });
    for (const channel of channels) hostBridge.ipc.on(channel, (_event, ...args) => told.push([channel, ...args]));
  }, Object.values(RemoteControlCommand));
  return {
    app,
    input,
    says: (...message: unknown[]) => app.page.evaluate((sent) => Reflect.apply(hostBridge.ipc.send, 0, sent), message),
    wasTold: (...messages: unknown[][]) => expect.poll(() => app.page.evaluate(() => told)).toEqual(messages),
  };
}

const callWindow = (app: RunningApp) => app.page.locator('.conference-modal');

/** By keyboard, which needs no picture to stand still: a busy machine draws few while two calls run. */
const press = (place: Locator) => place.press('Enter', { timeout: 60_000 });

async function askForControl({ page }: RunningApp, name: string): Promise<void> {
  await press(page.locator('.conference-participant', { hasText: name }).locator('.js-drop-down-menu'));
  await press(page.getByRole('menuitem', { name: 'Request remote control' }));
  await press(page.getByRole('button', { name: 'Request', exact: true }));
}

test("after Ben's Yes, Anna's click lands on his screen; Ctrl+Alt+Enter pauses", async ({ launch, server }) => {
  const [annaAccount, benAccount] = server.accounts;
  server.knobs.write(benAccount.id, annaAccount.id, 'Can you help me with this?');
  const [anna, ben] = await Promise.all([atWindows(launch, annaAccount), atWindows(launch, benAccount)]);
  await anna.app.inHost(({ container, TYPES }) => {
    const window = container.get(TYPES.ApplicationStateService).getMainWindow();
    window.unmaximize();
    window.setBounds({ x: 100, y: 100, width: 1600, height: 932 });
  });
  await openChat(anna.app, benAccount.name);
  await press(anna.app.page.locator('.heading--main .js-btn-audiocall'));
  await reactToCall(ben.app, 'Answer');
  for (const { app } of [anna, ben]) await press(callWindow(app).locator('.js-tools-expand'));
  await press(callWindow(ben.app).locator('.js-tools-share-screen'));
  const picker = await ben.app.window('desktop-capture');
  await press(picker.locator('#share-button'));
  await expect.poll(() => ben.input.isConnected).toBe(true);

  await askForControl(anna.app, benAccount.name);
  await ben.wasTold([RemoteControlCommand.START]);
  await anna.wasTold([RemoteControlCommand.ACCEPTED, true]);

  // Her first click is meant for his screen only once neither the message nor the tools lie over it.
  await anna.app.sees('User accepted the request for remote control');
  await anna.app.page.keyboard.press('Escape');
  await callWindow(anna.app).locator('#video').dispatchEvent('click');
  const combination = [keyDown(162), keyDown(164), keyDown(13)];
  await anna.input.report(click(900, 582), ...combination);
  await expect.poll(() => ben.input.injected).toEqual([click(960, 540), ...combination, RELEASE]);
  await expect.poll(() => anna.input.injected).toEqual([RUNNING, RELEASE]);

  await anna.says(RemoteControlEvent.Stop);
  await anna.wasTold([RemoteControlCommand.ACCEPTED, true], [RemoteControlCommand.STOP]);
  await ben.wasTold([RemoteControlCommand.START], [RemoteControlCommand.STOP]);

  // Ben still shares, so he can be asked again; and is free again when Anna's machine dies.
  await anna.says(RemoteControlEvent.Request, server.accounts[1].id, { width: 1920, height: 1080 });
  await ben.wasTold([RemoteControlCommand.START], [RemoteControlCommand.STOP], [RemoteControlCommand.START]);
  await anna.app.kill();
  await expect.poll(() => ben.app.page.evaluate(() => told.at(-1))).toEqual([RemoteControlCommand.STOP]);
});

test('a request without a server fails instead of waiting', async ({ launch, server }) => {
  const anna = await atWindows(launch, server.accounts[0]);
  await server.stop();

  await anna.says(RemoteControlEvent.Request, server.accounts[1].id, { width: 1920, height: 1080 });

  await anna.wasTold([RemoteControlCommand.ERROR, expect.objectContaining({ message: 'Server connection error' })]);
});
