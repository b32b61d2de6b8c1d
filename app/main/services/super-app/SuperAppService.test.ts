import { expect, test, vi } from 'vitest';
import { createDeferred } from '../../../shared/createDeferred';
import { TYPES } from '../../shell/container';
import { settle, type TestHost } from '../../testing/startHost';
import { MODULES, startWithSuite } from '../../testing/startWithSuite';

const { Ombra, Pintel } = MODULES;
const signOut = ({ page }: TestHost) =>
  page.send('STORE_STATE_CHANGED', { storeName: 'session', state: { isAuthorized: false } });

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
  expect(shown()).toEqual([Ombra, 'loader', Pintel]);

  host.main.hide();
  await choose('Cordo');
  expect([shown(), livingViews().length, host.main.state.isVisible]).toEqual([[], 2, true]);

  const switching = choose('Ombra');
  expect(shown()).toEqual([Ombra]);
  await switching;
  expect(shown()).toEqual(['loader', Ombra]);
  expect(loadPage.mock.calls.filter(([url]) => url === Ombra)).toHaveLength(1);

  await choose('Ombra', `${Ombra}/7`);
  expect(shown()).toEqual(['loader', `${Ombra}/7`]);
});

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
  await host.container.get(TYPES.SuperAppService).getServiceGate('Ombra');
  expect(shown()).toEqual(expected);
});

test('chosen again while it loads, a service keeps its one view and goes to the later address', async () => {
  const { host, choose, shown, livingViews } = await startWithSuite();
  const load = holdLoadOf(host, Ombra);
  await Promise.all([choose('Ombra'), choose('Ombra')]);
  await choose('Cordo');
  await choose('Ombra', `${Ombra}/7`);
  load.resolve();
  await settle();
  expect([shown(), livingViews().length]).toEqual([['loader', `${Ombra}/7`], 2]);
});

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

test.for([
  ['Ombra', 'Failed to set active Ombra super app service, url loading failed: refused'],
  ['Mail', 'setActiveService: Error: The suite has no module "Mail"'],
] as const)('%s cannot be opened: the page is back at the messenger', async ([name, logged]) => {
  const { host, strip, choose, livingViews } = await startWithSuite();
  host.runtime.loadPage = (url) => (url === Ombra ? Promise.reject(new Error('refused')) : undefined);
  await choose(name);
  expect([strip.activeService.name, livingViews()]).toEqual(['Cordo', []]);
  expect(host.log()).toContain(logged);
});

test('a late failure leaves a later choice alone', async () => {
  const { host, strip, choose, shown } = await startWithSuite();
  const load = holdLoadOf(host, Ombra);
  await choose('Ombra');
  await choose('Pintel');
  load.reject(new Error('refused'));
  await settle();
  expect([strip.activeService.name, shown()]).toEqual(['Pintel', ['loader', Pintel]]);
});

test.for(['destroyed', 'crashed'])('a service that is %s gives way to the messenger, and opens anew', async (end) => {
  const { host, strip, choose, shown } = await startWithSuite();
  await choose('Ombra');
  const service = host.runtime.views.find(({ contents }) => !contents.bridge);
  if (end === 'crashed') service?.contents.emit('crashed');
  else service?.destroy();
  await settle();
  expect([strip.activeService.name, shown()]).toEqual(['Cordo', []]);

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
    expect([strip.activeService.name, shown(), livingViews().length]).toEqual(['Cordo', [], 1]);
  },
);
