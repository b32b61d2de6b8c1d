import type { RunningApp } from './RunningApp';

/** What the page's scripts hold after a collection. */
export async function heapMb({ page }: RunningApp): Promise<number> {
  const session = await page.context().newCDPSession(page);
  for (const _pass of [1, 2]) await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return usedSize / 2 ** 20;
}
