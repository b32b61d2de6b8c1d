/*
 * Drives the embedded services through a whole host: a test chooses a service, lets its page load,
 * fail or hang, and compares which views then lie over the messenger. The list of shown views runs
 * from the bottom to the top, so a loader named before a service lies under it. Living views are
 * counted apart, because a view that has been detached still keeps its page. Held loads let a test
 * place another choice, a sign-out or a hidden window between the start of a page and its arrival.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { createDeferred, type Deferred } from '../../../shared/createDeferred';
import { LANGUAGES } from '../../../shared/records';
import { TYPES } from '../../shell/container';
import { settle, type TestHost } from '../../testing/startHost';
import { MODULES, startWithSuite } from '../../testing/startWithSuite';

const { Ombra, Pintel } = MODULES;
/**
 * Takes the way of a real sign-out: the page reports its session store, and the mediator shuts the
 * services down only on an explicit false.
 */
const signOut = ({ page }: TestHost) =>
  page.send('STORE_STATE_CHANGED', { storeName: 'session', state: { isAuthorized: false } });

/**
 * The address must match exactly; other pages load without a wait. A second call replaces the
 * hook, but a load that has already begun still waits for its own promise.
 */
function holdLoadOf(host: TestHost, address: string) {
  const load = createDeferred();
  host.runtime.loadPage = (url) => (url === address ? load : undefined);
  return load;
}

test('a service shows over the loader, and is not loaded again when it comes back', async () => {
  const { host, choose, shown, livingViews } = await startWithSuite();
  const loadPage = vi.spyOn(host.runtime, 'loadPage');
  await choose('Ombra');
  await choose('Pintel');
  // Ombra stays attached at the bottom, since a switch between two services detaches neither. The
  // loader came over it while Pintel was loading.
  expect(shown()).toEqual([Ombra, 'loader', Pintel]);

  host.main.hide();
  await choose('Cordo');
  // The messenger is uncovered by detaching, so both services live on while the loader is
  // destroyed: two views. The user's choice also brings the hidden window back.
  expect([shown(), livingViews().length, host.main.state.isVisible]).toEqual([[], 2, true]);

  // Not awaited on purpose: the finished page has to be attached in the same turn, before a new
  // loader is made and slid under it.
  const switching = choose('Ombra');
  expect(shown()).toEqual([Ombra]);
  await switching;
  expect(shown()).toEqual(['loader', Ombra]);
  expect(loadPage.mock.calls.filter(([url]) => url === Ombra)).toHaveLength(1);

  // An address given with the choice is loaded into the view that exists, so the entry changes but
  // no second one appears.
  await choose('Ombra', `${Ombra}/7`);
  expect(shown()).toEqual(['loader', `${Ombra}/7`]);
});

// The width is 900 - 48 = 852 on both platforms; the height is 700 - 30 = 670 on Linux and 700 -
// 28 = 672 on macOS. The three places belong to Ombra, the loader and Pintel.
test.for([
  { platform: 'linux', y: 30 },
  { platform: 'darwin', y: 28 },
] as const)('on $platform every view follows the window, the covered ones too', async ({ platform, y }) => {
  const { host, choose } = await startWithSuite({ platform });
  await choose('Ombra');
  await choose('Pintel');
  host.main.setBounds({ width: 900, height: 700 });
  const place = { x: 48, y, width: 852, height: 700 - y };
  await expect.poll(() => host.main.views.map(({ bounds }) => bounds)).toEqual([place, place, place]);
});

test.for([
  ['Cordo', []],
  ['Pintel', ['loader', Pintel]],
] as const)('a view that gets ready late does not cover %s', async ([later, expected]) => {
  const { host, choose, shown } = await startWithSuite();
  const load = holdLoadOf(host, Ombra);
  await choose('Ombra');
  expect(shown()).toEqual(['loader']);
  await choose(later);
  load.resolve();
  // The gate resolves when the late view has its first document, so the check cannot pass merely
  // because Ombra has not arrived yet.
  await host.container.get(TYPES.SuperAppService).getServiceGate('Ombra');
  expect(shown()).toEqual(expected);
});

test('chosen again while it loads, a service keeps its one view and goes to the later address', async () => {
  const { host, choose, shown, livingViews } = await startWithSuite();
  const load = holdLoadOf(host, Ombra);
  // The first choice registers the service before it waits for the settings, so the second finds
  // it there and opens no other view.
  await Promise.all([choose('Ombra'), choose('Ombra')]);
  await choose('Cordo');
  // No document has come yet, so the address is only remembered and loaded once the first one is
  // there. The two living views are Ombra and the loader.
  await choose('Ombra', `${Ombra}/7`);
  load.resolve();
  await settle();
  expect([shown(), livingViews().length]).toEqual([['loader', `${Ombra}/7`], 2]);
});

