/*
 * Checks that a hidden window changes what its page reports about visibility and focus, and that
 * an uncaught rejection in a page is collected by the running app.
 */
import { expect, type RunningApp, test } from '../support';

test.scoped({ reusesPrograms: true });

const attention = (app: RunningApp) => app.page.evaluate(() => [document.visibilityState, document.hasFocus()]);

test('the page knows when its window is hidden', async ({ anna }) => {
  await anna.hideWindow();
  expect(await attention(anna)).toEqual(['hidden', false]);
  await anna.lookAtWindow();
  expect(await attention(anna)).toEqual(['visible', true]);
});

test('an error that a page does not catch is noted against the story', async ({ launch }) => {
  const app = await launch();
  await app.page.evaluate(() => void Promise.reject(new Error('Nobody waits for this')));
  await expect.poll(() => app.uncaughtErrors).toEqual([expect.stringContaining('Nobody waits for this')]);
  // The error was wanted, so it is taken off the list again.
  app.uncaughtErrors.length = 0;
});
