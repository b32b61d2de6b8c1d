import { expect, type RunningApp, test } from '../support';

test.scoped({ reusesPrograms: true });

const attention = (app: RunningApp) => app.page.evaluate(() => [document.visibilityState, document.hasFocus()]);

test('the page knows when its window is hidden', async ({ anna }) => {
  await anna.hideWindow();
  expect(await attention(anna)).toEqual(['hidden', false]);
  await anna.lookAtWindow();
  expect(await attention(anna)).toEqual(['visible', true]);
});

test('the page gets a camera and a microphone without a question', async ({ launch }) => {
  const { page } = await launch({ hasDevices: true });
  const kinds = await page.evaluate(async () => {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true, video: true });
    return stream.getTracks().map(({ kind }) => kind);
  });
  expect(kinds.sort()).toEqual(['audio', 'video']);
});

test('an error that a page does not catch is noted against the story', async ({ launch }) => {
  const app = await launch();
  await app.page.evaluate(() => void Promise.reject(new Error('Nobody waits for this')));
  await expect.poll(() => app.uncaughtErrors).toEqual([expect.stringContaining('Nobody waits for this')]);
  app.uncaughtErrors.length = 0;
});
