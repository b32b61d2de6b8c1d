/*
 * Drives one seeded random walk through the app until a step breaks a law that is not known, or
 * the time runs out. Each step is taken before the next is chosen, because the choice rests on
 * what the walk shows at that moment. The walk is saved either way, and an empty list means that
 * nothing new broke.
 */
import { join } from 'node:path';
import { Dice } from '../../local-server/large-account/Dice';
import { outFolder } from '../../scripts/paths';
import type { World } from '../support/World';
import type { Break, Step } from './Deed';
import { Walk } from './Walk';
import { Wanderer } from './Wanderer';

const STEPS_BETWEEN_BREAKS = 50;
const { NERLO_WANDER_KNOWN } = process.env;
const isKnown = (breach: string) => Boolean(NERLO_WANDER_KNOWN && new RegExp(NERLO_WANDER_KNOWN).test(breach));

export const folderOf = (seed: number) => join(outFolder, 'wander', String(seed));

/** Walks until a law breaks that is not among the known ones, and saves the walk in `out/wander/SEED`. */
export async function wander(
  world: Pick<World, 'server' | 'launch'>,
  seed: number,
  seconds: number,
): Promise<string[]> {
  // Looks, deeds, blows and breaks all draw from this one dice, so an added or reordered draw
  // changes what a seed chooses afterwards.
  const dice = new Dice(seed);
  const wanderer = new Wanderer(dice);
  const walk = await Walk.begin(world, folderOf(seed));
  const next = async (): Promise<Step> => {
    // With 49 steps behind it, the walk takes a break as its 50th.
    if ((walk.steps.length + 1) % STEPS_BETWEEN_BREAKS === 0)
      return { breaks: dice.pick<Break>(['reload', 'quit', 'crash', 'end of the session', 'a second look']) };
    const { things, window } = await walk.look(dice.oneIn(3) ? dice.below(5) : 0);
    return { deed: wanderer.choose(things, window), blow: walk.fate.choose(dice) };
  };

  // It takes as long as a short walk.
  const isLong = seconds > 60;
  const end = Date.now() + seconds * 1000;
  let breaches: string[] = [];
  while (breaches.length === 0 && Date.now() < end) breaches = await unknown(walk.take(await next()));
  if (breaches.length === 0)
    breaches = await unknown(walk.take({ breaks: isLong ? 'a second look' : 'a quiet moment' }));
  await walk.save(breaches);
  return breaches;
}

async function unknown(breaches: Promise<string[]>): Promise<string[]> {
  return (await breaches).filter((breach) => !isKnown(breach));
}
