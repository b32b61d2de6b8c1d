/*
 * Runs a store proxy against a started test host, with the test playing the page by hand. Reading
 * a field or calling a method on the proxy puts a request into what the host has sent; the test
 * finds it there by position and sends back a response that carries its id. Each test starts a
 * host of its own, and real timers return after each, since one test replaces the clock.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { type StoreRequest, Window } from '../../../shared/records';
import type { StoreInitializer } from '../../../shared/stores';
import { sentTo, startHost } from '../../testing/startHost';
import { TYPES } from '../container';
import { StoreProxyMediator } from '.';

interface Session {
  isAuthorized: boolean;
  setIsAuthorized(isAuthorized: boolean): void;
}

const session: StoreInitializer<Session> = (set) => ({
  isAuthorized: false,
  setIsAuthorized: (isAuthorized) => set({ isAuthorized }),
});

class SessionMediator extends StoreProxyMediator {}

async function start(windowTokens?: Window[]) {
  const host = await startHost();
  const mediator = new SessionMediator(host.container.get(TYPES.Logger));
  const requests = () => sentTo(host.main, 'STORE_PROXY_REQUEST').flat() as StoreRequest[];
  // Positions count in sending order, so a test can answer the second request before the first.
  const answer = (position: number, response: object) =>
    host.page.send('STORE_PROXY_RESPONSE', { requestId: requests()[position]?.requestId, ...response });
  return { host, mediator, requests, answer, proxy: mediator.registerStoreListener(session, 'session', windowTokens) };
}

afterEach(() => vi.useRealTimers());

test('overlapping requests each get their own answer or failure, in any order', async () => {
  const { proxy, requests, answer } = await start();
  // Reading the field already sends a request, so both are under way before either is answered.
  const outcomes = Promise.allSettled([proxy.isAuthorized, proxy.setIsAuthorized(false)]);
  expect(requests()).toMatchObject([
    { storeName: 'session', type: 'get', property: 'isAuthorized' },
    { storeName: 'session', type: 'set', property: 'setIsAuthorized', args: [false] },
  ]);

  answer(1, { error: 'Not today' });
  answer(0, { result: true });
  // A second answer to the same request changes nothing: the outcome below stays `true`.
  answer(0, { result: false });

  expect(await outcomes).toEqual([
    { status: 'fulfilled', value: true },
    { status: 'rejected', reason: new Error('Not today') },
  ]);
});

test('there is one proxy for a name, and other names than its members yield nothing', async () => {
  const { mediator, proxy, requests } = await start();
  expect(mediator.registerStoreListener(() => ({}), 'session') === proxy).toBe(true);
  // A callable `then` would make `await` take the proxy itself for a promise.
  expect(['then', 'constructor'].map((name) => Reflect.get(proxy, name))).toEqual([undefined, undefined]);
  expect(requests()).toEqual([]);
});

test('a request fails at once without a live window', async () => {
  const { proxy } = await start([Window.MediaTroubleshooting]);
  await expect(proxy.isAuthorized).rejects.toThrow('No window is open');
});

test('a request to a silent page fails after the limit', async () => {
  const { proxy } = await start();
  // Only now, so that the host starts on the real clock.
  vi.useFakeTimers();
  // Attached before the clock moves, so the rejection finds a handler when it comes. The 10
  // seconds below must cover the configured limit.
  const failure = expect(proxy.isAuthorized).rejects.toThrow('No page answered session.isAuthorized in time');
  await vi.advanceTimersByTimeAsync(10_000);
  await failure;
});

test('a listener hears the states of its own store only', async () => {
  const { host, mediator } = await start();
  const listener = vi.fn();
  mediator.initializeStoreListener('session', listener);
  host.page.send('STORE_STATE_CHANGED', { storeName: 'superAppStore', state: { activeService: null } });
  host.page.send('STORE_STATE_CHANGED', { storeName: 'session', state: { isAuthorized: false } });
  expect(listener.mock.calls).toEqual([[{ isAuthorized: false }]]);
});
