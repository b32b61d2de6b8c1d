import type { Page } from 'playwright';

/** The costs of a page's main thread. Its own time is what other programs' load disturbs least. */
export async function mainThreadOf(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  const metric = async (wanted: string): Promise<number> =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN;
  return {
    metric,
    async costMsOf(work: () => unknown): Promise<number> {
      const before = await metric('ThreadTime');
      await work();
      return ((await metric('ThreadTime')) - before) * 1000;
    },
  };
}
