import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import { hostname } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { RuntimeStartError } from '../api';
import { nextEvent } from '../common/Emitter';
import { processesNaming } from '../testing/processes';
import { createTrial, makeTrialFolder, startTrial, type Trial, type TrialOptions } from '../testing/trialRuntime';
import { answerWith, startWebServer } from '../testing/webServer';
import { PageStorageFiles } from './engine/PageStorageFiles';
import type { ChromiumContents } from './pages/ChromiumContents';

const OLD_BROWSER = `#!/bin/sh\nprintf '{"id":1,"result":{"product":"Chrome/99.0"}}\\0' >&4\ncat <&3 >/dev/null`;
const BROKEN_BROWSER = '#!/bin/sh\necho "error while loading shared libraries: libnss3.so" >&2\nexit 127';

function newFolder(): string {
  const folder = makeTrialFolder();
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));
  return folder;
}

function trialOn(folder: string, options?: TrialOptions) {
  const trial = createTrial({ folder, ...options });
  onTestFinished(trial.end);
  return trial;
}

/** The run with which a test has ended, for the next one to begin with. */
let idle: Trial | undefined;
afterAll(() => idle?.end());

/** The first of two runs, with empty storage. A test that fails leaves none behind. */
async function firstRun(): Promise<Trial> {
  const trial = idle ?? (await startTrial());
  idle = undefined;
  if (trial.runtime.app.hasQuit) await trial.restart();
  // The browser forgets data only while it has a page.
  await trial.freshPage();
  await trial.runtime.sessions.default.clearData();
  onTestFinished(({ task }) => {
    if (task.result?.state === 'pass') idle = trial;
    else return trial.end();
  });
  return trial;
}

function program(folder: string, script: string): string {
  writeFileSync(join(folder, 'browser'), script, { mode: 0o755 });
  return join(folder, 'browser');
}

/** `computer` is the start of a command line that runs the rest of it elsewhere. */
function startHost(folder: string, computer: string[] = []) {
  const script = fileURLToPath(new URL('../testing/trialHost.ts', import.meta.url));
  const [program = '', ...args] = [...computer, process.execPath, '--import', 'tsx', script];
  const child = spawn(program, args, { env: { ...process.env, TRIAL_FOLDER: folder } });
  onTestFinished(() => void child.kill('SIGKILL'));
  let output = '';
  child.stdout.on('data', (text) => {
    output += text;
  });
  const says = async (word: string) => {
    while (!output.includes(word)) await once(child.stdout, 'data');
  };
  return { child, says, ended: once(child, 'exit') };
}

test.each<[string, (folder: string) => TrialOptions, RegExp]>([
  ['no Chromium', () => ({ browser: '' }), /^No Chromium was found/],
  ['one too old', (folder) => ({ browser: program(folder, OLD_BROWSER) }), /^Chromium 99 is too old/],
  ['one that cannot run', (folder) => ({ browser: program(folder, BROKEN_BROWSER) }), /did not start.*libnss3/],
  ['no display', () => ({ headless: false, display: '' }), /^There is no display/],
  ['a dead display', () => ({ headless: false, display: ':4093' }), /^The display :4093 cannot be opened/],
  [
    'a folder that takes no file',
    (folder) => ({ appDataFolder: join(folder, 'app/pages/index.html') }),
    /cannot be written/,
  ],
])('with %s the start fails in one sentence and leaves no process', async (_, optionsFor, sentence) => {
  vi.stubEnv('WAYLAND_DISPLAY', '');
  onTestFinished(() => void vi.unstubAllEnvs());
  const folder = newFolder();

  const failure = await trialOn(folder, optionsFor(folder))
    .runtime.app.start()
    .catch((error) => error);

  expect(failure).toBeInstanceOf(RuntimeStartError);
  expect(failure.message).toMatch(sentence);
  expect(failure.message).not.toContain('\n');
  await expect.poll(() => processesNaming(folder)).toEqual([]);
});

test('starts on preferences that were cut off, and leaves no process when it quits', async () => {
  const folder = newFolder();
  const { runtime, open, exitCodes } = trialOn(folder);
  const profile = join(runtime.sessions.default.folder, 'Default');
  mkdirSync(profile, { recursive: true });
  writeFileSync(join(profile, 'Preferences'), '{"browser": {');
  await runtime.app.start();
  await open();
  expect(processesNaming(folder)).not.toEqual([]);

  await runtime.app.quit();

  expect(exitCodes).toEqual([0]);
  await expect.poll(() => processesNaming(folder)).toEqual([]);
});

