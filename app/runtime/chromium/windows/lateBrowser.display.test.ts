import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { COLOR, stageOnDisplay } from '../../testing/displayTrial';
import { findChromium } from '../engine/findChromium.mjs';
import type { X11Surface } from './x11/X11Surface';
import type { XWindow } from './x11/XWindow';

const folder = mkdtempSync(join(tmpdir(), 'late-browser-'));
const browser = join(folder, 'browser');
/** The browser's display is that of the host with a 9 before its number. */
writeFileSync(browser, `#!/bin/sh\nDISPLAY=:9\${DISPLAY#:} exec '${findChromium()}' "$@"\n`, { mode: 0o700 });
const socketOf = (number: string) => `/tmp/.X11-unix/X${number}`;

let lateMs = 0;
const line: Server = createServer((wishes) => {
  const x = connect(socketOf(stage.display.name.slice(1)));
  x.on('error', () => {}).pipe(wishes);
  wishes.on('data', (wish) => void (lateMs ? setTimeout(() => x.write(wish), lateMs) : x.write(wish)));
  wishes.on('error', () => {}).on('close', () => x.destroy());
});
const stage = stageOnDisplay({ browser }, () => {
  const socket = socketOf(`9${stage.display.name.slice(1)}`);
  // A run that was killed leaves it behind.
  rmSync(socket, { force: true });
  return new Promise<void>((resolve) => line.listen(socket, resolve));
});
afterAll(() => {
  line.close();
  rmSync(folder, { recursive: true });
});

/** All that the browser has asked for so far is there, and the manager, which takes wishes in turn, has dealt with it. */
async function untilWishesAreHeard(window: XWindow): Promise<void> {
  const { x, id } = window;
  const { _NET_WM_STATE_ABOVE: last } = x.atoms;
  await window.hearBrowserOut();
  x.askManager(id, '_NET_WM_STATE', 1, last, 0, 2);
  await expect.poll(() => x.numbers(id, '_NET_WM_STATE')).toContain(last);
}

test('a window that minimises when the user closes it stays so, although the browser raises it for its question', async () => {
  const window = await stage.showMain();
  const onRestore = vi.fn();
  window.on('restore', onRestore);
  window.on('closing', (request) => {
    request.refuse();
    window.minimize();
  });
  // On a busy machine, what the browser wishes may reach the X server later than what the host does.
  lateMs = 100;

  await stage.user.does('key alt+F4');
  await stage.sees(400, 400, COLOR.desk);
  const { window: xWindow } = window.surface as X11Surface;
  await untilWishesAreHeard(xWindow);

  expect(await xWindow.x.numbers(xWindow.id, '_NET_WM_STATE')).toContain(xWindow.x.atoms._NET_WM_STATE_HIDDEN);
  expect([window.state.isMinimized, onRestore.mock.calls.length]).toEqual([true, 0]);
  await stage.sees(400, 400, COLOR.desk);
});
