import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Figure, median } from '../../app/shared/Figure';
import { outFolder } from '../../scripts/paths';
import type { RunningApp } from '../support/RunningApp';
import { World } from '../support/World';

const STARTS = 7;
const TEXT = 'Your chats will be here';
const documentFile = join(outFolder, 'app/pages/index.html');

interface Start {
  sinceLaunchMs: number;
  sinceRequestMs: number;
}

/** Both documents end in the same heading. The engine itself records when it was painted. */
async function measureStart(app: RunningApp, document: string): Promise<Start> {
  writeFileSync(documentFile, document);
  const launchedAt = Date.now();
  await app.start();
  await app.sees(TEXT);
  const { origin, paintedMs } = await app.page.evaluate(
    () =>
      new Promise<{ origin: number; paintedMs: number }>((resolve) => {
        new PerformanceObserver((paints) => {
          const heading = paints.getEntries().find((paint) => Reflect.get(paint, 'element')?.closest('main'));
          if (heading) resolve({ origin: performance.timeOrigin, paintedMs: heading.startTime });
        }).observe({ type: 'largest-contentful-paint', buffered: true });
      }),
  );
  await app.quit();
  return { sinceLaunchMs: origin + paintedMs - launchedAt, sinceRequestMs: paintedMs };
}

export default function measurePageStart(): Promise<Figure[]> {
  return World.during(async ({ launch, server }) => {
    const app = await (await launch()).signIn(server.accounts[0]);
    await app.quit();

    const messenger = readFileSync(documentFile, 'utf8');
    const starts: Start[] = [];
    const emptyStarts: Start[] = [];
    try {
      // In turns, so that the machine's load weighs on both alike.
      for (let round = 0; round < STARTS; round++) {
        starts.push(await measureStart(app, messenger));
        emptyStarts.push(await measureStart(app, `<!doctype html><main><h1>${TEXT}</h1></main>`));
      }
    } finally {
      writeFileSync(documentFile, messenger);
    }

    const figure = (name: string, time: keyof Start): Figure => ({
      name,
      value: median(starts.map((start) => start[time])),
      unit: 'ms',
      against: median(emptyStarts.map((start) => start[time])),
    });
    return [
      { ...figure('signed-in page painted, from the launch', 'sinceLaunchMs'), limit: 2 },
      figure('signed-in page painted, from the request for its document', 'sinceRequestMs'),
    ];
  });
}
