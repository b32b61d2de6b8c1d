/*
 * Pins the edges of the verdict: 20 against 10 is just at limit 2 and passes, a figure without a
 * limit is not listed, and one measured as NaN is.
 */
import { expect, test } from 'vitest';
import { verdictOn } from './figures';

test('a run ends by naming the figures beyond their limits, and those that could not be measured', () => {
  const figure = (name: string, value: number, limit?: number) => ({ name, value, unit: 'ms', against: 10, limit });
  const within = [figure('at the limit', 20, 2), figure('unbounded', 900)];

  expect(verdictOn(within)).toBe('No figure is beyond its limit.');
  expect(verdictOn([...within, figure('slow', 21, 2), figure('broken', Number.NaN, 2)])).toBe(
    'Beyond their limits:\n  slow: ratio 2.1, limit 2\n  broken: ratio NaN, limit 2',
  );
});
