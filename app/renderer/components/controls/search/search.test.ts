/*
 * Drives the search box with a faked clock and records each search and cancel of its model in one
 * list, in order. The table plays typing and pauses; the other tests cover Escape, a hidden box,
 * and focus and removal. The pauses assume a configured delay of 800 milliseconds.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stageEachTest } from '../../../testing';
import { claimKey } from '../../view';
import { SearchComponent, SearchInputModel } from '.';

const stage = stageEachTest();
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function showSearch() {
  const calls: string[] = [];
  const model = new SearchInputModel({ onSearch: (text) => calls.push(text), onCancel: () => calls.push('cancel') });
  const view = stage.show(new SearchComponent({ model }));
  const input = view.el.querySelector('input') as HTMLInputElement;
  // Setting the value by script fires no event, so the one that the view listens for is sent by
  // hand.
  const type = (text: string) => {
    input.value = text;
    input.dispatchEvent(new Event('input', { bubbles: true }));
  };
  return { view, input, type, calls };
}

/** A text is typed, a number is a pause in milliseconds. */
test.each([
  ['two letters start nothing', ['an', 5000], []],
  ['a further letter moves the search', ['ann', 799, 'anna ', 799, 1], ['anna']],
  ['blanks only cancel', ['   ', 800], ['cancel']],
  ['too few letters end a search at once, and the rest no second time', ['ann', 800, 'an', 'a', ''], ['ann', 'cancel']],
  ['too few letters drop a search that is still waiting', ['ann', 400, 'an', 5000], []],
  ['emptying drops a search that is still waiting', ['ann', 400, '', 5000], []],
])('%s', (_case, steps, expected) => {
  // In the second case the first timer is replaced 1 ms before its end, and the new one has run
  // 799 ms when the last step completes the 800; the blank after "anna" is trimmed.
  const { type, calls } = showSearch();
  for (const step of steps) {
    if (typeof step === 'number') vi.advanceTimersByTime(step);
    else type(step);
  }
  expect(calls).toEqual(expected);
});

test('Escape first clears the text, and only then reaches the page', () => {
  const { input, type, calls } = showSearch();
  stage.onClose(claimKey('escape', 'chat', () => calls.push('page')).release);
  const pressEscape = () =>
    input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', keyCode: 27, bubbles: true }));
  type('anna');
  pressEscape();
  pressEscape();
  // The search that was due for "anna" must not come after the clearing.
  vi.runAllTimers();
  expect(calls).toEqual(['cancel', 'page']);
});

test('waits for as long as another search stands in its place', async () => {
  const { view, type, calls } = showSearch();
  type('anna');
  view.el.hidden = true;
  // The timer runs out here, but the search then waits for the box to be shown.
  vi.advanceTimersByTime(800);
  expect(calls).toEqual([]);
  view.el.hidden = false;
  await expect.poll(() => calls).toEqual(['anna']);
});

test('takes the focus once its owner has appended it, and searches no more after its removal', async () => {
  const { view, input, type, calls } = showSearch();
  await Promise.resolve();
  expect(input).toHaveFocus();

  type('anna');
  view.remove();
  vi.runAllTimers();
  expect(calls).toEqual([]);
});
