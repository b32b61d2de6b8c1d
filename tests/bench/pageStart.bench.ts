import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Figure, median } from '../../app/shared/Figure';
import { outFolder } from '../../scripts/paths';
import type { RunningApp } from '../support/RunningApp';
import { World } from '../support/World';

const STARTS = 7;
const TEXT = 'Weekly sync';
const documentFile = join(outFolder, 'app/pages/index.html');
const probeFile = join(outFolder, 'app/pages/paint-probe.js');

interface Start {
  sinceLaunchMs: number;
  sinceRequestMs: number;
}

/** Has the engine record when the first chat's name is painted. It runs before any script of the document. */
const PROBE = `<script src="paint-probe.js"></script>`;
const PROBE_SCRIPT = `new MutationObserver((_changes, observer) => {
  const name = document.querySelector('.js-chat-name');
  name?.setAttribute('elementtiming', 'list');
  if (name) observer.disconnect();
}).observe(document, { childList: true, subtree: true });`;

async function measureStart(app: RunningApp, document: string): Promise<Start> {
  writeFileSync(documentFile, document.replace('<head>', `<head>${PROBE}`));
  const launchedAt = Date.now();
  await app.start();
  await app.sees(TEXT);
  const { origin, paintedMs } = await app.page.evaluate(
    () =>
      new Promise<{ origin: number; paintedMs: number }>((resolve) => {
        new PerformanceObserver((paints) => {
          const [name] = paints.getEntries();
          if (name) resolve({ origin: performance.timeOrigin, paintedMs: name.startTime });
        }).observe({ type: 'element', buffered: true });
      }),
  );
  await app.quit();
  return { sinceLaunchMs: origin + paintedMs - launchedAt, sinceRequestMs: paintedMs };
}

export default function measurePageStart(): Promise<Figure[]> {
  return World.during(async ({ launch, server }) => {
    server.knobs.addSamples();
    const app = await (await launch()).signIn(server.accounts[0]);
    await app.quit();

    const messenger = readFileSync(documentFile, 'utf8');
    const starts: Start[] = [];
    const emptyStarts: Start[] = [];
    try {
      writeFileSync(probeFile, PROBE_SCRIPT);
      // In turns, so that the machine's load weighs on both alike.
      for (let round = 0; round < STARTS; round++) {
        starts.push(await measureStart(app, messenger));
        emptyStarts.push(
          await measureStart(
            app,
            `<!doctype html><head></head><h1 class="js-chat-name" elementtiming="list">${TEXT}</h1>`,
          ),
        );
      }
    } finally {
      writeFileSync(documentFile, messenger);
      rmSync(probeFile);
    }

    const figure = (name: string, time: keyof Start): Figure => ({
      name,
      value: median(starts.map((start) => start[time])),
      unit: 'ms',
      against: median(emptyStarts.map((start) => start[time])),
    });
    return [
      { ...figure('chat list painted, from the launch', 'sinceLaunchMs'), limit: 2 },
      figure('chat list painted, from the request for its document', 'sinceRequestMs'),
    ];
  });
}
