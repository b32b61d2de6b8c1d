import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { serverTime } from '.';

const HOUR_MS = 3_600_000;
const NOON = Date.UTC(2026, 5, 1, 12);

beforeEach(() => void vi.useFakeTimers({ now: NOON, toFake: ['Date'] }));

afterEach(() => {
  vi.useRealTimers();
  serverTime.forget();
});

test.each([
  ['the own clock without an answer', [], 0],
  ['an hour ahead', [HOUR_MS], HOUR_MS],
  ['what the quickest answer says', [HOUR_MS - 3000, HOUR_MS, HOUR_MS - 9000], HOUR_MS],
  ['the newest answer when a clock has been set', [HOUR_MS, -40], -40],
  ['nothing that is no time in milliseconds', [HOUR_MS, 1_780_000_000 - NOON, Number.NaN], HOUR_MS],
])("the server's time is %s", (_case, aheadMs, expected) => {
  for (const each of aheadMs) serverTime.note(Date.now() + each);
  vi.setSystemTime(NOON + 5000);
  expect(serverTime.now()).toBe(NOON + 5000 + expected);
});
