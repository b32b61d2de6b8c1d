import type { Page } from 'playwright';

/** The costs of a page's main thread. Its own time is what other programs' load disturbs least. */
export async function mainThreadOf(page: Page) {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  const metric = async (wanted: string): Promise<number> =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === wanted)?.value ?? Number.NaN;
  const readTimes = () => Promise.all(['ThreadTime', 'ScriptDuration', 'TaskDuration'].map(metric));

  /** In milliseconds: all of the thread's own time, and the share that scripts had of it. */
  async function costsOf(work: () => unknown): Promise<{ total: number; script: number }> {
    const before = await readTimes();
    await work();
    const after = await readTimes();
    const [own = 0, script = 0, tasks = 0] = after.map((time, index) => time - (before[index] ?? 0));
    return { total: own * 1000, script: (own * 1000 * script) / tasks };
  }
  return { metric, costsOf, costMsOf: async (work: () => unknown) => (await costsOf(work)).total };
}
