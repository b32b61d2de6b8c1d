/*
 * Runs one `AppOrigin` on a free loopback port over a trial folder and questions it with Node's
 * plain HTTP client. The tests share that server and folder: files are removed, added and replaced
 * while it keeps serving, so both the handles opened by `listen` and files opened anew come into
 * play. A small second server answers what is forwarded.
 */
import { once } from 'node:events';
import { mkdirSync, renameSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { open } from 'node:fs/promises';
import { get } from 'node:http';
import { dirname, join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { makeTrialFolder } from '../../testing/trialRuntime';
import { answerWith, startWebServer } from '../../testing/webServer';
import { AppOrigin } from './AppOrigin';

// The spies run the real functions until a test overrides one.
vi.mock('node:fs/promises', { spy: true });

/**
 * `pages-old` begins with the same letters as `pages`, so a prefix check without the separator
 * would let it through.
 */
const folder = makeTrialFolder({
  'pages/a b.txt': '0123456789',
  'pages/parts/settings-1f3.js': 'old part',
  'main.js': 'secret',
  'pages-old/x.txt': 'secret',
});
const server = await startWebServer(answerWith('forwarded'));
const options = {
  pagesFolder: join(folder, 'app', 'pages'),
  forwardTarget: (path: string) => (path.startsWith('/api') ? server.url + path : undefined),
  send: (url: URL) => fetch(url),
};
const origin = new AppOrigin(options);
const port = await origin.listen();
const fromPage = { 'sec-fetch-site': 'same-origin' };

afterAll(() => {
  origin.close();
  server.close();
  rmSync(folder, { recursive: true });
});

// The file holds ten bytes: `bytes=2-4` includes both ends and gives 234, `bytes=8-` runs to the
// last byte and gives 89.
test.each<[string, Record<string, string>, string]>([
  ['/a%20b.txt?x=1', {}, '200 0123456789'],
  ['/a%20b.txt', { range: 'bytes=2-4' }, '206 234'],
  ['/a%20b.txt', { range: 'bytes=8-' }, '206 89'],
  ['/a%20b.txt', { host: 'rebound.example' }, '403 '],
  ['/../main.js', {}, '404 '],
  ['/%2e%2e%2fmain.js', {}, '404 '],
  ['/../pages-old/x.txt', {}, '404 '],
  ['/%', {}, '404 '],
  ['/', {}, '404 '],
  ['/api/x', fromPage, '200 forwarded'],
  ['/api/x', { 'sec-fetch-site': 'cross-site' }, '404 '],
  ['/api/x', { ...fromPage, 'sec-fetch-dest': 'document' }, '404 '],
  ['/api/x', { ...fromPage, 'sec-fetch-dest': 'script' }, '404 '],
])('%s with %o gives "%s"', async (path, headers, expected) => {
  // `fetch` would resolve `..` before sending; `get` passes the path on as written.
  const request = get({ host: '127.0.0.1', port, path, headers: { host: 'app.localhost', ...headers } });
  const [response] = await once(request, 'response');
  expect(`${response.statusCode} ${await text(response)}`).toBe(expected);
});

test('a part that an update has taken away is still there for the page that runs', async () => {
  // Done after `listen`, so only the handles opened there can still answer. An empty range gives
  // the whole file.
  rmSync(join(folder, 'app/pages/parts'), { recursive: true });
  for (const range of ['', 'bytes=4-']) {
    const headers = { host: 'app.localhost', range };
    const [response] = await once(
      get({ host: '127.0.0.1', port, path: '/parts/settings-1f3.js', headers }),
      'response',
    );
    expect(await text(response)).toBe(range ? 'part' : 'old part');
  }
});

test('a start while an installer is at work outlives a file of its own that has gone again', async () => {
  // Fails once, for a single file; the start must go on without it.
  vi.mocked(open).mockRejectedValueOnce(new Error('ENOENT'));
  const during = new AppOrigin(options);
  await expect(during.listen()).resolves.toBeGreaterThan(0);
  during.close();
});

// `favicon-16x16x16` ends in eight word characters too, but lies a folder deeper than `assets`
// itself.
test.each([
  ['/assets/start-B7IwtliK.js', 20, 'max-age=31536000, immutable'],
  ['/assets/start-B7IwtliK.js', 0, 'no-cache'],
  ['/assets/images/favicon-16x16x16.png', 20, 'no-cache'],
  ['/start-B7IwtliK.html', 20, 'no-cache'],
])('%s, written %i s ago, is kept by the browser as "%s"', async (path, ageSeconds, expected) => {
  const file = join(folder, 'app/pages', path);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, 'part');
  // A file's change time cannot be set, so the clock moves instead: 20 s is past the 10 s that a
  // file needs to settle.
  vi.setSystemTime(Date.now() + ageSeconds * 1000);
  onTestFinished(() => void vi.useRealTimers());
  const [response] = await once(get({ host: '127.0.0.1', port, path, headers: { host: 'app.localhost' } }), 'response');
  expect([response.statusCode, response.headers['cache-control']]).toEqual([200, expected]);
});

test('a page that an update has replaced is served anew, also with the same size and date', async () => {
  const page = join(folder, 'app/pages/updated.html');
  const install = (content: string) => {
    writeFileSync(`${page}.new`, content);
    utimesSync(`${page}.new`, 1_700_000_000, 1_700_000_000);
    // The new file brings its own inode and change time, and thus another tag.
    renameSync(`${page}.new`, page);
  };
  const ask = async (tag = '') => {
    const headers = { host: 'app.localhost', 'if-none-match': tag };
    const [response] = await once(get({ host: '127.0.0.1', port, path: '/updated.html', headers }), 'response');
    return { status: response.statusCode, tag: response.headers.etag, content: await text(response) };
  };
  install('old');
  const { tag } = await ask();
  expect(await ask(tag)).toMatchObject({ status: 304 });

  install('new');
  expect(await ask(tag)).toMatchObject({ status: 200, content: 'new' });
});
