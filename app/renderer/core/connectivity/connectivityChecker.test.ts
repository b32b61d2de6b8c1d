import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { connectivityChecker } from '.';

let status: number | undefined;
let reports: string[];
const probe = vi.fn(async () => (status ? { status } : Promise.reject(new TypeError('Failed to fetch'))));

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', probe.mockClear());
  reports = [];
  connectivityChecker.events.on('all', (name: string) => reports.push(name));
});

afterEach(() => {
  connectivityChecker.stop();
  connectivityChecker.events.off();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('a server that answers from the start is asked once, and nothing is reported', async () => {
  status = 200;
  connectivityChecker.start('/test');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(probe).toHaveBeenCalledOnce();
  expect(reports).toEqual([]);
});

test('a server that is away is asked after 3 s, then every 10 s, and its return is reported once', async () => {
  status = undefined;
  connectivityChecker.start('/test');
  for (const [waitMs, probes] of [
    [2999, 1],
    [1, 2],
    [9999, 2],
    [1, 3],
    [10_000, 4],
  ] as const) {
    await vi.advanceTimersByTimeAsync(waitMs);
    expect(probe).toHaveBeenCalledTimes(probes);
  }

  status = 200;
  await vi.advanceTimersByTimeAsync(60_000);

  expect(probe).toHaveBeenCalledTimes(5);
  expect(reports).toEqual(['down', 'up']);
});

test("the browser's network events bring a probe at once, and a proxy's failure counts as away", async () => {
  status = 200;
  connectivityChecker.start('/test');
  await vi.advanceTimersByTimeAsync(0);

  for (const [event, answer] of [
    ['offline', 502],
    ['online', 404],
  ] as const) {
    status = answer;
    dispatchEvent(new Event(event));
    await vi.advanceTimersByTimeAsync(0);
  }

  expect(reports).toEqual(['down', 'up']);
});

test('moving from a dead server to a living one is no return', async () => {
  status = undefined;
  connectivityChecker.start('/dead');
  await vi.advanceTimersByTimeAsync(0);
  void connectivityChecker.check();

  status = 200;
  connectivityChecker.start('/living');
  await vi.advanceTimersByTimeAsync(60_000);

  expect(reports).toEqual(['down']);
});

test('the return from a forgotten outage is not reported, and that from the next one is', async () => {
  status = undefined;
  connectivityChecker.start('/test');
  await vi.advanceTimersByTimeAsync(0);

  status = 200;
  connectivityChecker.forgetOutage();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(reports).toEqual(['down']);

  status = undefined;
  void connectivityChecker.check();
  await vi.advanceTimersByTimeAsync(0);
  status = 200;
  await vi.advanceTimersByTimeAsync(3000);
  expect(reports).toEqual(['down', 'down', 'up']);
});
