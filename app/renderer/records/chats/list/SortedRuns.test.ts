/*
 * Fills a list with the numbers below 1000 and empties it again, comparing each read with a plain
 * sorted array.
 */
import { expect, test } from 'vitest';
import { SortedRuns } from './SortedRuns';

test('it reads like one sorted list while it grows over many runs and shrinks to nothing', () => {
  const runs = new SortedRuns<number>((one, other) => one < other);
  const held = new Set<number>();

  // Both strides share no factor with 1000, so each pass meets every number once: the first
  // inserts them all, the second removes them all.
  for (const stride of [389, 17]) {
    for (let step = 0; step < 1000; step++) {
      const number = (step * stride) % 1000;
      if (held.delete(number)) runs.remove(number);
      else if (held.add(number)) runs.insert(number);
      if (step % 37 !== 0) continue;

      const sorted = [...held].sort((one, other) => one - other);
      expect([runs.slice(), runs.slice(60, 140)]).toEqual([sorted, sorted.slice(60, 140)]);
      expect(sorted.filter((each, index) => runs.indexOf(each) !== index)).toEqual([]);
      expect(runs.firstBeyond((each) => each < 500)).toBe(sorted.find((each) => each >= 500));
    }
  }
  expect(runs.slice()).toEqual([]);
});
