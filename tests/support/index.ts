import { join, relative } from 'node:path';
import { test as base, expect, type WorkerGlobalState } from 'vitest';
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

export const test = base.extend<Fixtures>({
  reusesPrograms: false,
  async world({ task, reusesPrograms, onTestFinished }, use) {
    const world = (reusesPrograms && takeUsedWorld()) || (await World.open());
    const found = { leaks: [] as string[], uncaughtErrors: [] as string[] };
    // Only here: an error in the fixture itself would hand this world, closed, to the second try.
    onTestFinished(() => {
      expect(found.leaks, 'lines that tell a secret').toEqual([]);
      const { uncaughtErrors } = found;
      expect(uncaughtErrors, `errors that no page caught: ${uncaughtErrors.join('; ')}`).toEqual([]);
    });
    await use(world);
    if (task.result?.state !== 'pass') {
      const folder = join(outFolder, 'failures', task.name.replace(/\W+/g, '-').slice(0, 80));
      await world.saveEvidence(folder);
      console.error(`Logs and pictures of "${task.name}" are in ${relative('.', folder)}.`);
    }
    found.leaks = world.leaks();
    found.uncaughtErrors = world.uncaughtErrors();
    const isClean = found.leaks.length + found.uncaughtErrors.length === 0;
    if (reusesPrograms && task.result?.state === 'pass' && isClean) {
      await world.tidy();
      usedWorld = world;
    } else await world.close();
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
