import type { World } from '../support/World';
import type { Step } from './Deed';
import { Walk } from './Walk';

/** Most breaches come of what was done last, so the first cuts leave only that. */
const LAST_STEPS = [6, 20];

/** The law and what it names first: what stands behind it tells of other steps. */
const kindOf = (breach: string) => /^\w+:[^"]*("[^"]*")?/.exec(breach)?.[0].replace(/\S{20,}|\d+/g, '#') ?? breach;

const calmed = (step: Step): Step => ('deed' in step ? { deed: step.deed } : step);

/** Leaves out all steps without which a walk breaks the same law. Gives nothing when it doesn't break it again. */
export async function shorten(
  world: World,
  steps: Step[],
  breach: string,
  folder: string,
  report: (walk: Walk) => void,
): Promise<Walk | undefined> {
  let shortest: Walk | undefined;
  const stillBreaks = async (fewer: Step[]) => {
    const walk = await Walk.begin(world, folder);
    for (const step of fewer) {
      const breaches = await walk.take(step);
      if (!breaches.some((each) => kindOf(each) === kindOf(breach))) continue;
      shortest = walk;
      report(walk);
      break;
    }
    await world.tidy();
    return shortest === walk;
  };

  // The last may have missed the moment.
  for (const count of [...LAST_STEPS, steps.length, steps.length]) if (await stillBreaks(steps.slice(-count))) break;
  if (!shortest) return undefined;
  await stillBreaks(shortest.steps.map(calmed));
  for (let size = Math.ceil(shortest.steps.length / 2); size >= 1; size = Math.floor(size / 2)) {
    for (let end = shortest.steps.length - 1; end > 0; end -= size) {
      const { steps } = shortest;
      await stillBreaks([...steps.slice(0, Math.max(0, end - size)), ...steps.slice(end)]);
      end = Math.min(end, shortest.steps.length);
    }
  }
  return shortest;
}
