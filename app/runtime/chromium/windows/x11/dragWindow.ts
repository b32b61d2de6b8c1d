import { setTimeout as pause } from 'node:timers/promises';
import type { XWindow } from './XWindow';

const FIRST_BUTTON = 1 << 8;
const STEP_MS = 8;
const THRESHOLD = 4;

/**
 * Moves the window with the pointer for as long as its button is down. The window manager cannot do it: the browser
 * holds the pointer. `grip` is where the page was pressed; `begin` runs before the first move.
 */
export async function dragWindow(window: XWindow, grip: { x: number; y: number }, begin: () => Promise<void>) {
  const { x } = window;
  const start = await x.boundsOf(window.id);
  let last = { rootX: start.x + grip.x, rootY: start.y + grip.y };
  let gripX: number | undefined;
  for (;;) {
    const pointer = await x.ask<typeof last & { keyMask: number }>('QueryPointer', x.root);
    if (!(pointer.keyMask & FIRST_BUTTON)) return;
    const distance = Math.hypot(pointer.rootX - last.rootX, pointer.rootY - last.rootY);
    if (gripX === undefined && distance > THRESHOLD) {
      await begin();
      // A maximised window has just shrunk, and should stay under the pointer.
      gripX = Math.round((grip.x * (await x.boundsOf(window.id)).width) / start.width);
    }
    if (gripX !== undefined && distance > 0) {
      x.tell('ConfigureWindow', window.id, { x: pointer.rootX - gripX, y: pointer.rootY - grip.y });
      last = pointer;
    }
    await pause(STEP_MS);
  }
}