/** Where a full disk or a quota refuses a page of such a file, the process that writes it ends at once. */
test('the browser writes none of its files as memory', async () => {
  const folder = newFolder();
  const { runtime, open } = trialOn(folder);
  await runtime.app.start();
  await open();

  const areas = processesNaming(folder).flatMap((pid) => readFileSync(`/proc/${pid}/maps`, 'utf8').split('\n'));

  expect(areas.length).toBeGreaterThan(100);
  expect(areas.filter((area) => area.includes(' rw-s ') && area.includes(folder))).toEqual([]);
});

function storageProcess({ folder }: Trial): number {
  const ours = processesNaming(folder);
  return Number(processesNaming('storage.mojom').find((pid) => ours.includes(pid)));
}

const fillStorage = (last: string) => {
  for (let index = 0; index < 40; index++) localStorage.setItem(`text ${index}`, String(index % 10).repeat(100_000));
  localStorage.setItem('draft', last);
};

test.each([
  ['a last word', (draft: string) => localStorage.setItem('draft', draft)],
  ['megabytes', fillStorage],
])('keeps %s when page storage stands still as the application quits', async (_, write) => {
  const trial = await firstRun();
  const contents = await trial.freshPage();
  await contents.call(() => localStorage.setItem('draft', 'See you at nine'));
  const storage = storageProcess(trial);

  process.kill(storage, 'SIGSTOP');
  await contents.call(write, 'See you at ten');
  const quitting = trial.runtime.app.quit();
  // A browser that waits for nothing is gone by then, and a page that does not wait has taken its last changes with it.
  await Promise.race([quitting, pause(500)]);
  process.kill(storage, 'SIGCONT');
  await quitting;

  await trial.restart();
  expect(await (await trial.freshPage()).call(() => localStorage.getItem('draft'))).toBe('See you at ten');
});

test.each<[string, (contents: ChromiumContents, storage: number) => unknown]>([
  [
    'page crashes',
    async ({ link }, storage) => {
      link.tell('Page.crash');
      await nextEvent(link, 'Inspector.targetCrashed');
      process.kill(storage, 'SIGCONT');
    },
  ],
  ['browser is killed', ({ engine }) => process.kill(-Number(engine.pid), 'SIGKILL')],
])('a quit that waits for page storage does not wait out its limit when the %s', async (_, end) => {
  const trial = await firstRun();
  const contents = await trial.freshPage();
  await contents.call(() => localStorage.setItem('draft', 'See you at nine'));
  const storage = storageProcess(trial);
  process.kill(storage, 'SIGSTOP');
  const quitAt = performance.now();
  const quitting = trial.runtime.app.quit();
  // The page has answered all that the quit has asked it.
  await contents.call(() => {});

  await end(contents, storage);
  await quitting;

  expect(performance.now() - quitAt).toBeLessThan(10_000);
});

test('a quit keeps megabytes of page storage that were written just before it', async () => {
  const trial = await firstRun();
  await (await trial.freshPage()).call(fillStorage, 'See you at ten');

  await trial.restart();

  const readBack = () => [localStorage.length, localStorage.getItem('draft')];
  expect(await (await trial.freshPage()).call(readBack)).toEqual([41, 'See you at ten']);
});

test('a killed browser costs only the last seconds, also after megabytes', async () => {
  const trial = await firstRun();
  const contents = await trial.freshPage();
  const files = () => new PageStorageFiles(trial.runtime.sessions.default.folder);
  for (const word of ['See you at nine', 'See you at ten']) {
    const written = files().awaitWord(word);
    await contents.call(fillStorage, word);
    await written;
  }
  process.kill(-Number(contents.engine.pid), 'SIGKILL');
  await expect.poll(() => trial.exitCodes).toEqual([1]);

  await trial.restart();
  expect(await (await trial.freshPage()).call(() => localStorage.getItem('draft'))).toBe('See you at ten');
});

const countStored = () =>
  new Promise((resolve) => {
    const opening = indexedDB.open('unsent');
    opening.onsuccess = () => {
      const counting = opening.result.transaction('files').objectStore('files').count();
      counting.onsuccess = () => resolve(counting.result);
    };
  });

