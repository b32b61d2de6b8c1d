import { existsSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { processesNaming } from '../../app/runtime/testing/processes';
import { startVirtualDisplay } from '../../app/runtime/testing/virtualDisplay';
import { type Figure, median } from '../../app/shared/Figure';
import { memoryMb, processorMs } from '../support/footprint';
import { emptyStart, timingStarts } from '../support/paintedStart';
import type { RunningApp } from '../support/RunningApp';
import { World } from '../support/World';
import { buildBareHost, startBare } from './bareRuntime';
import { DIALOGS_CHAT, prepareDialogs } from './everyDialog';

const STARTS = 5;
/** The engine gives back what the start has used. */
const SETTLING_MS = 20_000;
/** Measured: ten to twenty seconds after it was hidden, the page is cleaned up once. */
const HIDING_MS = 25_000;
/** The engine's housekeeping comes in bursts. */
const HIDDEN_MS = 60_000;

/** Somebody with an account of this size, whose program has run before and is closed. */
interface Person {
  size: string;
  app: RunningApp;
}

async function prepare(size: string, { server, install }: World, display: string): Promise<Person> {
  if (size === 'large') server.knobs.addLargeAccount();
  else server.knobs.addSamples();
  prepareDialogs(server);
  const app = install({ display });
  await (await app.start()).signIn(server.accounts[0]);
  await app.sees(DIALOGS_CHAT);
  await app.quit();
  return { size, app };
}

async function measureStarts(people: Person[]): Promise<Figure[]> {
  const starts = new Map<string, number[]>();
  await timingStarts(DIALOGS_CHAT, async (measure) => {
    const note = (name: string, ms: number) => starts.set(name, [...(starts.get(name) ?? []), ms]);
    // In turns, so that the machine's load weighs on all alike.
    for (let round = 0; round < STARTS; round++) {
      for (const { size, app } of people) {
        note(size, (await measure(app)).sinceLaunchMs);
        note('empty', (await measure(app, emptyStart(DIALOGS_CHAT))).sinceLaunchMs);
      }
    }
  });
  const typical = (name: string) => median(starts.get(name) ?? []);
  return people.map(({ size }) => ({
    name: `From the launch to the painted chat list, ${size} account`,
    value: typical(size),
    unit: 'ms',
    against: typical('empty'),
    limit: 1.5,
  }));
}

/** The engine may end one of its processes meanwhile. */
const isRunning = (pid: number) => existsSync(`/proc/${pid}`);

async function processorPercent(pids: number[]): Promise<number> {
  await sleep(HIDING_MS);
  const before = new Map(pids.filter(isRunning).map((pid) => [pid, processorMs([pid])]));
  await sleep(HIDDEN_MS);
  const used = [...before].map(([pid, ms]) => (isRunning(pid) ? processorMs([pid]) - ms : 0));
  return (used.reduce((sum, ms) => sum + ms, 0) / HIDDEN_MS) * 100;
}

/** Left to itself: a driver's debugger would weigh in the page, and ask it things. */
async function openChatAlone(app: RunningApp) {
  const host = app.spawnHost();
  await host.reported('started');
  await host.run(({ container, TYPES }, name) => {
    const { contents } = container.get(TYPES.ApplicationStateService).getMainWindow();
    return contents.call(async (name) => {
      const find = () =>
        [...document.querySelectorAll<HTMLElement>('.js-chat-name')].find((row) => row.textContent === name);
      while (!find()) await new Promise((later) => setTimeout(later, 100));
      find()?.click();
    }, name);
  }, DIALOGS_CHAT);
  const processes = () => [host.pid, ...app.engineProcesses()];

  /** Hides the window, and quits in the end. */
  async function measureHidden(): Promise<number> {
    await host.run(({ container, TYPES }) => container.get(TYPES.ApplicationStateService).getMainWindow().close());
    const percent = await processorPercent(processes());
    await host.signal('SIGINT');
    return percent;
  }
  return { processes, measureHidden };
}

async function measureRest(people: Person[], display: string): Promise<Figure[]> {
  const idling = { unit: '% of a core', against: 0.5 };
  // In the folder of the last person, whose own program starts when this one has ended.
  const folder = people.at(-1)?.app.appDataFolder as string;
  const bare = await startBare(folder, display);
  await sleep(SETTLING_MS);
  // Its own command line names the folder too.
  const bareProcesses = processesNaming(folder);
  const against = memoryMb(bareProcesses);
  const bareIdling = await processorPercent(bareProcesses);
  await bare.quit();
  const figures: Figure[] = [{ name: 'Processor with an empty page in sight', value: bareIdling, ...idling }];

  // One after another: programs that run at once share memory, and the start of one keeps the others busy.
  for (const { size, app } of people) {
    const { processes, measureHidden } = await openChatAlone(app);
    await sleep(SETTLING_MS);
    const memory = memoryMb(processes());
    figures.push(
      { name: `Memory with a chat open, ${size} account`, value: memory, unit: 'MB', against, limit: 1.4 },
      { name: `Processor while hidden, ${size} account`, value: await measureHidden(), ...idling, limit: 1 },
    );
  }
  return figures;
}

/** Start, memory and idling of the whole program, against an empty page in the same runtime. */
export default async function measureWhole(): Promise<Figure[]> {
  await buildBareHost();
  const display = await startVirtualDisplay();
  try {
    return await World.during((sample) =>
      World.during(async (large) => {
        const people = [await prepare('sample', sample, display.name), await prepare('large', large, display.name)];
        return [...(await measureStarts(people)), ...(await measureRest(people, display.name))];
      }),
    );
  } finally {
    await display.stop();
  }
}
