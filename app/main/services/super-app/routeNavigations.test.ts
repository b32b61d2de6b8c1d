/*
 * Checks where an address ends up when a page of the messenger or of a module asks for it. Each
 * case starts a host of its own, lets a page request the address, waits for the routing to finish
 * and then looks at the possible destinations. The page's request is refused even when its own
 * module is the destination, because the router carries the address there itself. Forms are the
 * exception: they may go through in place.
 */
import { expect, test, vi } from 'vitest';
import { TYPES } from '../../shell/container';
import { sentTo, settle } from '../../testing/startHost';
import { startWithSuite } from '../../testing/startWithSuite';

const SERVER = 'https://im.example';

/**
 * The download is replaced by a stub that only counts, so no file is fetched.
 */
async function start() {
  const suite = await startWithSuite({ settings: { APP_SERVER_ADDRESS: SERVER } });
  const { host, strip } = suite;
  const download = vi.spyOn(host.container.get(TYPES.DownloadService), 'downloadSingle').mockResolvedValue();
  /** Every place that the address has reached. */
  function placesOf(url: string): string[] {
    // The main window is left out, as its views are the modules and not documents.
    const documents = host.runtime.windows.all().flatMap((window) => (window === host.main ? [] : window.views));
    // Downloads and deep links are counted whatever their address, which is enough because a test
    // routes a single one.
    return [
      host.runtime.desktop.opened.includes(url) && 'system',
      documents.some(({ contents }) => contents.navigation.url === url) && 'document window',
      strip.activeService.url === url && strip.activeService.name,
      download.mock.calls.length > 0 && 'download',
      sentTo(host.main, 'deeplink-join-by-link').length > 0 && 'deep link',
    ].filter((place) => place !== false);
  }
  return { ...suite, placesOf };
}

// The near misses matter most: "#12" opens a document window while "#12a" and "#" stay with the
// module, and im.example.org is not the server im.example. The same file link is a download from
// the messenger but goes to the system from Ombra. A row without a place expects the address to
// arrive nowhere.
test.for<[from: string, url: string, place?: string]>([
  ['Cordo', 'https://news.example/doc.html#7', 'system'],
  ['Cordo', 'https://cordo.example/chats', 'system'],
  ['Cordo', 'https://cordo.example/#12', 'document window'],
  ['Cordo', 'https://ombra.example/shared', 'Ombra'],
  ['Cordo', 'https://ombra.example/mydoc.html#12a', 'Ombra'],
  ['Cordo', 'https://ombra.example/#', 'Ombra'],
  ['Ombra', 'https://ombra.example/shared', 'Ombra'],
  ['Ombra', 'https://pintel.example/#12', 'document window'],
  ['Pintel', 'https://pintel.example/#12', 'Pintel'],
  ['Pintel', 'https://ombra.example/a/doc.html/?id=1', 'document window'],
  ['Cordo', `${SERVER}/api/v2/file/1##isfile##report.pdf`, 'download'],
  ['Cordo', 'http://app.localhost/api/v2/file/1##isfile##report.pdf', 'download'],
  ['Cordo', 'https://im.example.org/file##isfile##report.pdf', 'system'],
  ['Ombra', `${SERVER}/api/v2/file/1##isfile##report.pdf`, 'system'],
  ['Cordo', 'mailto:anna@im.example', 'system'],
  ['Cordo', 'ftp://files.example/a', 'system'],
  ['Ombra', 'nerlo-cordo://link?url=https://im.example#join/a', 'deep link'],
  ['Ombra', 'file:///etc/passwd'],
  ['Ombra', 'smb://files.example/a.exe'],
  ['Cordo', 'http://app.localhost/api/page.html'],
])('from %s, %s goes to: %s', async ([from, url, place]) => {
  const { host, choose, placesOf } = await start();
  await choose(from);
  // The topmost view is the chosen module. With Cordo there is no view, so the messenger's own
  // page asks.
  const page = host.main.views.at(-1)?.contents ?? host.main.contents;

  expect(page.allows(url, 'navigate')).toBe(false);
  await settle();
  // Comparing the whole list also catches an address that reaches two places at once.
  expect(placesOf(url)).toEqual(place ? [place] : []);
});

test('a form stays with the module that sends it to its own server', async () => {
  const { host, choose } = await start();
  await choose('Ombra');
  const module = host.main.views.at(-1);
  expect(module?.contents.allows('https://ombra.example/export', 'submit')).toBe(true);
  expect(module?.contents.allows('https://news.example/', 'submit')).toBe(false);
  // The messenger's page may not send a form even to its own address.
  expect(host.main.contents.allows('http://app.localhost/pages/index.html', 'submit')).toBe(false);

  // A redirect has led to a sign-in elsewhere, which ends with a form for the module.
  await module?.contents.load('https://login.example/');
  // Both count as own here: the host that the page is on now, and the module's address from the
  // suite.
  expect(module?.contents.allows('https://login.example/password', 'submit')).toBe(true);
  expect(module?.contents.allows('https://ombra.example/signed-in', 'submit')).toBe(true);
});

test('a view keeps the pages of its own module also when the suite no longer lists it', async () => {
  const { host, strip, choose, shown } = await start();
  await choose('Ombra');
  // Emptied after the view has opened. The view was given its module's address when its first
  // document came, so it still knows its own pages.
  strip.modules = {};
  host.main.views.at(-1)?.contents.allows('https://ombra.example/shared', 'newWindow');
  await settle();
  expect([shown().at(-1), host.runtime.desktop.opened]).toEqual(['https://ombra.example/shared', []]);
});

test('an address goes to the system when a module has no valid one', async () => {
  const { host, strip, placesOf } = await start();
  // The broken entry comes first, so it is met before the valid one for Ombra. Its error ends the
  // search, and the address falls to the system although a module would have matched.
  strip.modules = { Mail: 'mail', ...strip.modules };
  host.main.contents.allows('https://ombra.example/', 'newWindow');
  await settle();
  expect(placesOf('https://ombra.example/')).toEqual(['system']);
  expect(host.log()).toContain('Failed while trying to handle url: SuperAppNavigationError: Invalid URL');
});
