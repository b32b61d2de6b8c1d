/*
 * Compares the host process with a bare one: time to start, time to quit, idle processor use, and
 * the cost of a synchronous bridge call. Both processes are wrapped in the same Shown shape, so
 * that one set of functions measures either. Starts and quits come first, each with a process of
 * its own; only then is the app started with a page, from which the bridge is called. All of it
 * runs on one virtual display, which is stopped at the end even after a failure.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as sleep } from 'node:timers/promises';
import { startVirtualDisplay } from '../../app/runtime/testing/virtualDisplay';
import { type Figure, median } from '../../app/shared/Figure';
import type { HostBridge } from '../../app/shared/HostBridge';
import type { RunningApp } from '../support/RunningApp';
import { World } from '../support/World';
import { buildBareHost, type Shown, startBare } from './bareRuntime';

declare const hostBridge: HostBridge;

const STARTS = 7;
const CALLS = 500;
/** What a start writes is on the disk by then. */
const STORING_MS = 3000;
/** Measured: about eight seconds after the start, Node collects the garbage of it once. */
const SETTLING_MS = 15_000;
const IDLE_MS = 5000;

/**
 * Counts as shown once the host reports 'started'. The processor use is read inside the host
 * process, since process.cpuUsage tells only of the process that calls it.
 */
async function startHost(app: RunningApp): Promise<Shown> {
  const host = app.spawnHost();
  await host.reported('started');
  return { pid: host.pid, cpuUsage: () => host.run(() => process.cpuUsage()), quit: () => host.signal('SIGINT') };
}

/**
 * Times one start and one quit. The pause between them belongs to neither: without it the quit
 * would also pay for writes that the start had left over.
 */
async function measureLife(start: () => Promise<Shown>): Promise<{ startMs: number; quitMs: number }> {
  const startedAt = performance.now();
  const shown = await start();
  const startMs = performance.now() - startedAt;
  await sleep(STORING_MS);
  const endedAt = performance.now();
  await shown.quit();
  return { startMs, quitMs: performance.now() - endedAt };
}

/**
 * Gives the share of one processor that the process uses when left alone. It reads the usage
 * twice, after the start has settled, and takes the difference.
 */
async function idlePercent(start: () => Promise<Shown>): Promise<number> {
  const shown = await start();
  await sleep(SETTLING_MS);
  const before = await shown.cpuUsage();
  await sleep(IDLE_MS);
  const after = await shown.cpuUsage();
  await shown.quit();
  // The usage is in microseconds, the span in milliseconds: 50,000 µs of user and system time
  // together are 50 ms, and over 5000 ms that makes 1 %.
  return ((after.user + after.system - before.user - before.system) / 1000 / IDLE_MS) * 100;
}

async function measureProcess(app: RunningApp, display: string): Promise<Figure[]> {
  const host = () => startHost(app);
  const bare = () => startBare(app.appDataFolder, display);
  const lives: Record<'host' | 'bare', Awaited<ReturnType<typeof measureLife>>>[] = [];
  // In turns, so that the machine's load weighs on both alike.
  for (let round = 0; round < STARTS; round++) {
    // The properties are evaluated in order, so the bare process starts only after the host has
    // quit.
    lives.push({ host: await measureLife(host), bare: await measureLife(bare) });
  }
  const compare = (time: 'startMs' | 'quitMs') => ({
    value: median(lives.map((life) => life.host[time])),
    unit: 'ms',
    against: median(lives.map((life) => life.bare[time])),
  });
  return [
    { name: 'host start to shown main window', ...compare('startMs') },
    { name: 'host quit with nothing to write', ...compare('quitMs') },
    { name: 'host idle processor use', value: await idlePercent(host), unit: '%', against: await idlePercent(bare) },
  ];
}

/**
 * Times the bridge's sendSync against the least that a blocking round trip from a page costs: a
 * synchronous request to a local server that answers one character.
 */
async function measureSynchronousCall(app: RunningApp): Promise<Figure> {
  // The page has another origin than this server. Without the header the browser would refuse the
  // answer, and the synchronous send would throw.
  const server = createServer((_request, response) => response.setHeader('Access-Control-Allow-Origin', '*').end('1'));
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  await once(server.listen(0, '127.0.0.1'), 'listening');
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
  // The whole loop runs in the page, so the way between this process and the browser is in no
  // sample. The function cannot see this file's variables there; address and count are handed over
  // as arguments.
  const rounds = await app.page.evaluate(
    ([url, calls]) =>
      Array.from({ length: calls }, () => {
        const startedAt = performance.now();
        hostBridge.ipc.sendSync('persistent-storage-get-value', 'APP_THEME');
        // One reading ends the first span and begins the second.
        const between = performance.now();
        const request = new XMLHttpRequest();
        request.open('POST', url, false);
        request.send('1');
        return { bridge: between - startedAt, bare: performance.now() - between };
      }),
    [url, CALLS] as const,
  );
  // Closing alone only refuses new connections; those the page has kept open are ended as well.
  server.close().closeAllConnections();
  const [value = 0, against = 0] = (['bridge', 'bare'] as const).map((way) =>
    median(rounds.map((round) => round[way])),
  );
  return { name: 'host synchronous bridge call', value, unit: 'ms', against };
}

export default async function measureHost(): Promise<Figure[]> {
  await buildBareHost();
  const display = await startVirtualDisplay();
  try {
    return await World.during(async (world) => {
      const app = world.install({ display: display.name });
      // The spawned hosts have all quit before app.start() is called, so the two measurements do
      // not overlap.
      return [...(await measureProcess(app, display.name)), await measureSynchronousCall(await app.start())];
    });
  } finally {
    await display.stop();
  }
}
