/*
 * Measures the runtime against the plainest thing that does the same work: its first paint against
 * the bare browser's, its synchronous call against a synchronous web request, its idle use against
 * this process without it. The first paints use short-lived instances, while the later figures
 * share one trial on the same virtual display. Their order matters, as the idle baseline has to be
 * taken before that trial starts. Opening many windows comes last and is compared with the state
 * after a few.
 */
import { rmSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { Engine } from '../../app/runtime/chromium/engine/Engine';
import { nextEvent } from '../../app/runtime/common/Emitter';
import { processesNaming } from '../../app/runtime/testing/processes';
import { makeTrialFolder, type OpenPage, startTrial, type Trial } from '../../app/runtime/testing/trialRuntime';
import { startVirtualDisplay } from '../../app/runtime/testing/virtualDisplay';
import { startWebServer } from '../../app/runtime/testing/webServer';
import { type Figure, median } from '../../app/shared/Figure';
import { memoryMb } from '../support/footprint';

const STARTS = 7;
const CALLS = 1000;
const WINDOWS = 100;
/**
 * Serves twice in the idle measurement: as the time to settle and as the time observed.
 */
const REST_MS = 5000;

async function firstPaintMs(folder: string, display: string): Promise<number> {
  const startedAt = performance.now();
  const trial = await startTrial({ folder, headless: false, display });
  const window = await trial.runtime.windows.create({ bridge: 'open', frame: false });
  const loading = window.contents.load(trial.runtime.app.pageUrl('index.html'));
  // The load is awaited only after this event, which may come before the load is done and would
  // then be missed.
  await nextEvent(window, 'readyToShow');
  const elapsedMs = performance.now() - startedAt;
  await loading;
  await trial.end();
  return elapsedMs;
}

/** The browser alone, painting an empty page in a window of its own. */
async function bareFirstPaintMs(folder: string, display: string): Promise<number> {
  const startedAt = performance.now();
  // A subfolder of its own keeps the bare browser's files apart from those of the runtime's start.
  const engine = await Engine.start(`${folder}/bare`, { switches: ['--ozone-platform=x11'], display });
  const { link } = await engine.openPage(() => engine.browser.send('Target.createTarget', { url: 'about:blank' }));
  // With `awaitPromise` the answer comes only when the page's frame callback has run, which ends
  // the measured time.
  await link.send('Runtime.evaluate', { expression: 'new Promise(requestAnimationFrame)', awaitPromise: true });
  const elapsedMs = performance.now() - startedAt;
  await engine.stop();
  return elapsedMs;
}

async function measureFirstPaint(display: string): Promise<Figure> {
  const folder = makeTrialFolder();
  const own: number[] = [];
  const bare: number[] = [];
  for (let round = 0; round < STARTS; round++) {
    // The two kinds take turns, so a slow spell of the machine falls on both. They share one
    // folder, which is removed after the last round.
    own.push(await firstPaintMs(folder, display));
    bare.push(await bareFirstPaintMs(folder, display));
  }
  rmSync(folder, { recursive: true });
  return { name: 'runtime first paint', value: median(own), unit: 'ms', against: median(bare) };
}

async function measureSynchronousCall({ runtime, open }: Trial): Promise<Figure> {
  // The page comes from another origin, so without this header its synchronous `send` would throw.
  const server = await startWebServer((_, response) => response.setHeader('Access-Control-Allow-Origin', '*').end('1'));
  runtime.bridge.receive(() => 1);
  const window = await open();
  window.show();
  // Runs inside the page, hence the address and the number of calls come as arguments. Each pass
  // times one call and one request back to back, so both medians rest on the same moments.
  const measure = (url: string, calls: number) =>
    Array.from({ length: calls }, () => {
      const startedAt = performance.now();
      (globalThis as OpenPage).host.sendSync('read', 1);
      const between = performance.now();
      const request = new XMLHttpRequest();
      request.open('POST', url, false);
      request.send('1');
      return { own: between - startedAt, bare: performance.now() - between };
    });
  const rounds = await window.contents.call(measure, server.url, CALLS);
  server.close();
  const against = median(rounds.map(({ bare }) => bare));
  return { name: 'runtime synchronous call', value: median(rounds.map(({ own }) => own)), unit: 'ms', against };
}

async function idlePercent(): Promise<number> {
  await sleep(REST_MS);
  const before = process.cpuUsage();
  await sleep(REST_MS);
  // Given the former reading, `cpuUsage` returns the difference, in microseconds and for this
  // process alone. 50,000 µs over 5000 ms are 50 ms of work, or 1 %.
  const { user, system } = process.cpuUsage(before);
  return ((user + system) / 1000 / REST_MS) * 100;
}

async function footprint(folder: string) {
  await sleep(REST_MS);
  const pids = processesNaming(folder);
  // The flag doesn't add `gc` to the context already running, but a context created afterwards has
  // it. Collecting first keeps garbage out of the heap's size.
  setFlagsFromString('--expose-gc');
  runInNewContext('gc')();
  return { processes: pids.length, browser: memoryMb(pids), host: process.memoryUsage().heapUsed / 2 ** 20 };
}

async function measureManyWindows({ folder, open }: Trial): Promise<Figure[]> {
  const openAndClose = async (count: number) => {
    for (let opened = 0; opened < count; opened++) {
      const window = await open('index.html', { frame: false });
      window.show();
      // Waiting for the focus makes sure that each window has really come up before it is
      // destroyed.
      await nextEvent(window, 'focus');
      window.destroy();
    }
  };
  // The first windows fill caches that stay.
  await openAndClose(5);
  const before = await footprint(folder);
  await openAndClose(WINDOWS);
  const after = await footprint(folder);
  const name = (what: string) => `runtime ${what} after ${WINDOWS} windows`;
  return [
    { name: name('processes'), value: after.processes, unit: 'processes', against: before.processes },
    { name: name('browser memory'), value: after.browser, unit: 'MB', against: before.browser },
    { name: name('host heap'), value: after.host, unit: 'MB', against: before.host },
  ];
}

export default async function measureRuntime(): Promise<Figure[]> {
  const display = await startVirtualDisplay();
  let trial: Trial | undefined;
  try {
    const firstPaint = await measureFirstPaint(display.name);
    // Has to come before the trial starts, as it is the baseline for the idle use with a runtime.
    const withoutRuntime = await idlePercent();
    trial = await startTrial({ headless: false, display: display.name });
    // The window opened here isn't closed, so the idle use that follows is that of a runtime with
    // a page open.
    const call = await measureSynchronousCall(trial);
    const idle = { name: 'runtime idle processor use', value: await idlePercent(), unit: '%', against: withoutRuntime };
    return [firstPaint, call, idle, ...(await measureManyWindows(trial))];
  } finally {
    // The trial is undefined if an earlier step failed. It ends before the display that its
    // windows are drawn on.
    await trial?.end();
    await display.stop();
  }
}
