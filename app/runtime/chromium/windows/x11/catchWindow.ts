import { randomBytes } from 'node:crypto';
import type { Size } from '../../../api';
import type { Engine, Page } from '../../engine/Engine';
import { handOverCommandLine } from '../../engine/instanceSocket';
import type { XConnection } from './XConnection';
import { type XDesktop, XWindow } from './XWindow';

const MORE_TRIES = 3;

async function carries(x: XConnection, window: number, mark: string): Promise<boolean> {
  return (await x.property(window, 'WM_CLASS')).includes(mark);
}

/** For a manager that was quicker than the host, or a browser that chose another size. */
async function searchManaged(x: XConnection, mark: string): Promise<number | undefined> {
  for (const window of await x.numbers(x.root, '_NET_CLIENT_LIST')) if (await carries(x, window, mark)) return window;
  return undefined;
}

/** Without tabs. */
export function openBareWindow(engine: Engine, mark = ''): Promise<Page> {
  const args = ['--test-type', `--app=data:text/html,<!--${mark}-->`];
  return engine.openPage(() => handOverCommandLine(engine.folder, args));
}

/**
 * Where a view waits for its window. Mutter would remember one that has lain on the desktop itself, and on Wayland give
 * its keys to nobody once it has the keyboard inside another window.
 */
function openNest({ x, screenSize }: XDesktop): number {
  const nest = x.newId();
  const { width, height } = screenSize;
  x.tell('CreateWindow', nest, x.root, width - 1, height - 1, 1, 1, 0, 0, 0, 0, { overrideRedirect: 1 });
  x.tell('MapWindow', nest);
  return nest;
}

/**
 * Has the browser open a window without tabs, and takes it before the window manager sees it. The browser gives every
 * new window the odd size from its command line, which tells it apart when it is created; the mark in its address
 * shows up in its class a moment later and proves it. Neither is promised.
 */
export async function catchWindow(
  desktop: XDesktop,
  engine: Engine,
  oddSize: Size,
  isWindow: boolean,
  triesLeft = MORE_TRIES,
): Promise<[Page, XWindow]> {
  const { x, scale } = desktop;
  const mark = `w${randomBytes(8).toString('hex')}`;
  const suspects: number[] = [];
  const onDesktop = new Set<number>();
  const nest = isWindow ? undefined : openNest(desktop);
  const isNear = (pixels: number, wanted: number) => Math.abs(pixels - wanted * scale) <= Math.ceil(scale - 1);
  const offs = [
    x.on('created', (window, { width, height }) => {
      if (!isNear(width, oddSize.width) || !isNear(height, oddSize.height)) return;
      suspects.push(window);
      x.tell('ChangeWindowAttributes', window, { overrideRedirect: 1 });
      if (nest) x.tell('ReparentWindow', window, nest, 0, 0);
      else x.tell('ConfigureWindow', window, { x: desktop.screenSize.width - 1, y: desktop.screenSize.height - 1 });
    }),
    x.on('mapped', (window) => void onDesktop.add(window)),
    // Into the manager's frame.
    x.on('reparented', (window, parent) => void (parent !== nest && onDesktop.add(window))),
  ];
  let found: number | undefined;
  try {
    const page = await openBareWindow(engine, mark);
    for (let round = 0; !found && round < 500 && !page.link.isClosed; round++) {
      await (round ? new Promise((resolve) => setTimeout(resolve, 20)) : x.ask('GetInputFocus'));
      for (const window of suspects) if (await carries(x, window, mark)) found = window;
      found ??= await searchManaged(x, mark);
    }
    if (!found) {
      engine.browser.tell('Target.closeTarget', { targetId: page.targetId });
      throw new Error('The window that Chromium opened was not found on the display');
    }
    const window = new XWindow(desktop, found, nest);
    if (nest && triesLeft > 0 && onDesktop.has(found)) {
      // The host was busy for a moment, and the manager was quicker: see `openNest`.
      window.release();
      engine.browser.tell('Target.closeTarget', { targetId: page.targetId });
      return catchWindow(desktop, engine, oddSize, isWindow, triesLeft - 1);
    }
    await window.until(() => window.isMapped());
    if (await window.managedState()) {
      await window.takeFromManager();
      if (nest) x.tell('ReparentWindow', found, nest, 0, 0);
    }
    return [page, window];
  } finally {
    for (const off of offs) off();
    for (const window of suspects) if (window !== found) giveBack(x, window);
    if (nest && !found) x.tell('DestroyWindow', nest);
  }
}

/** Another program's window may have the same size. */
function giveBack(x: XConnection, window: number): void {
  x.tell('UnmapWindow', window);
  x.tell('ChangeWindowAttributes', window, { overrideRedirect: 0 });
  x.tell('ReparentWindow', window, x.root, 0, 0);
  x.tell('MapWindow', window);
}
