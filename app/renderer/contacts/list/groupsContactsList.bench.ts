/*
 * Measures whether the contacts list stays quick when it is long. It times one presence event in a
 * list of 10,000 against a list of 24, and the removal of the long list against one frame. Medians
 * are reported, so a single slow round does not decide the figure.
 */
import { type Figure, median } from '../../../shared/Figure';
import { onSocket } from '../../records/chats/chats.fixture';
import { manyPeople, showContacts } from './contacts.fixture';

const [FEW, MANY] = [24, 10_000];
const [ROUNDS, EVENTS_A_ROUND] = [9, 500];
const FRAME_MS = 1000 / 60;
const HEIGHT_PX = 1000;

const nextFrame = () => new Promise(requestAnimationFrame);

function show(count: number) {
  const list = showContacts(document.getElementById('page') as HTMLElement, manyPeople(count), HEIGHT_PX);
  // Or the end of the list would ask for more.
  list.collection.isFetching = true;
  return list;
}

function elapsedMs(work: () => unknown): number {
  // Just synchronous work is counted; what is left for a later frame is not.
  const start = performance.now();
  work();
  return performance.now() - start;
}

function presenceMs(count: number): number {
  const list = show(count);
  let lastSeen = 0;
  const round = () => {
    for (let event = 0; event < EVENTS_A_ROUND; event++) {
      // The growing counter gives each event a new lastSeen. 7919 shares no factor with 24 or
      // 10,000, so the events go through the whole list before anyone comes again: with 24 people
      // the first goes to user23, the second to user22.
      onSocket('ONLINE_STATUS', { userId: `user${(++lastSeen * 7919) % count}`, status: 0, lastSeen });
    }
  };
  const times = Array.from({ length: ROUNDS }, () => elapsedMs(round) / EVENTS_A_ROUND);
  // The list goes before the next one is measured, so it does not hear those events as well.
  list.remove();
  return median(times);
}

export default async function measureContactsList(): Promise<Figure[]> {
  const [few, many] = [presenceMs(FEW), presenceMs(MANY)];
  const leaving: number[] = [];
  for (let round = 0; round < 5; round++) {
    const list = show(MANY);
    // A frame passes first, so that the list has had its chance to draw before its removal is
    // timed.
    await nextFrame();
    leaving.push(elapsedMs(list.remove));
  }
  return [
    {
      name: 'A presence event in the drawn list of 10,000, against 24',
      value: many,
      unit: 'ms',
      against: few,
      limit: 2,
    },
    {
      name: 'Leaving 10,000 contacts, against a frame',
      value: median(leaving),
      unit: 'ms',
      against: FRAME_MS,
      limit: 3,
    },
  ];
}
