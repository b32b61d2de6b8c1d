import type { Page } from 'playwright';
import type { Figure } from '../../app/shared/Figure';

const WARM_UPS = 3;
const OPENINGS = 50;
const HEAP_BOUND_MB = 5;
/** For the timers of the last opening to run out. */
const SETTLING_MS = 3000;

/** What many openings of something leave in the page, against the first few. */
export async function leftBehind(
  page: Page,
  what: string,
  openAndClose: () => Promise<void>,
  openings = OPENINGS,
): Promise<Figure[]> {
  const devtools = await page.context().newCDPSession(page);
  async function measureAfter(times: number) {
    for (let count = 0; count < times; count++) await openAndClose();
    await page.waitForTimeout(SETTLING_MS);
    for (let pass = 0; pass < 3; pass++) await devtools.send('HeapProfiler.collectGarbage');
    const { usedSize } = await devtools.send('Runtime.getHeapUsage');
    return { ...(await devtools.send('Memory.getDOMCounters')), heapMb: usedSize / 2 ** 20 };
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
    figure('Listeners', after.jsEventListeners, 'listeners', before.jsEventListeners),
    figure('Nodes, media elements among them,', after.nodes, 'nodes', before.nodes),
    figure('Growth of the heap', after.heapMb - before.heapMb, 'MB', HEAP_BOUND_MB),
  ];
}
