import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeAll, onTestFinished } from 'vitest';
import { userAtDisplay } from '../app/runtime/testing/userAtDisplay';
import type { VirtualDisplay } from '../app/runtime/testing/virtualDisplay';
import type { HostBridge } from '../app/shared/HostBridge';
import { expect, test } from './support';
import { sharedDisplay } from './support/sharedDisplay';

declare const hostBridge: HostBridge;

test.scoped({ reusesPrograms: true });

let display: VirtualDisplay;
beforeAll(async () => {
  display = await sharedDisplay({ width: 1280, height: 900 });
});

/** What the window manager says, which the host can't make up. Empty where there is nothing to tell. */
function xdotool(command: string): string {
  try {
    return execFileSync('xdotool', command.split(' '), {
      env: { ...process.env, DISPLAY: display.name },
      stdio: 'pipe',
    }).toString();
  } catch {
    return '';
  }
}

const focusedWindow = () => xdotool('getwindowfocus -f').trim();

function activeBounds(): Record<string, number> {
  const facts = xdotool('getactivewindow getwindowgeometry --shell').matchAll(/^(X|Y|WIDTH|HEIGHT)=(.+)$/gm);
  return Object.fromEntries([...facts].map(([, name = '', value]) => [name.toLowerCase(), Number(value)]));
}

test('the window comes after the splash, maximised; minimised or closed, a second start brings it back', async ({
  launch,
}) => {
  const app = await launch({ display: display.name, splashMs: 100 });
  await expect.poll(activeBounds).toEqual({ x: 0, y: 0, width: 1280, height: 900 });
  const main = xdotool('getactivewindow').trim();

  // Alt+F4 is the window manager's way to close a window.
  for (const command of [`windowminimize ${main}`, 'key alt+F4']) {
    xdotool(command);
    await expect.poll(focusedWindow).not.toBe(main);
    expect(await app.spawnHost().ended).toBe(0);
    await expect.poll(focusedWindow).toBe(main);
  }
});

test('the warning of a disk that is full at the start lies in front of the maximised window', async ({ launch }) => {
  const user = await userAtDisplay(display.name);
  onTestFinished(user.leave);
  await launch({
    display: display.name,
    splashMs: 100,
    prepare: ({ runtime, desktop, ownDialogs }) => {
      desktop.dialogs.script.message = (box) => ownDialogs.message(box);
      void runtime.app.whenReady().then(() => runtime.app.emit('diskFull'));
    },
  });

  await expect.poll(activeBounds).toEqual({ x: 0, y: 0, width: 1280, height: 900 });
  await expect.poll(user.titlesFromBelow).toEqual(['Nerlo-Cordo', 'Disk full']);
});

test('the window opens where the user left it', async ({ launch }) => {
  const app = await launch({ display: display.name, settings: { APP_MAXIMIZED: false } });
  await expect.poll(activeBounds).toEqual({ x: 128, y: 66, width: 1024, height: 768 });

  xdotool('getactivewindow windowsize 900 700 windowmove 40 50');
  await expect
    .poll(() => JSON.parse(readFileSync(join(app.userDataFolder, 'config.json'), 'utf8')))
    .toMatchObject({ APP_POSITION_X: 40, APP_POSITION_Y: 50, APP_WIDTH: 900, APP_HEIGHT: 700 });

  await app.restart();
  await expect.poll(activeBounds).toEqual({ x: 40, y: 50, width: 900, height: 700 });
});

test('a picker that is closed cancels the share, and a chosen screen reaches the messenger', async ({ launch }) => {
  const app = await launch({ display: display.name });
  await app.button('Sign in').waitFor();
  const askForSource = () =>
    app.page.evaluate(
      () =>
        new Promise((resolve) => {
          hostBridge.ipc.once('capture', (_event, { command }) => resolve(command));
          hostBridge.ipc.send('to-main', { command: 'render-start-share' });
        }),
    );
  const pickerIsInFront = () => expect.poll(() => xdotool('getwindowfocus getwindowname')).toContain('Select window');

  const first = askForSource();
  await pickerIsInFront();
  xdotool('key alt+F4');
  expect(await first).toBe('cancel-share');
  await expect.poll(() => app.pages()).toHaveLength(1);

  const second = askForSource();
  await pickerIsInFront();
  await (await app.window('desktop-capture.html')).getByRole('button', { name: 'Share' }).dispatchEvent('click');
  expect(await second).toBe('start-share');
  const tracks = app.page.evaluate(
    async () => (await navigator.mediaDevices.getDisplayMedia()).getVideoTracks().length,
  );
  expect(await tracks).toBe(1);
});

test('the page knows when the user works in another window, and when its own is hidden', async ({ launch }) => {
  const app = await launch({ display: display.name });
  const attention = () => app.page.evaluate(() => [document.visibilityState, document.hasFocus()]);

  await app.lookElsewhere();
  expect(await attention()).toEqual(['visible', false]);
  await app.lookAtWindow();
  await app.hideWindow();
  expect(await attention()).toEqual(['hidden', false]);
});
