/*
 * Tests the network side of the runtime against local servers: forwarding, cookies, the host's own
 * fetches, permissions, and what stays on disk. One trial browser is shared and started with a
 * proxy, which either answers by itself or tunnels to the server named in `behindProxy`. Most
 * servers echo what they received, so an expected string shows which headers, cookies and body
 * really arrived. Since the tests share partitions and their data, some clear up or restart the
 * trial before they end.
 */
import { randomBytes } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import type { RequestListener } from 'node:http';
import { connect } from 'node:net';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { gzipSync } from 'node:zlib';
import { afterAll, beforeAll, expect, type TestContext, test } from 'vitest';
import { startTrial, type Trial } from '../../testing/trialRuntime';
import { startWebServer, type WebServer } from '../../testing/webServer';
import type { ChromiumSession } from './ChromiumSession';

const LASTING = 'persist:https://a.example';
let trial: Trial;
/** The only way to any name but those of this machine. */
let proxy: WebServer;
/**
 * Read at each CONNECT, whatever host was asked for, so a test must set it before its first secure
 * request through the proxy.
 */
let behindProxy = '';

/**
 * Paths under /to/ redirect to whatever follows: /to//here leads to /here, and /to/ before a full
 * address leads to that address. Otherwise the answer lists method, path, authorization, cookie
 * and body length, where a missing header reads 'undefined'.
 */
const echo: RequestListener = async (request, response) => {
  const { method, url, headers } = request;
  response.setHeader('Access-Control-Allow-Origin', '*');
  if (url?.startsWith('/to/')) response.writeHead(302, { Location: url.slice(4) }).end();
  else response.end(`${method} ${url} ${headers.authorization} ${headers.cookie} ${(await text(request)).length}`);
};

async function serve({ onTestFinished }: TestContext, listener = echo): Promise<string> {
  const { url, close } = await startWebServer(listener);
  onTestFinished(close);
  return url;
}

beforeAll(async () => {
  proxy = await startWebServer((request, response) => response.end(`By proxy: ${request.url}`));
  proxy.server.on('connect', (_, socket) => {
    // The tunnel is confirmed only once the line to the server stands; from then on bytes are
    // passed both ways unread.
    const line = connect(Number(new URL(behindProxy).port), '127.0.0.1', () => {
      socket.write('HTTP/1.1 200 OK\r\n\r\n');
      line.pipe(socket).pipe(line);
    });
    // A socket error without a listener would end the whole test process.
    for (const end of [line, socket]) end.on('error', () => line.destroy());
  });
  trial = await startTrial({ browserSwitches: [`--proxy-server=${proxy.url}`] });
});
afterAll(async () => {
  await trial.end();
  proxy.close();
});

test('forwards the requests that the host names, with body and authorization', async (context) => {
  const server = await serve(context);
  const contents = await trial.freshPage();
  context.onTestFinished(
    contents.session.forwardRequests((path) => (path.startsWith('/api') ? server + path : undefined)),
  );

  const answer = await contents.call(async () => {
    // Three million zero bytes decode to one character each, so the length in the echo is also the
    // number of bytes that arrived.
    const request = { method: 'PUT', headers: { Authorization: 'Basic x' }, body: new Uint8Array(3_000_000) };
    return (await fetch('api/v2/file?name=a', request)).text();
  });

  expect(answer).toBe('PUT /api/v2/file?name=a Basic x undefined 3000000');
  // Forwarding is still on here, yet a top-level document under the same path is not served by it.
  await expect(contents.load(trial.runtime.app.pageUrl('api/page.html'))).rejects.toThrow('net::ERR_');
});

test('a forwarded document in a frame cannot reach the page around it', async (context) => {
  const server = await serve(context, (_, response) =>
    response.setHeader('Content-Type', 'text/html').end('<script>top.document.title = "Taken"</script>'),
  );
  const contents = await trial.freshPage();
  context.onTestFinished(contents.session.forwardRequests((path) => server + path));

  const title = await contents.call(async () => {
    const frame = Object.assign(document.createElement('iframe'), { src: 'api/page' });
    // The listener is attached in the same turn as the frame, so the load event cannot be missed;
    // by then the frame's script has run.
    await new Promise((resolve) => document.body.appendChild(frame).addEventListener('load', resolve));
    return document.title;
  });

  expect(title).toBe('Trial');
});

