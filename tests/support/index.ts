import { join, relative } from 'node:path';
import { test as base, expect, type TestContext, type WorkerGlobalState } from 'vitest';
import type { LocalServer } from '../../local-server';
import { outFolder } from '../../scripts/paths';
import type { RunningApp } from './RunningApp';
import { stopSharedDisplays } from './sharedDisplay';
import { type Launch, World } from './World';

export type { RunningApp };
export { expect };

interface Fixtures {
  /**
   * `test.scoped({ reusesPrograms: true })` lets the stories of a file go on with the programs of those before them, also
   * of other files, as if they were newly installed. A start costs more than many a story.
   */
  reusesPrograms: boolean;
  world: World;
  server: LocalServer;
  startServer: World['startServer'];
  launch: Launch;
  /** Launched and signed in. */
  anna: RunningApp;
  ben: RunningApp;
  vera: RunningApp;
}

/** Of the last story in this process, if that passed: tidied, so that no fault of it meets the next one. */
let usedWorld: World | undefined;
const { onCleanup }: WorkerGlobalState = Reflect.get(globalThis, '__vitest_worker__');
onCleanup(async () => {
  await usedWorld?.close();
  await stopSharedDisplays();
});

function takeUsedWorld(): World | undefined {
  const world = usedWorld;
  usedWorld = undefined;
  return world;
}

async function endStory(world: World, { name, result }: TestContext['task'], reusesPrograms: boolean): Promise<void> {
  if (result?.state !== 'pass') {
    const folder = join(outFolder, 'failures', name.replace(/\W+/g, '-').slice(0, 80));
    await world.saveEvidence(folder);
    console.error(`Logs and pictures of "${name}" are in ${relative('.', folder)}.`);
  }
  const leaks = world.leaks();
  const uncaughtErrors = world.uncaughtErrors();
  if (reusesPrograms && result?.state === 'pass' && leaks.length + uncaughtErrors.length === 0) {
    await world.tidy();
    usedWorld = world;
  } else await world.close();
  expect(leaks, 'lines that tell a secret').toEqual([]);
  expect(uncaughtErrors, `errors that no page caught: ${uncaughtErrors.join('; ')}`).toEqual([]);
}

export const test = base.extend<Fixtures>({
  reusesPrograms: false,
  async world({ task, reusesPrograms, onTestFinished }, use) {
    const world = (reusesPrograms && takeUsedWorld()) || (await World.open());
    let end: Promise<void> | undefined;
    // An error in the fixture itself would hand this world, closed, to the second try.
    onTestFinished(() => end);
    await use(world);
    end = endStory(world, task, reusesPrograms);
    await end.catch(() => {});
  },
  server: ({ world }, use) => use(world.server),
  startServer: ({ world }, use) => use(world.startServer),
  // One kind of program for all who hand theirs on: a call needs devices, and nobody else minds them.
  launch: ({ world, reusesPrograms }, use) =>
    use((options) => world.launch({ hasDevices: reusesPrograms, ...options })),
  anna: async ({ launch, server }, use) => use(await (await launch()).signIn(server.accounts[0])),
  ben: async ({ launch, server }, use) => use(await (await launch()).signIn(server.accounts[1])),
  vera: async ({ launch, server }, use) => use(await (await launch()).signIn(server.accounts[2])),
});
