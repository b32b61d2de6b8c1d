import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { pageAddress } from '../navigation';
import { pageReload } from '.';

const stage = stageEachTest();
const reload = vi.fn();
let stopFollowing: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(pageAddress, 'reload').mockImplementation(reload.mockClear());
  stopFollowing = pageReload.followInput();
});

afterEach(() => {
  pageReload.cancel();
  stopFollowing();
  vi.useRealTimers();
});

function show(markup: string): HTMLElement {
  stage.page.innerHTML = markup;
  const element = stage.page.firstElementChild as HTMLElement;
  element.focus();
  return element;
}

const press = (element: Element) => element.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }));

test('whoever writes keeps the page until they have paused for a minute', () => {
  const field = show('<div contenteditable="true"></div>');
  press(field);
  pageReload.request();
  vi.advanceTimersByTime(50_000);
  press(field);
  vi.advanceTimersByTime(59_000);
  expect(reload).not.toHaveBeenCalled();
  vi.advanceTimersByTime(4000);
  expect(reload).toHaveBeenCalledOnce();
});

test.each([
  ['the window is hidden', () => vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)],
  ['no field has the focus', (field: HTMLElement) => field.blur()],
])('a key pressed a moment ago keeps nothing when %s', (_name, leave) => {
  const field = show('<div contenteditable="true"></div>');
  press(field);
  leave(field);
  pageReload.request();
  expect(reload).toHaveBeenCalledOnce();
});

test.each([
  ['an open dialog', '<div role="dialog">Photo</div>', (dialog: HTMLElement) => dialog.remove()],
  ['an unread alert', '<div role="alertdialog">Failed</div>', (alert: HTMLElement) => alert.remove()],
  ['a typed search', '<input type="search" value="lake">', (field: HTMLElement) => Object.assign(field, { value: '' })],
  [
    'a search in a panel',
    '<div><input type="search" value="lake"></div>',
    (panel: HTMLElement) => Object.assign(panel.style, { visibility: 'hidden' }),
  ],
])('%s keeps the page for as long as it stands there', (_name, markup, end) => {
  const element = show(markup);
  pageReload.request();
  vi.advanceTimersByTime(600_000);
  expect(reload).not.toHaveBeenCalled();
  end(element);
  vi.advanceTimersByTime(3000);
  expect(reload).toHaveBeenCalledOnce();
});
