import { chromium } from 'playwright';
import type { Entrance } from '../../app/renderer/call-engine/testing/measureEngine';
import type { Figure } from '../../app/shared/Figure';
import { startLocalServer } from '../../local-server';
import { serveGallery } from '../../scripts/build/serveGallery';
import { ensureChromium } from '../../scripts/ensureChromium';
import { mediaSwitches } from '../support/mediaSwitches';

const PAGE_HALF = '/app/renderer/call-engine/testing/measureEngine.ts';

/** The conference library in a page of its own, against the local media service. */
export default async function measureConferenceLibrary(): Promise<Figure[]> {
  const sources = await serveGallery('production', { isLive: false });
  const { origin } = new URL(sources.address);
  const server = await startLocalServer({ origins: [origin] });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: mediaSwitches });
  try {
    const { id, uri } = server.knobs.openConference();
    server.knobs.addSampleParticipants(id, 14);
    const entrance: Entrance = { uri, token: server.knobs.admitToConference(id, { name: 'Anna' }).token };

    const page = await browser.newPage();
    await page.goto(`${origin}/package.json`);
    const run = <Result>(name: string, ...values: unknown[]) =>
      page.evaluate<Result>(`import('${PAGE_HALF}').then((half) => half.${name}(...${JSON.stringify(values)}))`);
    const devtools = await page.context().newCDPSession(page);
    const heapMb = async () => {
      await devtools.send('HeapProfiler.collectGarbage');
      return (await devtools.send('Runtime.getHeapUsage')).usedSize / 2 ** 20;
    };

    const figures = await run<Figure[]>('measureEngine', entrance);
    const before = await heapMb();
    await run('makeCalls', entrance, 20);
    const growth = (await heapMb()) - before;
    return [
      ...figures,
      { name: 'Growth of the heap over 20 sessions', value: growth, unit: 'MB', against: 5, limit: 1 },
    ];
  } finally {
    await browser.close();
    await server.close();
    await sources.close();
  }
}
