/*
 * Starts a virtual display, a user on it and a runtime once for a test file, and closes all
 * windows after each test. The hooks fill one shared `stage` object, which is also what the caller
 * gets, with helpers to open the main page and to wait for a colour on the screen.
 */
import { afterAll, afterEach, beforeAll, expect } from 'vitest';
import type { WindowOptions } from '../api';
import { startTrial, type Trial, type TrialOptions } from './trialRuntime';
import { type UserAtDisplay, userAtDisplay } from './userAtDisplay';
import { startVirtualDisplay, type VirtualDisplay } from './virtualDisplay';

export const COLOR = { desk: '#000000', bar: '#224466', page: '#ffffff', red: '#ff0000', green: '#00ff00' };
/** The page "main.html" has a title bar 32 pixels high, and below it a field of 200 x 30. */
export const MAIN_BOUNDS = { x: 100, y: 100, width: 700, height: 500 };

const FILES = {
  'pages/main.html': `<!doctype html><body style="margin: 0; background: ${COLOR.page}">
    <div style="height: 32px; background: ${COLOR.bar}; --window-drag: drag"></div>
    <input style="display: block; width: 200px; height: 30px">`,
  'pages/red.html': `<!doctype html><body style="background: ${COLOR.red}">`,
};

/** Gives the tests of one file the runtime on a virtual display, and an empty desk before each of them. */
export function stageOnDisplay(options: TrialOptions = {}, prepare?: (user: UserAtDisplay) => Promise<unknown>) {
  // Empty until beforeAll has run, so its fields must be read inside a test or hook; taking them
  // out while the file loads gives undefined.
  const stage = {} as { display: VirtualDisplay; user: UserAtDisplay; trial: Trial };
  beforeAll(async () => {
    stage.display = await startVirtualDisplay();
    stage.user = await userAtDisplay(stage.display.name);
    await prepare?.(stage.user);
    // The caller's options come last and win. `files` given there replaces the pages above as a
    // whole.
    stage.trial = await startTrial({ headless: false, display: stage.display.name, files: FILES, ...options });
  });
  afterEach(async () => {
    // A test that failed in the middle of a drag would otherwise leave the button pressed for the
    // next one.
    await stage.user.does('mouseup 1');
    for (const window of stage.trial.runtime.windows.all()) window.destroy();
    await expect.poll(stage.user.windowTitles).toEqual([]);
  });
  afterAll(async () => {
    // The question marks cover a start that failed halfway. The display stops last, since the user
    // and the runtime both depend on it.
    stage.user?.leave();
    await stage.trial?.end();
    await stage.display?.stop();
  });

  async function showMain(windowOptions: WindowOptions = {}) {
    const window = await stage.trial.open('main.html', {
      frame: false,
      title: 'Main',
      bounds: MAIN_BOUNDS,
      ...windowOptions,
    });
    window.show();
    // Keys typed before both the page and the window have the focus could get lost, so both are
    // awaited.
    await expect.poll(() => window.contents.call(() => document.hasFocus() && !document.hidden)).toBe(true);
    await expect.poll(() => window.state.isFocused).toBe(true);
    return window;
  }

  const sees = (left: number, top: number, color: string) =>
    expect.poll(() => stage.user.colorAt(left, top)).toBe(color);

  return Object.assign(stage, { showMain, sees });
}
