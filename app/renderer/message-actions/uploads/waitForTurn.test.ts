/*
 * Checks that waiting uploads begin in the order of their numbers and not of their arrival.
 */
import { expect, test } from 'vitest';
import { waitForTurn } from './waitForTurn';

test('a file that has broken off goes on before those that were sent after it', async () => {
  // Four short files take all the places, so 5, 6 and 1 have to wait.
  const [endFirst] = await Promise.all([1, 2, 3, 4].map((number) => waitForTurn(1, number)));
  const begun: number[] = [];
  for (const number of [5, 6, 1]) {
    void waitForTurn(1, number).then((end) => {
      begun.push(number);
      end();
    });
  }
  // Frees one place. Each later file ends as soon as it has begun, which lets the next one in.
  endFirst?.();
  await expect.poll(() => begun).toEqual([1, 5, 6]);
});
