/*
 * Works the application menu by pointer and keyboard through a running messenger bridge. One
 * bridge and one fake window serve all the tests, so each test must leave the menu closed and the
 * pointer off the bar. Chosen items are read from the commands of the fake window, where an item
 * appears by its key.
 */
import '../../ui/theme';
import { page, userEvent } from '@vitest/browser/context';
import { afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { PageMenuItem } from '../../runtime/api/page';
import { startMainBridge } from '../startMainBridge';
import { createFakePageRuntime } from '../testing/FakePageRuntime';
import { acceleratorLabel } from './acceleratorLabel';

/**
 * The key equals the label, so a recorded command reads like the entry that was chosen.
 */
function item(label: string, more?: Partial<PageMenuItem>): PageMenuItem {
  return { key: label, label, type: 'normal', checked: false, enabled: true, ...more };
}

const menu = [
  item('File', {
    submenu: [item('About'), item('', { type: 'separator' }), item('Print', { enabled: false }), item('Exit')],
  }),
  item('Edit', { submenu: [item('Copy'), item('Paste')] }),
];
const fake = createFakePageRuntime('index.html');
const field = document.body.appendChild(Object.assign(document.createElement('input'), { value: 'draft' }));
const entry = (name: string) => page.elementLocator(document.documentElement).getByRole('menuitem', { name });
/**
 * A closed list is taken out of the document, so whatever is found here is open.
 */
const openLists = () => [...document.querySelectorAll('[role=menu]')].map((list) => list.ariaLabel);
const chosen = () => fake.window.commands.filter((command) => command !== 'reportMenuShown');

beforeAll(() => {
  startMainBridge(fake.runtime);
  fake.window.report({ menu });
});

afterEach(async () => {
  await userEvent.keyboard('{Escape}');
  // Takes the pointer off the bar: resting on an entry, it could switch lists in the next test.
  await userEvent.hover(field);
  fake.window.commands.length = 0;
});

test('the pointer moves between open lists, and choosing leaves focus and selection alone', async () => {
  field.focus();
  field.setSelectionRange(1, 3);
  await entry('Edit').hover();
  expect(openLists()).toEqual([]);
  await entry('File').click();
  // An equal menu in new objects, as comes with any change of the window. It is compared by
  // content, so the list stays open and the pointer can still move on to the next one.
  fake.window.report({ isMaximized: true, menu: structuredClone(menu) });
  await entry('Edit').hover();
  expect(openLists()).toEqual(['Edit']);
  await entry('Paste').click();

  expect([chosen(), openLists()]).toEqual([['Paste'], []]);
  expect([document.activeElement, field.selectionStart, field.selectionEnd]).toEqual([field, 1, 3]);
});

// F10 opens File with About highlighted. Separator and disabled Print are skipped, which leaves
// About at 0 and Exit at 1. Arrow up gives place -1, the last row, and arrow down from there gives
// 2 % 2 = 0, About again. Arrow left goes to list (0 + 2 - 1) % 2 = 1, Edit.
test.each([
  ['{Enter}', ['About']],
  ['{ArrowDown}{Enter}', ['Exit']],
  ['{ArrowUp}{ArrowDown}{Enter}', ['About']],
  ['{ArrowLeft}{End}{Enter}', ['Paste']],
  ['{ArrowRight}{ArrowRight} ', ['About']],
  ['{Escape}', []],
  ['x', []],
])('F10, then %s chooses %j, and the page hears none of it', async (keys, expected) => {
  const heard = vi.fn();
  // Registered on the same target and phase as the bridge's listener but after it, so it stays
  // silent only if the menu stops the event at once.
  addEventListener('keydown', heard, true);
  onTestFinished(() => removeEventListener('keydown', heard, true));
  field.focus();
  await userEvent.keyboard(`{F10}${keys}`);
  expect([chosen(), openLists(), heard.mock.calls, field.value]).toEqual([expected, [], [], 'draft']);
});

test('a second click and a click elsewhere each close the list', async () => {
  const outside = document.body.appendChild(Object.assign(document.createElement('p'), { textContent: 'Page' }));
  for (const close of [() => entry('File').click(), () => userEvent.click(outside)]) {
    await entry('File').click();
    expect(openLists()).toEqual(['File']);
    await close();
    expect(openLists()).toEqual([]);
  }
});

test('news of an update leaves the open list open and the keyboard where it was, unless its item is gone', async () => {
  // The fake window is shared, so the tests that follow need the usual menu back.
  onTestFinished(() => fake.window.report({ menu }));
  const [file, edit] = menu as [PageMenuItem, PageMenuItem];
  const announce = (...submenu: PageMenuItem[]) => {
    fake.window.report({ menu: [{ ...file, submenu }, edit] });
    // The changed menu redraws the entries, and this message then replaces the whole title bar.
    // The open list must survive both.
    fake.host.emit('ipc-render-top-bar');
  };
  const highlighted = () => document.querySelector('[role=menu] [aria-current]')?.textContent;
  // The pointer rests on another entry all the while.
  await entry('Edit').hover();
  await userEvent.keyboard('{F10}{End}');
  announce(item('About'), item('Download update'), item('Exit'));
  // Two frames leave time for drawing, and for pointer events on the new entry under the resting
  // pointer.
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  const rows = [...document.querySelectorAll('[role=menu] [role=menuitem]')].map((row) => row.textContent);
  expect([openLists(), highlighted(), rows]).toEqual([['File'], 'Exit', ['About', 'Download update', 'Exit']]);

  await userEvent.keyboard('{ArrowUp}');
  announce(item('About'), item('Exit'));
  expect([openLists(), highlighted()]).toEqual([['File'], undefined]);
  // With nothing highlighted the first Enter does nothing. End then goes to Exit, and the second
  // Enter chooses it.
  await userEvent.keyboard('{Enter}{End}{Enter}');
  // Lists that reopen after a change are not reported as shown: one report, from F10, is all.
  expect([fake.window.commands, openLists()]).toEqual([['reportMenuShown', 'Exit'], []]);
});

test('accelerators read as the system writes them', () => {
  // The modifiers come out in the order of the system, not in that of the given text.
  const labels = ['linux', 'darwin'].map((platform) => acceleratorLabel('Shift+CmdOrCtrl+Z', platform));
  expect(labels).toEqual(['Ctrl+Shift+Z', '⇧⌘Z']);
});
