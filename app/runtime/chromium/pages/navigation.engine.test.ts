/*
 * Drives real pages against a small web server and checks what the host learns of their
 * navigation, downloads, failures, console and end. All tests share one trial runtime and one
 * server. Where the host's permission matters, a test first installs `route`, then acts inside the
 * page through `contents.call`, and polls for the outcome, since events may arrive after the call
 * has returned.
 */
import { Readable } from 'node:stream';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Contents, Download, PageConsoleLine } from '../../api';
import { nextEvent } from '../../common/Emitter';
import { deferred } from '../../common/promises';
import { startTrial, type Trial } from '../../testing/trialRuntime';
import { answerWith, startWebServer, type WebServer } from '../../testing/webServer';
import type { ChromiumContents } from './ChromiumContents';

let trial: Trial;
let site: WebServer;
/**
 * Settles when the request for `/silent` has reached the server, which leaves it without an
 * answer.
 */
const silentRequest = deferred();

beforeAll(async () => {
  trial = await startTrial();
  // The path chooses how the server behaves. `/broken` ends the connection without an answer,
  // `/half` announces 99 bytes and breaks off after 11, and a path not listed gives a page that is
  // titled after it and holds the user agent it was asked with.
  site = await startWebServer((request, response) => {
    const { pathname, searchParams } = new URL(request.url ?? '', 'http://site');
    if (pathname === '/redirect') response.writeHead(302, { Location: searchParams.get('to') ?? '' }).end();
    else if (pathname === '/file') response.setHeader('Content-Disposition', 'attachment').end('12345');
    else if (pathname === '/refused') response.writeHead(500, { 'Content-Disposition': 'attachment' }).end('{}');
    else if (pathname === '/broken') response.destroy();
    else if (pathname === '/half')
      response.writeHead(200, { 'Content-Length': 99 }).write('Half a page', () => response.destroy());
    else if (pathname === '/silent') silentRequest.resolve();
    else answerWith(`<title>At ${pathname}</title>${request.headers['user-agent']}`)(request, response);
  });
});
afterAll(() => {
  site.close();
  return trial.end();
});

/**
 * Gives the same answer to every question and returns the list that later questions are added to.
 * The server's address is cut off, so a link to its `/away` reads `navigate /away`, while other
 * addresses stay whole.
 */
function route(contents: Contents, answer: 'allow' | 'cancel'): string[] {
  const asked: string[] = [];
  contents.routeNavigation((url, kind) => {
    asked.push(`${kind} ${url.replace(site.url, '')}`);
    return answer;
  });
  return asked;
}

const openOutside = (path: string) => trial.visit(site.url + path, 'outside');

function follow(contents: Contents, href: string, target = '', download?: string): Promise<void> {
  // `download` is passed only when given: assigned as undefined, it would become the text
  // "undefined" and mark the link as a download.
  return contents.call((link) => document.body.appendChild(Object.assign(document.createElement('a'), link)).click(), {
    href,
    target,
    ...(download && { download }),
  });
}

// The part after `#` reaches the host too, and a target that names no existing frame counts as a
// new window.
test.each([
  ['a link', '/away#part', '', 'navigate /away#part'],
  ['a link into a new window', '/away', '_blank', 'newWindow /away'],
  ['a link into a named window', '/away', 'other', 'newWindow /away'],
  ['a link of another scheme', 'mailto:anna@example.org', '', 'navigate mailto:anna@example.org'],
])('asks the host about %s and stays where it is', async (_, href, target, question) => {
  const contents = await trial.freshPage();
  const asked = route(contents, 'cancel');

  // An application page has an address of its own, against which a bare path would be resolved, so
  // the server's is put before it.
  await follow(contents, href.startsWith('/') ? site.url + href : href, target);

  await expect.poll(() => asked).toEqual([question]);
  expect(await contents.call(() => document.title)).toBe('Trial');
});

