import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../../local-server';
import { startWebServer } from '../../../runtime/testing/webServer';
import { LANGUAGES } from '../../../shared/records';
import { TYPES } from '../../shell/container';
import { sentTo, startHost } from '../../testing/startHost';
import { FileSize } from './downloadTypes';
import { PartFile } from './PartFile';

let server: LocalServer;
beforeEach(async () => {
  server = await startLocalServer();
});
afterEach(() => {
  vi.useRealTimers();
  return server.close();
});

let fileCount = 0;

function served(name: string, content = name) {
  const { path, sizeBytes } = server.knobs.addFile(String(++fileCount), content);
  return { name, url: server.address + path, size: sizeBytes, extension: undefined };
}

/** A host whose user accepts what every dialog proposes. */
async function startDownloads() {
  const host = await startHost({ settings: { APP_LANGUAGE: LANGUAGES[1] } });
  const { desktop, app } = host.runtime;
  const folder = app.folder('downloads');
  mkdirSync(folder);
  desktop.dialogs.script = { saveFile: ({ defaultPath }) => defaultPath, chooseFolder: () => folder };
  const downloads = host.container.get(TYPES.DownloadService);
  return {
    host,
    desktop,
    folder,
    downloads,
    batch: (...files: ReturnType<typeof served>[]) =>
      downloads.downloadMultiple({ files, size: files.reduce((sum, { size }) => sum + size, 0) }),
    saved: () =>
      Object.fromEntries(readdirSync(folder).map((name) => [name, readFileSync(join(folder, name), 'utf8')])),
    notices: () => desktop.notices.map(({ notice }) => `${notice.title}: ${notice.body}`),
    band: () => sentTo(host.main, 'ipc-application-progress').flat(),
  };
}

test.each([
  ['report.pdf', 'report(1).pdf', 'report(2).pdf'],
  ['archive.tar.gz', 'archive.tar(1).gz', 'archive.tar(2).gz'],
  ['README', 'README(1)', 'README(2)'],
  ['.profile', '.profile(1)', '.profile(2)'],
])('%s is never replaced: the next ones are %s and %s', async (name, second, third) => {
  const { downloads, folder, saved, notices } = await startDownloads();
  writeFileSync(join(folder, name), 'mine');
  await Promise.all([downloads.downloadSingle(served(name, 'a')), downloads.downloadSingle(served(name, 'b'))]);
  expect(saved()).toEqual({ [name]: 'mine', [second]: 'a', [third]: 'b' });
  expect(notices()[0]).toBe(`File download complete: ${name}`);
});

test.each([
  [`${'я'.repeat(140)}.pdf`, `${'я'.repeat(125)}.pdf`, `${'я'.repeat(124)}(1).pdf`],
  [`1. ${'😀'.repeat(70)}`, `1. ${'😀'.repeat(63)}`, `1. ${'😀'.repeat(62)}(1)`],
])('a name that is too long for the disk is cut, and the file is saved (%#)', async (name, first, second) => {
  const { downloads, desktop, folder, batch, saved } = await startDownloads();
  await batch(served(name, 'a'), served(name, 'b'));
  expect(saved()).toEqual({ [first]: 'a', [second]: 'b' });

  desktop.dialogs.script = {};
  await downloads.downloadSingle(served(name));
  expect(desktop.dialogs.fileDialogs.at(-1)?.defaultPath).toBe(join(folder, first));
});

test('the dialog offers the type of the file; cancelled, nothing is fetched', async () => {
  const { downloads, desktop, batch, notices } = await startDownloads();
  desktop.dialogs.script = {};
  await downloads.downloadSingle({ ...served('a.pdf'), extension: 'pdf' });
  await batch(served('a'));
  expect(desktop.dialogs.fileDialogs[0]?.filters).toEqual([
    { name: 'All files', extensions: ['*'] },
    { name: 'PDF-file', extensions: ['pdf'] },
  ]);
  expect([server.record.requests, notices()]).toEqual([[], []]);
});

test("a page's batch lands in the chosen folder whatever its names and sizes say, and its notice opens that", async () => {
  const { host, desktop, folder, saved, notices } = await startDownloads();
  const files = [served('a.txt', '1'), served('a.txt', '2'), served('../../x', '3'), served('..\\y', 'longer')];
  host.page.send('ipc-download-multiple', { files: files.map((file) => ({ ...file, size: 2 })), size: 8 });
  await expect.poll(notices).toEqual(['Downloading multiple files: All files were downloaded successfully']);
  expect(saved()).toEqual({ 'a.txt': '1', 'a(1).txt': '2', x: '3', y: 'longer' });

  desktop.notices[0]?.emit('click');
  desktop.notices[0]?.emit('action', 0);
  expect(desktop.opened).toEqual([folder, folder]);
});

