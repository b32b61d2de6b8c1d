import { expect, onTestFinished, test, vi } from 'vitest';
import { createMemoryRuntime } from '../../../runtime/memory';
import { isRegistered, registerShortcut, unregister } from './pageShortcuts';

const createPage = async () => (await createMemoryRuntime().windows.createView()).contents;

test('of two callbacks for one key the earlier runs until it is unregistered, in whichever spelling', async () => {
  const page = await createPage();
  const calls: string[] = [];
  registerShortcut(page, ['CommandOrControl+R', 'F5'], () => calls.push('first'));
  registerShortcut(page, 'Control+r', () => calls.push('second'));

  page.pressShortcut('Ctrl+R');
  unregister(page, ['Ctrl+R', 'F6']);
  page.pressShortcut('Ctrl+R');
  page.pressShortcut('F5', { isRepeat: true });
  expect(calls).toEqual(['first', 'second', 'first']);
  expect([isRegistered(page, 'CmdOrCtrl+R'), isRegistered(await createPage(), 'F5')]).toEqual([true, false]);

  unregister(page, ['Ctrl+R', 'F5']);
  expect([isRegistered(page, 'F5'), page.chords]).toEqual([false, []]);
});

test.for(['Hyper+R', 'Ctrl+', 'Ctrl+Banana'])('"%s" is reported, is registered, and takes no key', async (text) => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => report.mockRestore());
  const [page, callback] = [await createPage(), vi.fn()];
  registerShortcut(page, text, callback);
  page.pressShortcut('R');

  expect(report.mock.calls).toEqual([[`"${text}" is not a valid accelerator.`]]);
  expect([isRegistered(page, text), callback.mock.calls]).toEqual([true, []]);
});
