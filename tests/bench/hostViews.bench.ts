/*
 * Measures how fast the host brings something before the user: a link to the running page, the
 * splash, and a service that is already loaded. Links and splash are timed in turns with a plain
 * counterpart, and the medians are compared. The switch between services is judged by the colour
 * of a pixel on the virtual display, as a person would see it, and not by what the app reports.
 * All three share one signed-in app and run in sequence.
 */
import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { type UserAtDisplay, userAtDisplay } from '../../app/runtime/testing/userAtDisplay';
import { startVirtualDisplay } from '../../app/runtime/testing/virtualDisplay';
import { type Figure, median } from '../../app/shared/Figure';
import type { HostBridge } from '../../app/shared/HostBridge';
import { outFolder } from '../../scripts/paths';
import type { RunningApp } from '../support/RunningApp';
import { MODULE_COLOR, startSampleSuite } from '../support/sampleSuite';
import { World } from '../support/World';

declare const hostBridge: HostBridge;

const ROUNDS = 9;
const FRAME_MS = 1000 / 60;
const SPLASH_MS = 1500;
const PATIENCE_MS = 30_000;

/**
 * Runs the same Node as this process and resolves when it has exited; a failing exit code rejects.
 * Without an environment of its own the child inherits this one.
 */
const runNode = (args: string[], env?: NodeJS.ProcessEnv) => promisify(execFile)(process.execPath, args, { env });

async function elapsedMs(work: () => Promise<unknown>): Promise<number> {
  const startedAt = performance.now();
  await work();
  return performance.now() - startedAt;
}

/** In turns, so that the machine's load weighs on both alike. */
async function compare(measure: () => Promise<number>, measureBase: () => Promise<number>) {
  const [values, bases]: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    values.push(await measure());
    bases.push(await measureBase());
  }
  return { value: median(values), against: median(bases), unit: 'ms' };
}

/**
 * Starts the app's main script a second time with a link, on the running app's data folder, and
 * waits for the link to arrive in that app's page.
 */
async function measureLink(app: RunningApp): Promise<Figure> {
  const environment = { ...process.env, XDG_CONFIG_HOME: app.appDataFolder };
  async function openLink(): Promise<number> {
    // Not awaited yet: the listener has to be on its way before the second process starts. The
    // page answers with Date.now(), because performance.now() counts from a different origin in
    // each process.
    const arrival = app.page.evaluate(
      () => new Promise<number>((resolve) => hostBridge.ipc.once('deeplink-redirect', () => resolve(Date.now()))),
    );
    const startedAt = Date.now();
    await runNode([join(outFolder, 'app/main.js'), 'nerlo-cordo://redirect?unasked'], environment);
    // Only the moment of arrival counts. If the second process takes longer to exit, that does not
    // lengthen the result.
    return (await arrival) - startedAt;
  }
  const times = await compare(openLink, () => elapsedMs(() => runNode(['-e', ''])));
  return { name: 'a link reaches the running page, against a bare node start', ...times, limit: 3 };
}

async function measureSplash(app: RunningApp): Promise<Figure> {
  // Gives a measure for one page. The same 1500 ms are added to both pages, so a difference of 50
  // ms in loading moves the ratio by about 3 % at most.
  const waitFor = (page: string) => async () =>
    SPLASH_MS +
    (await app.inHost(async ({ runtime }, page) => {
      const window = await runtime.windows.create({ bridge: 'splash' });
      const startedAt = performance.now();
      // Listens before the load begins, since the window may be ready to show before the load has
      // resolved. Creating the window is over by then and is not timed.
      const painted = new Promise<void>((resolve) => window.once('readyToShow', resolve));
      await Promise.all([painted, window.contents.load(runtime.app.pageUrl(page))]);
      const paintedAt = performance.now();
      window.destroy();
      return paintedAt - startedAt;
    }, page));
  const times = await compare(waitFor('splash.html'), waitFor('about.html'));
  return { name: 'the splash is loaded and shown, against one of plain markup', ...times, limit: 1.05 };
}

async function measureSwitch(app: RunningApp, user: UserAtDisplay): Promise<Figure> {
  const suite = await startSampleSuite(app);
  async function switchTo(name: string): Promise<void> {
    const deadline = performance.now() + PATIENCE_MS;
    // Not awaited, since the screen decides when the switch is done.
    void suite.choose(name);
    // For 'Ombra' it looks until the pixel has the module's colour, for any other name until it no
    // longer has it. With 'Cordo' and the colour still there, true !== false keeps the loop going.
    while (((await user.colorAt(600, 600)) === MODULE_COLOR) !== (name === 'Ombra')) {
      if (performance.now() > deadline) throw new Error(`${name} was not shown`);
    }
  }
  try {
    const times: number[] = [];
    // One round more than ROUNDS: the first choice also loads the service, and slice(1) drops it
    // below. Nine samples remain, and the median is the fifth of them.
    for (let round = 0; round <= ROUNDS; round++) {
      times.push(await elapsedMs(() => switchTo('Ombra')));
      await app.window('super-app-loading.html');
      // The way back is not timed; it only hides the service for the next round.
      await switchTo('Cordo');
      // As a person would: the loader's process has ended before the next choice.
      await new Promise((resolve) => setTimeout(resolve, 1000));
    }
    const value = median(times.slice(1));
    return { name: 'a loaded service shows, against a frame', value, unit: 'ms', against: FRAME_MS, limit: 3 };
  } finally {
    suite.close();
  }
}

export default async function measureHostViews(): Promise<Figure[]> {
  // Has to be large enough to contain the pixel at 600, 600 that tells which service is shown.
  const display = await startVirtualDisplay({ width: 1280, height: 900 });
  const user = await userAtDisplay(display.name);
  try {
    return await World.during(async ({ launch, server }) => {
      const app = await (await launch({ display: display.name })).signIn(server.accounts[0]);
      return [await measureLink(app), await measureSplash(app), await measureSwitch(app, user)];
    });
  } finally {
    user.leave();
    await display.stop();
  }
}
