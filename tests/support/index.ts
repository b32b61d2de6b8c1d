import { join, relative } from 'node:path';
import { afterAll, test as base, expect } from 'vitest';
import type { LocalServer } from '../../local-server';
import { outFolder } from '../../scripts/paths';
import type { RunningApp } from './RunningApp';
import { type Launch, World } from './World';

export type { RunningApp };
export { expect };

interface Fixtures {
  /**
   * For files of many short stories: `test.scoped({ reusesPrograms: true })` lets each go on with the programs of those
   * before it, as if they were newly installed. A start costs more than most stories.
   */
  reusesPrograms: boolean;
  world: World;
  server: LocalServer;
  launch: Launch;
  /** Launched and signed in. */
  anna: RunningApp;
  ben: RunningApp;
  vera: RunningApp;
}

/** Of the last story, if that passed. */
let usedWorld: World | undefined;
afterAll(() => usedWorld?.close());

async function takeUsedWorld(): Promise<World | undefined> {
  const world = usedWorld;
  usedWorld = undefined;
  await world?.tidy();
  return world;
}

export const test = base.extend<Fixtures>({
  reusesPrograms: false,
  async world({ task, reusesPrograms }, use) {
    const world = (await takeUsedWorld()) ?? (await World.open());
    await use(world);
    if (task.result?.state !== 'pass') {
      const folder = join(outFolder, 'failures', task.name.replace(/\W+/g, '-').slice(0, 80));
      await world.saveEvidence(folder);
      console.error(`Logs and pictures of "${task.name}" are in ${relative('.', folder)}.`);
    }
    const leaks = world.leaks();
    const uncaughtErrors = world.uncaughtErrors();
    if (reusesPrograms && task.result?.state === 'pass' && leaks.length + uncaughtErrors.length === 0)
      usedWorld = world;
    else await world.close();
    expect(leaks, 'lines that tell a secret').toEqual([]);
    expect(uncaughtErrors, 'errors that no page caught').toEqual([]);
  },
  server: ({ world }, use) => use(world.server),
  launch: ({ world }, use) => use(world.launch),
  anna: async ({ launch, server }, use) => use(await (await launch()).signIn(server.accounts[0])),
  ben: async ({ launch, server }, use) => use(await (await launch()).signIn(server.accounts[1])),
  vera: async ({ launch, server }, use) => use(await (await launch()).signIn(server.accounts[2])),
});
