/*
 * Checks the title bar as the messenger bridge builds it: its place on the page, its buttons,
 * progress, title and debugging label. Every test starts a bridge with a new fake host and window,
 * but in the same document. News from the host is emitted on its channels, window states are
 * reported by the fake window, and the results are read from the document.
 */
import '../../ui/theme';
import { page } from '@vitest/browser/context';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { findHostBridge } from '../../shared/HostBridge';
import { Theme } from '../../shared/records';
import { startMainBridge } from '../startMainBridge';
import { createFakePageRuntime } from '../testing/FakePageRuntime';

let fake: ReturnType<typeof createFakePageRuntime>;
const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
const button = (name: string) => page.elementLocator(document.documentElement).getByRole('button', { name });

beforeEach(() => {
  fake = createFakePageRuntime('index.html');
  // The answers must be there before the bridge starts, which asks for both while it draws the
  // first bar.
  fake.host.answer('get-start-facts', () => ({ theme: Theme.Classic, language: 'en', server: 'https://im.example' }));
  fake.host.answer('ipc-debugging-state', () => false);
  startMainBridge(fake.runtime);
});

// The bridge does not take its bar away by itself, and the next test would count it too.
afterEach(() => all('.title-bar')[0]?.remove());

test('rendering again leaves one bar, with the page filling the window below it', () => {
  findHostBridge()?.renderTopBar?.();
  fake.host.emit('ipc-render-top-bar');

  expect(['.title-bar', '.progress-bar', '.title-bar__debugging'].map((part) => all(part).length)).toEqual([1, 1, 1]);
  // Three bars have been built by now. Two were disposed of, and must have stopped watching the
  // window.
  expect(fake.window.watchers.size).toBe(1);
  const area = all('#titleBarContentArea')[0]?.getBoundingClientRect();
  expect([area?.top, area?.bottom]).toEqual([all('.title-bar')[0]?.getBoundingClientRect().bottom, innerHeight]);
});

test('the buttons work the window and leave the caret where it was', async () => {
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  await button('Minimize').click();
  await button('Maximize').click();
  // The fake only records toggleMaximize. The state must be reported by hand before the button is
  // called Restore.
  fake.window.report({ isMaximized: true });
  await button('Restore').click();
  await button('Close').click();

  expect(fake.window.commands).toEqual(['minimize', 'toggleMaximize', 'toggleMaximize', 'close']);
  // The buttons act on the window object directly and send nothing to the host.
  expect(fake.host.sent.filter(({ mode }) => mode === 'send')).toEqual([]);
  expect(document.activeElement).toBe(field);
});

test('a window with a frame of the system gets no second set of buttons', () => {
  fake.window.report({ hasFrame: true });
  // Buttons may exist as long as they are hidden. The menu of the fake window is empty, so no menu
  // button gets in here.
  expect(all('.title-bar button').filter((element) => element.checkVisibility())).toEqual([]);
});

test.each([
  [-1, '0%', '0s'],
  [0, '0%', '0s'],
  [50, '50%', '0.3s'],
])('progress %d makes the bar %s wide within %s', (value, width, duration) => {
  // Starts from a full bar, so that -1 and 0 have to bring it back. Falling to zero takes no time,
  // while 50 is reached with a transition.
  fake.host.emit('ipc-application-progress', 100);
  fake.host.emit('ipc-application-progress', value);
  expect(all('.progress-bar').map((bar) => [bar.style.width, getComputedStyle(bar).transitionDuration])).toEqual([
    [width, duration],
  ]);
});

test('a new title bar keeps the progress', () => {
  fake.host.emit('ipc-application-progress', 40);
  fake.host.emit('ipc-render-top-bar');
  expect(all('.progress-bar')[0]?.style.width).toBe('40%');
});

test('a title is shown as text', () => {
  fake.host.emit('ipc-update-title', '<b>3</b> unread');
  // Read as markup, the title would lose its tags and leave just the words.
  expect(all('.title-bar__title')[0]?.textContent).toBe('<b>3</b> unread');
});

test('the debugging label follows the host, and stays as it was when the host fails', async () => {
  const isShownAfter = async (answer: () => boolean) => {
    fake.host.answer('ipc-debugging-state', answer);
    fake.host.emit('ipc-render-top-bar');
    // The bar is drawn before the host's answer arrives, so one frame is left for the promise to
    // settle.
    await new Promise(requestAnimationFrame);
    return all('.title-bar__debugging')[0]?.checkVisibility();
  };
  const fail = () => {
    throw new Error('Broken');
  };
  // The order matters: each rendering makes a new bar, and the failing one must show the true it
  // took over from the bar before.
  expect([await isShownAfter(() => true), await isShownAfter(fail), await isShownAfter(() => false)]).toEqual([
    true,
    true,
    false,
  ]);
});