test('keeps cookies by address, and sends no header of the caller to another origin', async (context) => {
  // The two differ only in port, which makes them different origins but, for cookies, the same
  // host.
  const [server, other] = [await serve(context), await serve(context)];
  const { cookies } = trial.runtime.sessions.default;
  const get = async (url: string) =>
    (await trial.runtime.sessions.default.fetch(url, { headers: { Authorization: 'secret' } })).text();
  await cookies.set({ url: server, name: 'lang', value: 'ru' });
  await cookies.set({ url: 'localhost', name: 'lang', value: 'en' });

  expect(await get(`${server}/to//here`)).toBe('GET /here secret lang=ru 0');
  // Without this the other server would get lang=ru as well, since cookies disregard the port. The
  // cookie of localhost must survive, as the last check shows.
  await cookies.remove(server, 'lang');
  // Both values are 'undefined' for different reasons: the header was held back at the change of
  // origin, the cookie was removed.
  expect(await get(`${server}/to/${other}/there`)).toBe('GET /there undefined undefined 0');
  expect(await cookies.get({ name: 'lang' })).toMatchObject([{ domain: 'localhost', value: 'en' }]);
});

test("no server can have the host fetch the user's own files", async (context) => {
  const server = await serve(context);

  // The redirect points at this test's own file, so it names something that does exist on the
  // disk.
  const answer = trial.runtime.sessions.default.fetch(`${server}/to/${import.meta.url}`);

  await expect(answer).rejects.toThrow('Nothing is fetched by "file:"');
});

test("the host's own requests go by the proxy that the browser goes by", async ({ onTestFinished }) => {
  const secure = await startWebServer((_, response) => response.end('Behind it'), { isSecure: true });
  onTestFinished(secure.close);
  onTestFinished(trial.runtime.app.judgeCertificates(async ({ url }) => url.startsWith('https://files.example/')));
  behindProxy = secure.url;
  const get = async (url: string) => (await trial.runtime.sessions.default.fetch(url)).text();

  // A proxy gets the full address in the request line of a plain request, which is why the path
  // echoed here includes the host.
  expect(await get('http://files.example/report')).toBe('By proxy: http://files.example/report');
  // This one goes through CONNECT, and the judge has to accept the certificate of the server
  // behind it.
  expect(await get('https://files.example/report')).toBe('Behind it');
});

test('a plain server in the own network is reached by its name', async ({ onTestFinished }) => {
  const server = await startWebServer((_, response) => response.end('Inside'));
  onTestFinished(server.close);
  // A browser of its own, without the proxy: the name is resolved to this machine, so the browser
  // connects to the server directly.
  const inside = await startTrial({ browserSwitches: ['--host-resolver-rules=MAP files.example 127.0.0.1'] });
  onTestFinished(inside.end);
  await inside.runtime.windows.create({});

  // Only the host is replaced, the port stays. The server speaks plain HTTP, so the browser's
  // first try by the secure form must fail quickly and fall back.
  const answer = await inside.runtime.sessions.default.fetch(server.url.replace('127.0.0.1', 'files.example'));

  expect(await answer.text()).toBe('Inside');
});

test('a large file comes whole, and one that the server packs comes unpacked', async (context) => {
  const bytes = randomBytes(5_000_000);
  const server = await serve(context, (request, response) => {
    if (request.url === '/packed') response.setHeader('Content-Encoding', 'gzip').end(gzipSync('Figures'));
    else response.end(bytes);
  });
  const get = (path: string) => trial.runtime.sessions.default.fetch(server + path);

  expect(bytes.equals(Buffer.from(await (await get('/large')).arrayBuffer()))).toBe(true);
  const packed = await get('/packed');
  // The length the server gave counted the packed bytes, so it is dropped along with the encoding
  // and reads null.
  expect([packed.headers.get('content-length'), await packed.text()]).toEqual([null, 'Figures']);
});

test('a fetched body fails when its line is cut or its reader gives up, and never passes for a whole one', async (context) => {
  const content = randomBytes(100_000).toString('hex');
  // Each entry breaks a different promise. /tiny announces 10 bytes and sends 4; /sized announces
  // 200,000 and sends 195,000; /unsized sends all its text but never the closing chunk; /packed
  // stops at 50,000 of 150,000 announced bytes.
  const answers: Record<string, [Record<string, string | number>, string | Buffer]> = {
    '/tiny': [{ 'Content-Length': 10 }, 'half'],
    '/sized': [{ 'Content-Length': content.length }, content.slice(5000)],
    '/unsized': [{}, content],
    '/packed': [{ 'Content-Encoding': 'gzip', 'Content-Length': 150_000 }, gzipSync(content).subarray(0, 50_000)],
    '/slow': [{}, content],
  };
  const cut = new Set<string>();
  const server = await serve(context, ({ url = '' }, response) => {
    // The browser asks again by itself for what has broken off, and could be given another file.
    if (cut.has(url)) return response.end('A second answer, longer than the first');
    const [headers, start] = answers[url] ?? [{}, ''];
    response.writeHead(200, headers).write(start);
    // The pause lets the headers and first bytes leave before the line is cut. /slow is never cut
    // or ended, so its body stays open until the reader gives up.
    if (url !== '/slow') setTimeout(() => response.socket?.end(), 50);
    cut.add(url);
  });
  const session = trial.runtime.sessions.default;
  for (const path of ['/tiny', '/sized', '/unsized', '/packed']) {
    const answer = await session.fetch(server + path);
    await expect(answer.text(), path).rejects.toThrow('did not get the whole file');
  }

  const reader = new AbortController();
  const answer = await session.fetch(`${server}/slow`, { signal: reader.signal });
  reader.abort();
  await expect(answer.text()).rejects.toThrow('aborted');
  // The unfinished download must also vanish from the disk, which may take a moment after the
  // abort.
  await expect.poll(() => readdirSync(join((session as ChromiumSession).folder, 'downloads'))).toEqual([]);
});

