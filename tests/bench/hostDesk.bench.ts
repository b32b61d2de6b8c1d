/*
 * Measures two jobs of the host at the desk: saving a large download, in time and memory, and
 * drawing unread badges. Most of the code here is sent into the running host and executed there,
 * with values handed over as arguments and plain results returned. The saving is compared with a
 * bare stream to the disk in the same process, the badges with one frame and with the memory after
 * a warm-up. The app and the served file are shared by both jobs, which run one after the other.
 */
import { rmSync } from 'node:fs';
import type { IncomingMessage } from 'node:http';
import { join } from 'node:path';
import { startVirtualDisplay } from '../../app/runtime/testing/virtualDisplay';
import { type Figure, median } from '../../app/shared/Figure';
import type { RunningApp } from '../support/RunningApp';
import { World } from '../support/World';

const MEGABYTE = 1024 * 1024;
const FILE_MEGABYTES = 500;
const SAVINGS = 3;
const BADGES = 1000;
const FRAME_MS = 1000 / 60;

/** In the host too: this process is busy with serving the file, which would slow a saving of its own down. */
function saveBare(app: RunningApp, url: string, path: string) {
  return app.inHost(
    async (_, file) => {
      // The function runs in the host, out of reach of this file's imports, so it fetches its
      // modules there.
      const { get } = process.getBuiltinModule('node:http');
      const { createWriteStream } = process.getBuiltinModule('node:fs');
      const { pipeline } = process.getBuiltinModule('node:stream/promises');
      const startedAt = performance.now();
      const answer = await new Promise<IncomingMessage>((resolve) => get(file.url, resolve));
      // Resolves when the last byte has been handed to the file, so the time covers the writing as
      // well as the transfer.
      await pipeline(answer, createWriteStream(file.path));
      return performance.now() - startedAt;
    },
    { url, path },
  );
}

/**
 * Saves through the app's own download service, and watches the memory of the process while it
 * does.
 */
function saveInHost(app: RunningApp, url: string, path: string) {
  return app.inHost(
    async ({ container, TYPES, desktop }, file) => {
      // Answers the save dialog with the path, so that no person has to choose one.
      desktop.dialogs.script.saveFile = () => file.path;
      const noticeCount = desktop.notices.length;
      const before = process.memoryUsage.rss();
      // The peak starts at the first reading, so the growth is never below zero. It is sampled
      // every 10 ms; a shorter rise can slip through.
      let peak = before;
      const watch = setInterval(() => {
        peak = Math.max(peak, process.memoryUsage.rss());
      }, 10);
      const startedAt = performance.now();
      await container.get(TYPES.DownloadService).downloadSingle({ url: file.url, name: 'large', extension: undefined });
      clearInterval(watch);
      // The service's promise alone does not count as success: there has to be at least one more
      // notice than before the download.
      if (desktop.notices.length === noticeCount) throw new Error('The file was not saved');
      return { elapsedMs: performance.now() - startedAt, grownBytes: peak - before };
    },
    { url, path },
  );
}

async function measureSaving(app: RunningApp, url: string): Promise<Figure[]> {
  const path = join(app.appDataFolder, 'large');
  const bareMs: number[] = [];
  const savings: Awaited<ReturnType<typeof saveInHost>>[] = [];
  for (let round = 0; round < SAVINGS; round++) {
    savings.push(await saveInHost(app, url, path));
    // Removed after each saving, so that every round writes a new file and none overwrites the
    // last.
    rmSync(path);
    bareMs.push(await saveBare(app, url, path));
    rmSync(path);
  }
  const value = median(savings.map(({ elapsedMs }) => elapsedMs));
  // Time is judged by its median, memory by its worst round: a peak of 52,428,800 bytes above the
  // start makes 50 MB.
  const grownMegabytes = Math.max(...savings.map(({ grownBytes }) => grownBytes)) / MEGABYTE;
  return [
    { name: 'saving 500 MB', value, unit: 'ms', against: median(bareMs), limit: 1.5 },
    { name: 'memory for saving 500 MB', value: grownMegabytes, unit: 'MB', against: 50, limit: 1 },
  ];
}

/** Each draws the tray's and the window's icon, and hands them on. */
function drawBadges(app: RunningApp, count: number) {
  return app.inHost(async ({ container, TYPES }, times) => {
    const { iconStrategy, trayBadgeStyle, taskbarBadgeStyle } = container.get(TYPES.BadgeService);
    const samplesMs: number[] = [];
    for (let round = 0; round < times; round++) {
      // Runs from 1 to 99 and begins anew: round 98 draws 99, round 99 draws 1. Neighbouring
      // rounds thus never draw the same text.
      const text = String((round % 99) + 1);
      const startedAt = performance.now();
      await iconStrategy.setTrayIcon(text, trayBadgeStyle);
      await iconStrategy.setTaskbarIcon(text, taskbarBadgeStyle);
      // Waits for the event loop's next turn, so that callbacks already due are counted in this
      // sample.
      await new Promise(setImmediate);
      samplesMs.push(performance.now() - startedAt);
    }
    return { samplesMs, megabytes: process.memoryUsage.rss() / 1024 ** 2 };
  }, count);
}

async function measureBadges(app: RunningApp): Promise<Figure[]> {
  // These 200 rounds draw each of the 99 texts at least twice. The memory after them is the base,
  // so what a first drawing keeps does not count as growth over the next 1,000.
  const warm = await drawBadges(app, BADGES / 5);
  const { samplesMs, megabytes } = await drawBadges(app, BADGES);
  return [
    { name: 'one unread badge', value: median(samplesMs), unit: 'ms', against: FRAME_MS, limit: 1 },
    { name: 'host memory after 1,000 badges', value: megabytes, unit: 'MB', against: warm.megabytes, limit: 1.1 },
  ];
}

export default async function measureHostDesk(): Promise<Figure[]> {
  const display = await startVirtualDisplay();
  try {
    return await World.during(async ({ launch, server }) => {
      const app = await launch({ display: display.name });
      const { path } = server.knobs.addFile('large', Buffer.alloc(FILE_MEGABYTES * MEGABYTE, 'Nerlo'));
      return [...(await measureSaving(app, server.address + path)), ...(await measureBadges(app))];
    });
  } finally {
    await display.stop();
  }
}