test('opens no window for a script, and asks nothing about reloads or moves inside the page', async () => {
  const contents = await trial.freshPage();
  const asked = route(contents, 'cancel');

  expect(await contents.call((url) => open(url), `${site.url}/popup`)).toBeNull();
  // The wait is set up before the click, or the event could pass unheard.
  await Promise.all([nextEvent(contents, 'navigated'), follow(contents, '#chats')]);
  // The timer lets the call return before the reload takes its document away.
  await Promise.all([nextEvent(contents, 'loaded'), contents.call(() => void setTimeout(() => location.reload()))]);

  // The link to `#chats` and the reload have left no entry.
  expect(asked).toEqual(['newWindow /popup']);
  expect(contents.navigation.url).toMatch(/index\.html#chats$/);
});

test('a window of the application never becomes an outside page, but may start a download', async () => {
  const contents = await trial.freshPage();
  const downloads: Download[] = [];
  contents.session.onDownload((download) => downloads.push(download));
  // Even with everything allowed, the title checked at the end has to be that of the application
  // page.
  const asked = route(contents, 'allow');

  await follow(contents, `${site.url}/page`);
  await expect.poll(() => asked).toHaveLength(1);
  // The first attempt has to be over before the second link is followed.
  await expect.poll(() => contents.navigation.isLoading).toBe(false);
  // The server sees only `/file`. What follows the first `#` stays in the browser and is expected
  // again in the address of the download.
  await follow(contents, `${site.url}/file##name.pdf`);

  await expect.poll(() => downloads).toEqual([{ url: `${site.url}/file##name.pdf`, sizeBytes: 5 }]);
  expect(asked).toHaveLength(2);
  expect(await contents.call(() => document.title)).toBe('Trial');
  // The host's own `load` is refused as well, not just a link in the page.
  await expect(contents.load(site.url)).rejects.toThrow('only application pages');
});

test('reports the downloads of an outside page, and asks nothing about a link that is marked as one', async () => {
  const contents = await openOutside('/first');
  const downloads: Download[] = [];
  contents.session.onDownload((download) => downloads.push(download));
  const asked = route(contents, 'allow');

  await follow(contents, '/file##name.pdf');
  // Waits for the first download, so that the order of the two in the list is certain.
  await expect.poll(() => downloads).toHaveLength(1);
  await follow(contents, '/file', '', 'report.pdf');

  await expect
    .poll(() => downloads)
    .toEqual([
      { url: `${site.url}/file##name.pdf`, fileName: 'file.txt', sizeBytes: 5, content: expect.any(Readable) },
      { url: `${site.url}/file`, fileName: 'report.pdf', sizeBytes: 5, content: expect.any(Readable) },
    ]);
  // Only the plain link has led to a question; the one with a `download` attribute is missing
  // here.
  expect(asked).toEqual(['navigate /file##name.pdf']);
});

// Method and target may each stand on the form or on its button, and the two cases cross them.
test.each([
  ['whose button asks for a new window', { method: 'post' }, { formtarget: '_blank' }],
  ['that only its button posts, into a new window', { target: '_blank' }, { formmethod: 'post' }],
])('a form %s keeps its content, and its page when the file is refused', async (_, formLook, buttonLook) => {
  const contents = await openOutside('/first');
  const asked = route(contents, 'allow');

  const submit = (action: string) =>
    contents.call(
      (formLook, buttonLook) => {
        const [form, button] = [document.createElement('form'), document.createElement('button')];
        for (const [name, value] of Object.entries(formLook)) form.setAttribute(name, value);
        for (const [name, value] of Object.entries(buttonLook)) button.setAttribute(name, value);
        form.append(button);
        document.body.append(form);
        button.click();
      },
      { ...formLook, action },
      buttonLook,
    );
  // Waits for the loading to begin. Otherwise the next line could find `isLoading` still false
  // from before and pass too early.
  await Promise.all([nextEvent(contents, 'loading'), submit('/refused')]);
  await expect.poll(() => contents.navigation.isLoading).toBe(false);
  // The answer was an attachment with the status 500, and the page with the form is still there to
  // submit again.
  expect(await contents.call(() => document.title)).toBe('At /first');
  await submit('/answer');

  await expect.poll(() => contents.navigation.title).toBe('At /answer');
  // Asked as `submit` and not as `newWindow`: the shim has turned the foreign target into `_self`,
  // so the content goes along in the same page.
  expect(asked).toEqual(['submit /refused', 'submit /answer']);
});

// The target is the name of a frame elsewhere in the page, which the shim finds by searching from
// the top, so it leaves the target as it is.
test("a frame's form still fills the frame beside it", async () => {
  const contents = await openOutside('/first');
  await contents.call((action) => {
    const addFrame = (name: string) =>
      document.body.appendChild(Object.assign(document.createElement('iframe'), { name }));
    const { contentDocument: menu } = addFrame('menu');
    addFrame('results');
    if (menu) menu.body.innerHTML = `<form method="post" action="${action}" target="results"><button>`;
    menu?.querySelector('button')?.click();
  }, `${site.url}/answer`);

  // The frames are numbered in the order they were added: 0 is the menu, which has no title, and 1
  // the results.
  const titles = () => contents.call(() => [0, 1].map((index) => window[index]?.document.title));
  await expect.poll(titles).toEqual(['', 'At /answer']);
});

test('an outside page has a history that begins with its first address', async () => {
  const { contents } = await trial.runtime.windows.createView({ partition: 'outside' });
  // Set before the load, because the server writes the header it received into the page, where it
  // is compared below.
  contents.setUserAgent('Trial/1');
  await contents.load(`${site.url}/first`);
  await expect
    .poll(() => contents.navigation)
    .toMatchObject({ title: 'At /first', canGoBack: false, isLoading: false });
  expect(await contents.call(() => document.body.textContent)).toBe('Trial/1');
  const asked = route(contents, 'allow');

  await follow(contents, '/redirect?to=/second');
  await expect
    .poll(() => contents.navigation)
    .toMatchObject({ title: 'At /second', canGoBack: true, isLoading: false });
  contents.back();

  await expect
    .poll(() => contents.navigation)
    .toMatchObject({ title: 'At /first', canGoBack: false, canGoForward: true });
  // A redirected link asks twice, once for its own address and once for the one it leads to. Going
  // back has asked nothing.
  expect(asked).toEqual(['navigate /redirect?to=/second', 'redirect /second']);
});

test('shows the host a redirect to another scheme, and then stops loading', async () => {
  const contents = await openOutside('/first');
  const asked = route(contents, 'allow');

  // The host began this load itself, so the list below holds no `navigate`, only the redirect.
  await expect(contents.load(`${site.url}/redirect?to=trial://signed-in`)).rejects.toThrow('ABORTED');

  expect(asked).toEqual(['redirect trial://signed-in']);
  // The abandoned load leaves the address of the page that is still shown.
  expect(contents.navigation).toMatchObject({ url: `${site.url}/first`, isLoading: false });
});

test('a load that fails says why, once, and the window never counts as ready', async () => {
  const window = await trial.runtime.windows.create();
  // One function hears all three events, so the single call expected below also proves that
  // neither `readyToShow` nor `loaded` came, and that the failure was told once.
  const heard = vi.fn();
  window.on('readyToShow', heard);
  window.contents.on('loaded', heard);
  window.contents.on('failed', ({ code }) => heard(code));

  await expect(window.contents.load(trial.runtime.app.pageUrl('missing.html'))).rejects.toThrow('net::ERR_');
  // Lets a frame go by, in which a late event would still be counted.
  await window.contents.call(() => new Promise(requestAnimationFrame));

  expect(heard.mock.calls).toEqual([['net::ERR_HTTP_RESPONSE_CODE_FAILURE']]);
});

test('tells of a failed load that the page began, and ends a load whose page is closed', async () => {
  const contents = await openOutside('/first');
  await Promise.all([nextEvent(contents, 'failed'), follow(contents, '/broken')]);

  const loading = contents.load(`${site.url}/silent`);
  // Only now is the load certain to be under way; closing the page earlier would test something
  // else.
  await silentRequest.promise;
  contents.destroy();

  await expect(loading).rejects.toThrow('closed');
});

test('passes on what a page writes to its console, and that it crashed', async () => {
  const lines: Omit<PageConsoleLine, 'from'>[] = [];
  const { contents } = await trial.open();
  // The event belongs to the whole application, so the lines of other pages are sorted out by
  // `from`.
  trial.runtime.app.on('pageConsole', ({ from, ...line }) => from === contents && lines.push(line));

  await contents.call(() => {
    console.warn('Slow', 3, { chat: 'a' }, [1]);
    // Raises an uncaught error without ending the call, and it is expected as a line of level
    // `error`.
    reportError(new Error('Broken view'));
  });
  await expect
    .poll(() => lines)
    .toEqual([
      { level: 'warn', text: 'Slow 3 { chat: a } [1]' },
      { level: 'error', text: expect.stringContaining('Broken view') },
    ]);

  // A command of the browser's debugging protocol that makes the page's process crash.
  contents.link.tell('Page.crash');
  await expect.poll(() => trial.troubles).toEqual([expect.stringContaining('index.html crashed')]);
});

test('a debug link hears the network of its page until it is detached', async () => {
  const contents = await trial.freshPage();
  const debug = await contents.debug();
  const methods: string[] = [];
  debug.on('event', (method) => methods.push(method));
  // Without this command the browser reports no network events to the link.
  await debug.send('Network.enable');

  await contents.call(async () => void (await fetch('index.html')));
  await expect.poll(() => methods).toContain('Network.responseReceived');
  await debug.detach();

  expect(debug.isAttached).toBe(false);
  // Detaching ends the debug link alone; the page still answers calls.
  expect(await contents.call(() => document.title)).toBe('Trial');
});

test('a page without a screen has the size of its window, also when that changes', async () => {
  const sizes = [
    { width: 370, height: 350 },
    { width: 1024, height: 768 },
    { width: 600, height: 120 },
  ];
  const window = await trial.open('index.html', { bounds: sizes[0] });
  // Measured inside the page, so a size that only the window knows about would not pass.
  const look = () =>
    window.contents.call(() => ({ width: innerWidth, height: innerHeight, isHidden: document.hidden }));
  for (const size of sizes) {
    window.setBounds(size);
    window.show();
    await expect.poll(look).toEqual({ ...size, isHidden: false });
    window.hide();
    await expect.poll(look).toMatchObject({ isHidden: true });
    // Shown a second time to see that the size has outlasted the hiding.
    window.show();
    await expect.poll(look).toEqual({ ...size, isHidden: false });
  }
});

test('a window that goes while its page comes leaves nothing behind', async () => {
  const { runtime } = trial;
  // Closes the contents at the moment the given event arrives, in the midst of the load, and
  // returns them so that their link can be watched.
  const leave = async (event: 'navigated' | 'parsed' | 'title') => {
    const { contents } = await runtime.windows.create();
    const arrival = nextEvent(contents, event);
    const loading = contents.load(runtime.app.pageUrl('index.html'));
    // The load may fail because its page goes. Unhandled, that rejection would fail the run.
    loading.catch(() => {});
    await arrival;
    contents.destroy();
    return contents as ChromiumContents;
  };
  const left: ChromiumContents[] = [];
  // Four rounds of three stages, the three at the same time, make twelve contents whose links all
  // have to close.
  for (let round = 0; round < 4; round++) {
    left.push(...(await Promise.all((['navigated', 'parsed', 'title'] as const).map(leave))));
  }
  await expect.poll(() => left.filter(({ link }) => !link.isClosed).length, { timeout: 20_000 }).toBe(0);
});

test('a page that hangs is ended and loaded again, or closed', async () => {
  const contents = await openOutside('/first');
  const hasCrashed = vi.fn();
  contents.on('crashed', hasCrashed);
  // The endless loop starts from a timer, so the call itself is answered first and `await hang()`
  // returns.
  const hang = () =>
    contents.call(() => {
      setTimeout(() => {
        for (;;);
      });
    });
  await hang();
  contents.reload();
  await nextEvent(contents, 'hung');
  await nextEvent(contents, 'loaded');
  // The page was ended by intention, so the host hears `hung` and then `loaded`, but no `crashed`.
  expect([await contents.call(() => document.title), hasCrashed.mock.calls]).toEqual(['At /first', []]);

  await hang();
  contents.destroy();
  // Sooner than a page that is only busy would be given up.
  await expect.poll(() => (contents as ChromiumContents).link.isClosed, { timeout: 9000 }).toBe(true);
});

test('a document that breaks off counts as failed, though the browser shows a part of it', async () => {
  const contents = await openOutside('/first');
  const partial: string[] = [];
  // Collects only the failures marked as partial, by address.
  contents.on('failed', ({ url, isPartial }) => isPartial && partial.push(url));
  // The different queries tell the two loads apart, so that each has to be reported once and in
  // order.
  const addresses = [1, 2].map((round) => `${site.url}/half?${round}`);
  // `load` resolves even though the document breaks off; the failure is told by the event alone.
  for (const address of addresses) await contents.load(address);
  await expect.poll(() => partial).toEqual(addresses);
  // The half document stays as the current page, with its own address, and does not count as
  // loading any more.
  expect(contents.navigation).toMatchObject({ url: addresses[1], isLoading: false });
});