test.each<[string, (trial: Trial, contents: ChromiumContents) => unknown]>([
  ['a quit', (trial) => trial.restart()],
  [
    'a reload',
    async (_, contents) => {
      contents.reload();
      await nextEvent(contents, 'loaded');
    },
  ],
  ['another load', ({ runtime }, contents) => contents.load(runtime.app.pageUrl('index.html'))],
])('%s lets a page finish what it is writing to a database', async (_, leave) => {
  const trial = await firstRun();
  const contents = await trial.freshPage();
  await contents.call(
    () =>
      new Promise((resolve) => {
        const opening = indexedDB.open('unsent');
        opening.onupgradeneeded = () => opening.result.createObjectStore('files');
        opening.onsuccess = () => {
          const store = opening.result.transaction('files', 'readwrite').objectStore('files');
          const end = performance.now() + 500;
          const put = () => {
            store.put('A picture', 1).onsuccess = () => performance.now() < end && put();
          };
          resolve(put());
        };
      }),
  );

  await leave(trial, contents);
  expect(await (await trial.freshPage()).call(countStored)).toBe(1);
});

test('a killed browser ends only its outside pages, or with one sentence the application', async () => {
  const site = await startWebServer(answerWith('Outside'));
  onTestFinished(site.close);
  const { folder, freshPage, visit, exitCodes, troubles } = await firstRun();
  const contents = await freshPage();
  const outside = await visit(site.url, 'persist:a');

  process.kill(Number(outside.engine.pid), 'SIGKILL');
  await nextEvent(outside, 'destroyed');
  await visit(site.url, 'persist:a');

  const waiting = contents.call(() => new Promise(() => {}));
  process.kill(Number(contents.engine.pid), 'SIGKILL');
  await expect(waiting).rejects.toThrow('closed');
  await expect.poll(() => exitCodes).toEqual([1]);
  expect(troubles).toEqual([expect.stringContaining('outside pages'), expect.stringContaining('application ends')]);
  await expect.poll(() => processesNaming(folder)).toEqual([]);
});

test('a host killed at any moment leaves no browser, and the next start works', async () => {
  const folder = newFolder();
  for (const moment of ['starting', 'started', 'written']) {
    const host = startHost(folder);
    await host.says(moment);
    host.child.kill('SIGKILL');
    await host.ended;
    // In the last case the next start comes while the old browser is still saving.
    if (moment !== 'written') await expect.poll(() => processesNaming(folder)).toEqual([]);
  }

  const { runtime, open } = trialOn(folder);
  expect(await runtime.app.takeSingleInstance()).toBe(true);
  await runtime.app.start();
  expect(await (await open()).contents.call(() => localStorage.getItem('draft'))).toBe('See you at ten');
  await runtime.app.quit();

  await expect.poll(() => processesNaming(folder)).toEqual([]);
});

/** A host name, processes and a network of its own; only root may make them, and not everywhere. */
const OTHER_COMPUTER = [
  ...'unshare --uts --net --pid --fork --kill-child --mount-proc'.split(' '),
  ...['sh', '-c', 'hostname office-pc && exec "$@"', 'sh'],
];

test.runIf(spawnSync('unshare', [...OTHER_COMPUTER.slice(1), 'true']).status === 0)(
  'on another computer that shares the folder, a host learns where it is in use, and takes nothing from there',
  async () => {
    const folder = newFolder();
    const first = startHost(folder);
    await first.says('written');
    const data = join(folder, 'data/desktop-application');
    const locks = () => ['running-on', 'engine/SingletonLock'].map((name) => readlinkSync(join(data, name)));
    const before = locks();

    const second = startHost(folder, OTHER_COMPUTER);
    await second.says(`runs on ${hostname()}`);
    expect(await second.ended).toEqual([0, null]);

    expect(locks()).toEqual(before);
    first.child.kill('SIGTERM');
    expect(await first.ended).toEqual([0, null]);
    expect(existsSync(join(data, 'running-on'))).toBe(false);
  },
);

test('a second host ends by itself, and the first ends in order when the system shuts down', async () => {
  const folder = newFolder();
  const first = startHost(folder);
  await first.says('written');
  expect(await startHost(folder).ended).toEqual([0, null]);

  first.child.kill('SIGTERM');

  await first.says('shutdown');
  expect(await first.ended).toEqual([0, null]);
  await expect.poll(() => processesNaming(folder)).toEqual([]);
});
