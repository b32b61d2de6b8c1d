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
import type { Launch } from '../support/World';

declare const hostBridge: HostBridge;
declare const told: unknown[][];

/** Somebody at a Windows workstation, who says Yes. The story speaks in the place of their conference window. */
async function atWindows(launch: Launch, account: Account) {
  const input = await FakeInputService.start();
  const app = await launch({
    environment: { PIPES: input.folder },
    prepare: ({ container, TYPES, runtime, desktop }) => {
      desktop.dialogs.script.message = () => 0;
      void runtime.app.whenReady().then(() => {
        const bounds = { x: 0, y: 0, width: 1920, height: 1080 };
        runtime.displays.all = () => [{ id: 7, bounds, workArea: bounds, scaleFactor: 1 }];
        container.rebind(TYPES.PlatformTarget).toConstant('win32');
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

test("after Ben's Yes, Anna's click lands on his screen; Ctrl+Alt+Enter pauses", async ({ launch, server }) => {
  const [anna, ben] = await Promise.all([atWindows(launch, server.accounts[0]), atWindows(launch, server.accounts[1])]);
  await anna.app.inHost(({ container, TYPES }) => {
    const window = container.get(TYPES.ApplicationStateService).getMainWindow();
    window.unmaximize();
    window.setBounds({ x: 100, y: 100, width: 1600, height: 932 });
  });
  await ben.says(RemoteControlEvent.StartShared, '7');
  await expect.poll(() => ben.input.isConnected).toBe(true);

  await anna.says(RemoteControlEvent.Request, server.accounts[1].id, { width: 1920, height: 1080 });
  await ben.wasTold([RemoteControlCommand.START]);
  await anna.wasTold([RemoteControlCommand.ACCEPTED, true]);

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