// Each step is one turn of the microtask queue, so the sign-out falls between different awaits of
// the opening. A view made after it finds its service gone from the map and is destroyed at once.
// Pintel is opened first so that an idle view has to go too.
test.for([0, 2, 4, 6, 100])('a sign-out %i steps after a choice leaves no view, and the next is new', async (steps) => {
  const { host, choose, shown, livingViews } = await startWithSuite();
  await choose('Pintel');
  await choose('Cordo');
  const load = holdLoadOf(host, Ombra);
  void choose('Ombra');
  for (let step = 0; step < steps; step++) await undefined;
  signOut(host);
  load.resolve();
  await settle();
  expect(livingViews()).toEqual([]);

  await choose('Ombra');
  expect(shown()).toEqual(['loader', Ombra]);
});

test('a service that the suite does not have leads back to the messenger', async () => {
  const { host, strip, choose, livingViews } = await startWithSuite();
  await choose('Mail');
  // The lookup fails before a loader is made, so no view is left. The strip is back at Cordo
  // because the return goes through the page's store.
  expect([strip.activeService.name, livingViews()]).toEqual(['Cordo', []]);
  expect(host.log()).toContain('setActiveService: Error: The suite has no module "Mail"');
});

/** What the loader was last told since the last look. */
function toldToLoader(host: TestHost): unknown {
  // Only the loader has a bridge here. A loader is made anew after each visit to the messenger, so
  // the last one counts.
  const loader = host.runtime.views.findLast(({ contents }) => contents.bridge);
  // Taking the calls out makes the next look see only newer ones. The result is a boolean for the
  // spinner, a text for the offer to retry, or undefined when nothing was said.
  return loader?.contents.calls.splice(0).at(-1)?.args[0];
}

test.for(['failed', 'crashed'])('a service that has %s says so, and is tried again when it is chosen', async (end) => {
  const { host, strip, choose, shown } = await startWithSuite({ settings: { APP_LANGUAGE: LANGUAGES[1] } });
  await choose('Ombra');
  const page = host.runtime.views.find(({ contents }) => !contents.bridge)?.contents;
  host.main.hide();
  if (end === 'crashed') {
    page?.emit('crashed');
  } else {
    host.runtime.loadPage = (url) => (url === Ombra ? Promise.reject(new Error('refused')) : undefined);
    // A reload hands no result to the service; its failure arrives as an event of the page.
    host.container.get(TYPES.SuperAppService).invokeServiceReload('Ombra');
  }
  await settle();
  expect([strip.activeService.name, shown(), toldToLoader(host)]).toEqual([
    'Ombra',
    ['loader'],
    '“Ombra” is not available right now.',
  ]);
  // A failure is no choice of the user, so it changes what lies in the window without bringing the
  // window up.
  expect(host.main.state.isVisible).toBe(false);

  host.runtime.loadPage = () => {};
  await choose('Ombra');
  expect([shown(), host.main.state.isVisible]).toEqual([['loader', Ombra], true]);
});

// With no first document there is nothing to wait for: an address that was merely remembered would
// never be loaded, so a failed service loads it directly.
test('a link leads into a service whose first page has failed', async () => {
  const { host, choose, shown } = await startWithSuite();
  host.runtime.loadPage = (url) => (url === Ombra ? Promise.reject(new Error('refused')) : undefined);
  await choose('Ombra');
  await settle();
  expect(shown()).toEqual(['loader']);
  await choose('Ombra', `${Ombra}/7`);
  expect(shown()).toEqual(['loader', `${Ombra}/7`]);
});

test('the loader turns its spinner only while no service covers it', async () => {
  const { host, choose } = await startWithSuite();
  await choose('Ombra');
  // False means that the spinner rests, as Ombra covers the loader.
  expect(toldToLoader(host)).toBe(false);
  const load = holdLoadOf(host, Pintel);
  await choose('Pintel');
  expect(toldToLoader(host)).toBe(true);
  load.resolve();
  await settle();
  expect(toldToLoader(host)).toBe(false);
});

