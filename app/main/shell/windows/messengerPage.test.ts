/*
 * Crashes the messenger page twice and follows it from the reloaded index page to the loading
 * page, and back after exactly 60,000 ms.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { settle, startHost } from '../../testing/startHost';

test('a messenger that has crashed twice in a minute tries again after another, also when nobody looks', async () => {
  const { main } = await startHost();
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const { contents } = main;
  const shownPage = () => contents.navigation.url.split('/').at(-1);
  main.close();
  // A call into the page never settles, so no answer can end the wait before the timer does.
  vi.spyOn(contents, 'call').mockReturnValue(new Promise(() => {}));

  for (const page of ['index.html', 'super-app-loading.html']) {
    contents.emit('crashed');
    await settle();
    expect(shownPage()).toBe(page);
  }
  await vi.advanceTimersByTimeAsync(59_999);
  expect(shownPage()).toBe('super-app-loading.html');
  await vi.advanceTimersByTimeAsync(1);
  expect(shownPage()).toBe('index.html');
});
