import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import type { WindowOptions } from '../api';
import type { PageRuntime } from '../api/page';
import { type ChromiumRuntimeOptions, createChromiumRuntime } from '../chromium';
import type { ChromiumContents } from '../chromium/pages/ChromiumContents';
import { nextEvent } from '../common/Emitter';
import { cheaperStart } from './cheaperStart';
import { ScriptedDesktop } from './ScriptedDesktop';

/** The bridge "open" hands its page everything, so that a test can speak for the bridge. */
export type OpenPage = typeof globalThis & { host: PageRuntime };

/** Without its look: the trial has no sheets and no scripts. */
const DIALOG_PAGE = new URL('../../renderer/pages/dialog/dialog.html', import.meta.url);

const FILES = {
  'bridge/dialog.js': '',
  'pages/dialog.html': readFileSync(DIALOG_PAGE, 'utf8'),
  'bridge/open.js': `pageRuntime.expose('host', pageRuntime);`,
  'pages/index.html': '<!doctype html><meta charset="utf-8"><title>Trial</title><h1>Trial</h1>',
};

/** A folder with a tiny application in "app" and room for its data in "data". */
export function makeTrialFolder(files: Record<string, string> = {}): string {
  const folder = mkdtempSync(join(tmpdir(), 'runtime-trial-'));
  for (const [name, content] of Object.entries({ ...FILES, ...files })) {
    const path = join(folder, 'app', name);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, content);
  }
  return folder;
}

export interface TrialOptions extends Partial<ChromiumRuntimeOptions> {
  files?: Record<string, string>;
  /** That of an earlier trial, to play a restart. It is then not removed. */
  folder?: string;
}

/** The real runtime around a tiny application, not yet started; headless unless told otherwise. */
export function createTrial({ files, folder: keptFolder, ...options }: TrialOptions = {}) {
  const folder = keptFolder ?? makeTrialFolder(files);
  const exitCodes: number[] = [];
  const troubles: string[] = [];
  const reusable = new Map<string, ChromiumContents>();

  function createRuntime() {
    const runtime = createChromiumRuntime({
      appFolder: join(folder, 'app'),
      appDataFolder: join(folder, 'data'),
      args: [],
      headless: true,
      loopbackOnly: true,
      desktop: new ScriptedDesktop(),
      exit: (code) => exitCodes.push(code),
      ...options,
      browserSwitches: [...cheaperStart, ...(options.browserSwitches ?? [])],
    });
    runtime.app.on('trouble', (sentence) => troubles.push(sentence));
    return runtime;
  }

  async function open(page = 'index.html', windowOptions: WindowOptions = {}) {
    const { windows, app } = trial.runtime;
    const window = await windows.create({ bridge: 'open', ...windowOptions });
    await Promise.all([nextEvent(window, 'readyToShow'), window.contents.load(app.pageUrl(page))]);
    return window;
  }

  async function reuse(name: string, url: string, openNew: () => Promise<{ contents: ChromiumContents }>) {
    const used = reusable.get(name);
    const contents = used && !used.isDestroyed ? used : (await openNew()).contents;
    reusable.set(name, contents);
    contents.routeNavigation(() => 'allow');
    await contents.load(url);
    return contents;
  }

  /** A fresh page in the window of the test before, if there is one: a new window is many times the work of a load. */
  const freshPage = (page = 'index.html') =>
    reuse('', trial.runtime.app.pageUrl(page), () => trial.runtime.windows.create({ bridge: 'open' }));

  /** The same for an outside page. */
  const visit = (url: string, partition: string) =>
    reuse(partition, url, () => trial.runtime.windows.createView({ partition }));

  /** The next run on the same folder. */
  async function restart(): Promise<void> {
    await trial.runtime.app.quit();
    exitCodes.length = 0;
    troubles.length = 0;
    trial.runtime = createRuntime();
    await trial.runtime.app.start();
  }

  async function end(): Promise<void> {
    await trial.runtime.app.exit(0);
    if (!keptFolder) rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  }

  const trial = { runtime: createRuntime(), folder, exitCodes, troubles, open, freshPage, visit, restart, end };
  return trial;
}

export type Trial = ReturnType<typeof createTrial>;

export async function startTrial(options?: TrialOptions): Promise<Trial> {
  const trial = createTrial(options);
  await trial.runtime.app.start();
  return trial;
}