test('grants camera and microphone to the application alone, and the screen to nobody unasked', async (context) => {
  const contents = await trial.freshPage();
  const server = await serve(context);
  const outside = await trial.visit(server, 'passing');
  const camera = async () => (await navigator.permissions.query({ name: 'camera' })).state;

  expect([await contents.call(camera), await outside.call(camera)]).toEqual(['granted', 'denied']);
  await outside.session.allowMedia(server, { camera: true });
  // Polled, as the page may not see the new permission at once.
  await expect.poll(() => outside.call(camera)).toBe('granted');
  await expect(contents.call(() => navigator.mediaDevices.getDisplayMedia())).rejects.toThrow('Permission denied');
});

test("a cookie without an end date outlasts its partition's last page, and goes with the data", async (context) => {
  const server = await serve(context, (request, response) => {
    // The cookie has no end date, so a browser would normally forget it when it ends. It arrives
    // with the redirect itself, whose target is no page of this server.
    if (request.url === '/sign-in') response.writeHead(303, { 'Set-Cookie': 'who=anna', Location: 'own://done' }).end();
    else void echo(request, response);
  });
  async function visit(path: string): Promise<string | undefined> {
    const view = await trial.runtime.windows.createView({ partition: LASTING });
    // Signing in ends at an address that need not load, so a failure is ignored; the text read
    // afterwards is what counts.
    await view.contents.load(server + path).catch(() => {});
    const answer = await view.contents.call(() => document.body?.textContent);
    view.destroy();
    return answer;
  }
  const session = trial.runtime.sessions.partition(LASTING);

  await visit('/sign-in');
  // Ends the partition's browser, as a minute without pages does.
  await session.clearCache();
  expect(await visit('/')).toContain('who=anna');
  await session.clearData();
  expect(await visit('/')).not.toContain('who=anna');
});

test('clears the cache of a partition that runs for its cookies and has no page', async () => {
  const session = trial.runtime.sessions.partition('persist:idle');
  await session.cookies.get();

  await expect(session.clearCache()).resolves.toBeUndefined();
});

test("nothing that the host has fetched stays in the browser's files, nor where it came from", async (context) => {
  const server = await serve(context, (_, response) => response.end('Salaries '.repeat(200)));
  const session = trial.runtime.sessions.default as ChromiumSession;
  // Gives the default partition a page before the fetch.
  await trial.freshPage();
  await (await session.fetch(`${server}/staff.csv`)).text();
  // The files are read only after the browser has ended, when it no longer holds anything back or
  // changes them.
  await trial.runtime.app.quit();

  const files = readdirSync(session.folder, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile());
  const telling = files.filter(({ path, name }) =>
    /Salaries|staff\.csv/.test(readFileSync(join(path, name), 'latin1')),
  );
  // Stands before the checks, so that a failed one still leaves the shared trial running for the
  // next test.
  await trial.restart();
  // Guards the next check, which would also pass if hardly any files had been found.
  expect(files.length).toBeGreaterThan(20);
  expect(telling.map(({ name }) => name)).toEqual([]);
});

test('storage lasts over a restart, apart for each partition, until it is cleared', async (context) => {
  const server = await serve(context);
  // Returns the old value and leaves a new one, so each round checks the previous round and
  // prepares the next.
  const swap = (value: string) => {
    const before = localStorage.getItem('draft');
    localStorage.setItem('draft', value);
    return before;
  };
  async function visitAll() {
    const found = [await (await trial.freshPage()).call(swap, 'own')];
    for (const partition of [LASTING, 'passing']) {
      found.push(await (await trial.visit(server, partition)).call(swap, partition));
    }
    return found;
  }
  expect(await visitAll()).toEqual([null, null, null]);

  await trial.restart();
  // The partition without the persist: prefix comes back empty, while the other two return what
  // the first round wrote.
  expect(await visitAll()).toEqual(['own', LASTING, null]);

  const sessions = trial.runtime.sessions.all();
  // Clears every partition without a restart, so the last nulls come from the clearing alone.
  await Promise.all(sessions.flatMap((session) => [session.clearCache(), session.clearData()]));
  expect(await visitAll()).toEqual([null, null, null]);
});
