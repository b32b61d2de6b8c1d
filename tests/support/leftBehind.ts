import type { Page } from 'playwright';
import type { Figure } from '../../app/shared/Figure';

const WARM_UPS = 3;
const OPENINGS = 50;
const HEAP_BOUND_MB = 5;
/** The engine remembers a getter of what was closed last, and a listener with it: a few more are no leak. */
export const LISTENERS_LIMIT = 1.005;
/** For the timers of the last opening to run out. */
const SETTLING_MS = 3000;

/** What the page holds once it has come to rest. */
export async function heldBy(page: Page) {
  const devtools = await page.context().newCDPSession(page);
  await page.waitForTimeout(SETTLING_MS);
  for (let pass = 0; pass < 3; pass++) await devtools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devtools.send('Runtime.getHeapUsage');
  const { jsEventListeners: listeners, nodes } = await devtools.send('Memory.getDOMCounters');
  await devtools.detach();
  return { listeners, nodes, heapMb: usedSize / 2 ** 20 };
}

/** What many openings of something leave in the page, against the first few. */
export async function leftBehind(
  page: Page,
  what: string,
  openAndClose: () => Promise<void>,
  openings = OPENINGS,
): Promise<Figure[]> {
  async function measureAfter(times: number) {
    for (let count = 0; count < times; count++) await openAndClose();
    return heldBy(page);
  }
  const before = await measureAfter(WARM_UPS);
  const after = await measureAfter(openings);

  const figure = (name: string, value: number, unit: string, against: number) => ({
    name: `${name} after ${openings} openings of ${what}`,
    value,
    unit,
    against,
    limit: 1,
  });
  return [
    figure('Listeners', after.listeners, 'listeners', before.listeners),
    figure('Nodes, media elements among them,', after.nodes, 'nodes', before.nodes),
    figure('Growth of the heap', after.heapMb - before.heapMb, 'MB', HEAP_BOUND_MB),
  ];
}
