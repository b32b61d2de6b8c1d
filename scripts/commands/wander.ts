/*
 * Runs walks in a test world, one seed after another, until the given minutes are spent, and
 * prints the breaches of each; one breach or more makes the exit code 1. Given an existing path
 * instead of a number, it reads the walk recorded there, has its steps shortened towards the first
 * breach, and prints the last trial that still broke.
 */
import { copyFileSync, existsSync, readFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import buildForStories from '../../tests/support/buildForStories';
import { World } from '../../tests/support/World';
import { shorten } from '../../tests/wander/shorten';
import { folderOf, wander } from '../../tests/wander/wander';

const SECONDS_OF_A_WALK = 180;

/** `wander 60 4` walks for an hour, from seed 4 on. `wander out/wander/4` looks for what a walk's breach needs. */
export default async function command([what = '10', seed = String(Date.now() % 100_000)]: string[]): Promise<void> {
  await buildForStories();
  if (existsSync(what)) return findCause(what);

  const end = Date.now() + Number(what) * 60_000;
  let breachCount = 0;
  for (let next = Number(seed); Date.now() < end; next++) {
    // The last walk gets only what is left: with 30 seconds to go it is given 30, not 180.
    const seconds = Math.min(SECONDS_OF_A_WALK, (end - Date.now()) / 1000);
    const breaches = await World.during((world) => wander(world, next, seconds));
    breachCount += breaches.length;
    console.log([`${relative('.', folderOf(next))}: ${breaches.length || 'no'} breaches`, ...breaches].join('\n  '));
  }
  if (breachCount > 0) process.exitCode = 1;
}

async function findCause(folder: string): Promise<void> {
  const { steps, breaches } = JSON.parse(readFileSync(join(folder, 'walk.json'), 'utf8'));
  const shortest = join(folder, 'shortest.txt');
  const trial = join(folder, 'trial');
  const walk = await World.during((world) =>
    shorten(world, steps, breaches[0], trial, ({ steps }) => {
      // Copied at once, because the next trial is given the same folder.
      copyFileSync(join(trial, 'steps.txt'), shortest);
      console.log(`It still breaks with ${steps.length} steps.`);
    }),
  );
  console.log(walk ? readFileSync(shortest, 'utf8') : `It didn't break again: ${breaches[0]}`);
}