test('a loader is shown and told to rest only once its own page is there, however soon it follows another', async () => {
  const { host, choose, shown } = await startWithSuite();
  const loads: Deferred<void>[] = [];
  await choose('Ombra');
  await choose('Cordo');
  // Gives every loader page a promise of its own: push returns the new length, so one less is the
  // index of the entry just added.
  host.runtime.loadPage = (url) =>
    url.includes('super-app-loading') ? loads[loads.push(createDeferred()) - 1] : undefined;
  await choose('Ombra');
  await choose('Cordo');
  await choose('Ombra');
  expect([loads.length, shown()]).toEqual([2, [Ombra]]);

  loads[0]?.resolve();
  await settle();
  // The first loader was removed by the visit to Cordo. Its late page must neither attach the
  // second loader nor give it orders, as that one's page is still empty.
  expect([shown(), toldToLoader(host)]).toEqual([[Ombra], undefined]);
  loads[1]?.resolve();
  await settle();
  expect([shown(), toldToLoader(host)]).toEqual([['loader', Ombra], false]);
});

test('a service that comes late leaves a window alone that was put away meanwhile', async () => {
  const { host, choose, shown } = await startWithSuite();
  const load = holdLoadOf(host, Ombra);
  await choose('Ombra');
  host.main.hide();
  load.resolve();
  await settle();
  expect([shown(), host.main.state.isVisible]).toEqual([['loader', Ombra], false]);
});

test('a reload of the messenger uncovers it, also without its strip', async () => {
  const { host, choose, shown, livingViews } = await startWithSuite();
  await choose('Ombra');
  host.main.hide();
  host.main.contents.reload();
  await settle();
  // The one living view is Ombra, detached but not ended. The reload itself uncovers the
  // messenger, without waiting for the strip to report a choice.
  expect([shown(), livingViews().length, host.main.state.isVisible]).toEqual([[], 1, false]);
});

test('a page in use stays when the rest of it does not come', async () => {
  const { host, choose, shown } = await startWithSuite();
  await choose('Ombra');
  const page = host.runtime.views.find(({ contents }) => !contents.bridge)?.contents;
  // A partial failure is ignored only while the page is shown; during the first load it would
  // count as a failure.
  page?.emit('failed', { url: Ombra, code: '', description: '', isPartial: true });
  await settle();
  expect(shown()).toEqual(['loader', Ombra]);
});

test('a service that gives no answer says so after a while, and shows when it comes after all', async () => {
  // Faked before the host starts, so that the service's timer is under control. Promises keep
  // running by themselves.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const { host, choose, shown } = await startWithSuite();
  const load = holdLoadOf(host, Ombra);
  await choose('Ombra');
  await vi.advanceTimersByTimeAsync(19_000);
  expect(toldToLoader(host)).toBeUndefined();
  // 19,000 + 1,000 reaches the limit of 20,000 ms exactly, and the loader then names the service.
  await vi.advanceTimersByTimeAsync(1000);
  expect(toldToLoader(host)).toContain('Ombra');
  load.resolve();
  await settle();
  expect(shown()).toEqual(['loader', Ombra]);
});

test('a late failure leaves a later choice alone', async () => {
  const { host, strip, choose, shown } = await startWithSuite();
  const load = holdLoadOf(host, Ombra);
  await choose('Ombra');
  await choose('Pintel');
  load.reject(new Error('refused'));
  await settle();
  // The failure is recorded for Ombra, but the window is laid out anew only for the service chosen
  // last.
  expect([strip.activeService.name, shown()]).toEqual(['Pintel', ['loader', Pintel]]);
});

test('a service that closes itself gives way to the messenger, and opens anew', async () => {
  const { host, strip, choose, shown } = await startWithSuite();
  await choose('Ombra');
  host.runtime.views.find(({ contents }) => !contents.bridge)?.destroy();
  await settle();
  expect([strip.activeService.name, shown()]).toEqual(['Cordo', []]);

  // The service has left the map, while its closed view is still listed among the active ones;
  // that is where the warning comes from.
  host.container.get(TYPES.SuperAppService).invokeServiceReload('Ombra');
  expect(host.log()).toContain('Attempted to reload destroyed service: Ombra');
  await choose('Ombra');
  expect(shown()).toEqual(['loader', Ombra]);
});

test.for(['nerlo-cordo://link?url=https://chat.example#join/abc', 'nerlo-cordo://broken'])(
  'a service does not cover what the messenger answers to %s',
  async (link) => {
    const { host, strip, choose, shown, livingViews } = await startWithSuite();
    await choose('Ombra');
    host.container.get(TYPES.DeeplinkController).handleDeepLink(host.main, link);
    await settle();
    // Ombra is only detached, so it remains as the one living view.
    expect([strip.activeService.name, shown(), livingViews().length]).toEqual(['Cordo', [], 1]);
  },
);
