import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { outFolder } from '../../scripts/paths';
import type { RunningApp } from './RunningApp';

export interface Start {
  sinceLaunchMs: number;
  sinceRequestMs: number;
}

const documentFile = join(outFolder, 'app/pages/index.html');
const probeFile = join(outFolder, 'app/pages/paint-probe.js');

/** Has the engine record when the first chat's name is painted. It runs before any script of the document. */
const PROBE = `<script src="paint-probe.js"></script>`;
const PROBE_SCRIPT = `new MutationObserver((_changes, observer) => {
  const name = document.querySelector('.js-chat-name');
  name?.setAttribute('elementtiming', 'list');
  if (name) observer.disconnect();
}).observe(document, { childList: true, subtree: true });`;

/** An empty page but for this text. */
export const emptyStart = (text: string) =>
  `<!doctype html><head></head><h1 class="js-chat-name" elementtiming="list">${text}</h1>`;

/** Lends the work a way to start an application, or another document in it, and to learn when this text was painted. */
export async function timingStarts<Result>(
  text: string,
  work: (measure: (app: RunningApp, document?: string) => Promise<Start>) => Promise<Result>,
): Promise<Result> {
  const messenger = readFileSync(documentFile, 'utf8');
  try {
    writeFileSync(probeFile, PROBE_SCRIPT);
    return await work(async (app, document = messenger) => {
      writeFileSync(documentFile, document.replace('<head>', `<head>${PROBE}`));
      const launchedAt = Date.now();
      await app.start();
      await app.sees(text);
      const { origin, paintedMs } = await app.page.evaluate(readPaint);
      await app.quit();
      return { sinceLaunchMs: origin + paintedMs - launchedAt, sinceRequestMs: paintedMs };
    });
  } finally {
    writeFileSync(documentFile, messenger);
    rmSync(probeFile);
  }
}

function readPaint(): Promise<{ origin: number; paintedMs: number }> {
  return new Promise((resolve) => {
    new PerformanceObserver((paints) => {
      const [name] = paints.getEntries();
      if (name) resolve({ origin: performance.timeOrigin, paintedMs: name.startTime });
    }).observe({ type: 'element', buffered: true });
  });
}