test.each([
  [10, 200 * FileSize.MB, 9],
  [11, 11, 1],
  [10, 200 * FileSize.MB + 1, 1],
])('of %i files with %i bytes, the second of them missing, %i are saved', async (count, size, savedCount) => {
  const { downloads, saved, notices, band } = await startDownloads();
  const files = Array.from({ length: count }, (_, index) => served(`file-${index}`));
  await downloads.downloadMultiple({
    files: files.with(1, { ...served('gone'), url: `${server.address}/none` }),
    size,
  });
  await expect.poll(() => Object.keys(saved()).filter((name) => name.startsWith('file'))).toHaveLength(savedCount);
  expect([notices(), band().at(-1)]).toEqual([[], -1]);
});

test.each([
  ['a missing file', () => server.knobs.answerWith({ path: `/${fileCount}`, status: 404 }), 'Status code: 404'],
  ['a part of the file', () => server.knobs.answerWith({ path: `/${fileCount}`, status: 206 }), 'Status code: 206'],
  ['a cut line', () => server.knobs.spoilNextFile('cut'), 'Error downloading file: '],
])('%s leaves no file, band or notice, and the next download works', async (_, spoil, logged) => {
  const { host, downloads, saved, notices, band } = await startDownloads();
  const file = served('a.txt', 'content');
  spoil();
  await downloads.downloadSingle(file);
  expect([saved(), notices(), band().at(-1)]).toEqual([{}, [], -1]);
  expect(host.log()).toContain(logged);

  await downloads.downloadSingle(file);
  expect(saved()).toEqual({ 'a.txt': 'content' });
});

test('a small batch asks for no more files at once than the browser has lines to a server', async ({
  onTestFinished,
}) => {
  const { batch, saved } = await startDownloads();
  const atOnce: number[] = [];
  let open = 0;
  const site = await startWebServer((_, response) => {
    atOnce.push(++open);
    setTimeout(() => {
      open--;
      response.end('x');
    }, 100);
  });
  onTestFinished(site.close);
  await batch(...Array.from({ length: 10 }, (_, index) => ({ ...served(`${index}`), url: `${site.url}/${index}` })));

  expect(Object.keys(saved())).toHaveLength(10);
  expect(Math.max(...atOnce)).toBeGreaterThan(1);
  expect(Math.max(...atOnce)).toBeLessThanOrEqual(6);
});

test('a folder that takes no file is logged as such', async () => {
  const { host, downloads, desktop, folder } = await startDownloads();
  desktop.dialogs.script.saveFile = () => join(folder, 'gone', 'a.txt');
  await downloads.downloadSingle(served('a.txt'));
  expect(host.log()).toContain('File stream error for file: ');
});

test('a server that falls silent holds the queue for a minute, not for good', async () => {
  const { host, downloads, saved, band } = await startDownloads();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  server.knobs.spoilNextFile('silent');
  const halfway = new Promise((resolve) => host.page.on('ipc-application-progress', resolve));
  void downloads.downloadSingle({ ...served('stuck', '1234'), size: undefined });
  const next = downloads.downloadSingle(served('next'));
  await halfway;
  vi.advanceTimersByTime(59_000);
  expect([band(), host.main.progress]).toEqual([[50], 0.5]);

  vi.advanceTimersByTime(1000);
  await next;
  expect(saved()).toEqual({ next: 'next' });
});

test('a file without a length is saved; the band ends full, and nothing older follows', async () => {
  const { host, downloads, saved, band } = await startDownloads();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  server.knobs.spoilNextFile('withoutLength');
  await downloads.downloadSingle({ ...served('a', 'x'.repeat(FileSize.MB)), size: undefined });
  vi.advanceTimersByTime(5000);
  expect([saved().a?.length, band(), host.main.progress]).toEqual([FileSize.MB, [0, 100, -1], null]);
});

test('quitting in the middle leaves nothing behind', async () => {
  const { host, downloads, saved, band } = await startDownloads();
  server.knobs.spoilNextFile('silent');
  void downloads.downloadSingle(served('a', '1234'));
  await expect.poll(band).toEqual([50]);
  await host.runtime.app.quit();
  expect(saved()).toEqual({});
});

test('a file that is taken away before it gets its name leaves no empty one under that name', async () => {
  const { folder, saved } = await startDownloads();
  const part = new PartFile(folder);
  rmSync(join(folder, readdirSync(folder)[0] as string));
  await expect(part.publish('a.txt')).rejects.toThrow('ENOENT');
  part.discard();
  expect(saved()).toEqual({});
});

test('a desktop without notifications costs a log line, not the file', async () => {
  const { host, batch, saved } = await startDownloads();
  vi.spyOn(host.runtime, 'notify').mockRejectedValue(new Error('none'));
  await batch(served('a'));
  await expect.poll(() => host.log()).toContain('Notifications are not supported in this environment');
  expect(saved()).toEqual({ a: 'a' });
});
