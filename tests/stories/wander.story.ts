/*
 * Runs `wander` with the numbers 4 and 12 and passes only when it returns an empty list.
 */
import { onTestFinished } from 'vitest';
import { expect, test } from '../support';
import { wander } from '../wander/wander';

test('whatever Anna presses and writes, and whatever befalls her meanwhile, no text is lost and nothing happens unasked', async ({
  server,
  launch,
}) => {
  // Happens after a failure too, so the variable does not outlast this story.
  onTestFinished(() => void delete process.env.PLAYWRIGHT_SKIP_NAVIGATION_CHECK);
  expect(await wander({ server, launch }, 4, 12), 'its steps and a picture are in out/wander/4').toEqual([]);
});
