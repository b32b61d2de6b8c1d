/*
 * Measures call engine, muting and background blur in one Chromium page that works against a local
 * media service, and gives their figures. The gallery that serves the sources has to run first,
 * because the media service is told which origin to admit. Node only steers: each measuring module
 * is imported and run inside the page, while a devtools session on that page reads heap and script
 * time. The measurements follow one another in the same page, so each baseline is read just before
 * the work it belongs to.
 */
import { chromium } from 'playwright';
import type { Entrance } from '../../app/renderer/call-engine/testing/measureEngine';
import type { Figure } from '../../app/shared/Figure';
import { startLocalServer } from '../../local-server';
import { serveGallery } from '../../scripts/build/serveGallery';
import { chromiumProgram } from '../../scripts/chromiumProgram';
import { mediaSwitches } from '../support/mediaSwitches';

const PAGE_HALVES = '/app/renderer/call-engine/testing';
const BLUR_MS = 4000;

/** The conference library in a page of its own, against the local media service. */
export default async function measureConferenceLibrary(): Promise<Figure[]> {
  const sources = await serveGallery('production', { isLive: false });
  const { origin } = new URL(sources.address);
  const server = await startLocalServer({ origins: [origin] });
  const browser = await chromium.launch({ executablePath: chromiumProgram(), args: mediaSwitches });
  try {
    const { id, uri } = server.knobs.openConference();
    server.knobs.addSampleParticipants(id, 14);
    const entrance: Entrance = { uri, token: server.knobs.admitToConference(id, { name: 'Anna' }).token };

    const page = await browser.newPage();
    // A JSON file gives the page the origin from which the imports below resolve, without starting
    // any script of its own.
    await page.goto(`${origin}/package.json`);
    // The build's constants, which the pages' documents would load.
    await page.evaluate(`import('/@vite/env')`);
    // The call goes over as text, so that the import is resolved by the browser. The values pass
    // through JSON and have to survive it: run('makeCalls', entrance, 20) becomes
    // half.makeCalls(...[{"uri":…,"token":…},20]). The page's promise is awaited, and its result
    // comes back as a copy.
    const runIn =
      (half: string) =>
      <Result>(name: string, ...values: unknown[]) =>
        page.evaluate<Result>(
          `import('${PAGE_HALVES}/${half}.ts').then((half) => half.${name}(...${JSON.stringify(values)}))`,
        );
    const run = runIn('measureEngine');
    const runBlur = runIn('measureBlur');
    const devtools = await page.context().newCDPSession(page);
    // Garbage is collected first, so that only what is still reachable counts. The answer is in
    // bytes, of which 2 ** 20 make one MB.
    const heapMb = async () => {
      await devtools.send('HeapProfiler.collectGarbage');
      return (await devtools.send('Runtime.getHeapUsage')).usedSize / 2 ** 20;
    };

    const figures = await run<Figure[]>('measureEngine', entrance);
    // Read after the engine's own figures: what loading the engine and its first use keep is
    // already in this number and does not pass for growth.
    const before = await heapMb();
    await run('makeCalls', entrance, 20);
    const growth = (await heapMb()) - before;

    const ofMuting = await runIn('measureMuting')<Figure[]>('measureMuting');

    // The thread's own time: what else runs on the machine is not the blur's.
    await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
    // ScriptDuration is a running total in seconds, hence the factor of 1000 and the difference of
    // two readings below.
    const scriptMs = async () => {
      const { metrics } = await devtools.send('Performance.getMetrics');
      return 1000 * (metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? 0);
    };
    await runBlur('startBlur');
    // Read once the blur has started, so that the cost of starting it is not spread over the
    // pictures.
    const scriptBefore = await scriptMs();
    const pictures = await runBlur<number>('countPictures', BLUR_MS);
    const scriptPerPicture = ((await scriptMs()) - scriptBefore) / pictures;
    return [
      ...figures,
      ...ofMuting,
      { name: 'Growth of the heap over 20 sessions', value: growth, unit: 'MB', against: 5, limit: 1 },
      { name: 'Blurring a picture, script', value: scriptPerPicture, unit: 'ms', against: 1000 / 60, limit: 1 },
      { name: 'Blurred pictures', value: pictures / (BLUR_MS / 1000), unit: 'a second', against: 30, limit: 1.05 },
    ];
  } finally {
    // The browser goes before the two servers that its page is connected to.
    await browser.close();
    await server.close();
    await sources.close();
  }
}
