import { expect, onTestFinished, test, vi } from 'vitest';
import { createDeferred } from '../../../shared/createDeferred';
import { TYPES } from '../../shell/container';
import { sentTo, startHost } from '../../testing/startHost';

const RESULT = 'nerlo-cordo://redirect?access_token=a';

async function openSignIn() {
  const host = await startHost();
  const load = createDeferred();
  host.runtime.loadPage = (url) => (url.startsWith('https:') ? load : undefined);
  const { parent } = await host.container
    .get(TYPES.WindowManagementService)
    .createExternalWindow('sign-in-by-nerlo', { url: 'https://id.example/' });
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const page = host.runtime.views[0]?.contents;
  return {
    host,
    parent,
    redirect: (url: string) => page?.allows(url, 'redirect'),
    stopLoading: () => load.reject(new Error('net::ERR_ABORTED')),
    results: () => sentTo(host.main, 'deeplink-redirect'),
  };
}

test('the result reaches the messenger once, 1.5 s after loading has stopped, and the window closes', async () => {
  const { host, parent, redirect, stopLoading, results } = await openSignIn();
  expect([redirect('https://id.example/next'), redirect(RESULT), redirect(RESULT)]).toEqual([true, false, false]);
  await vi.advanceTimersByTimeAsync(5000);
  stopLoading();
  await vi.advanceTimersByTimeAsync(1499);
  expect([results(), parent.state.isClosed]).toEqual([[], false]);

  await vi.advanceTimersByTimeAsync(1);
  expect([results(), parent.state.isClosed]).toEqual([[[{ data: '?access_token=a' }]], true]);
  expect(host.log()).not.toContain('Failed to load external URL');
});

test.for([
  { when: 'before loading has stopped', hasStopped: false, count: 0 },
  { when: 'during the wait', hasStopped: true, count: 1 },
])('a window closed $when hands over $count results', async ({ hasStopped, count }) => {
  const { parent, redirect, stopLoading, results } = await openSignIn();
  redirect(RESULT);
  if (hasStopped) stopLoading();
  await vi.advanceTimersByTimeAsync(100);
  parent.close();
  await vi.advanceTimersByTimeAsync(5000);
  expect(results()).toHaveLength(count);
});
