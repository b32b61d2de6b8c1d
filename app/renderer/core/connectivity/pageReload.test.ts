/*
 * Drives the one shared `pageReload` under a fake clock, with the reload itself watched instead of
 * carried out. Each test puts markup on the page, asks for a reload, and moves the clock to see
 * whether the request waits or goes through. The times follow from the code under test: it looks
 * again every 3000 ms, counts a press as use for 3000 ms, and lets a field go 60,000 ms after the
 * window was left.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stageEachTest, watchReload } from '../../testing';
import { pageReload } from '.';

const stage = stageEachTest();
let reload: ReturnType<typeof watchReload>;
let stopFollowing: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  reload = watchReload();
  stopFollowing = pageReload.followUser();
});

afterEach(() => {
  // Also resets the time of the last press, which the shared object would otherwise carry into the
  // next test.
  stopFollowing();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function show(markup: string): HTMLElement {
  stage.page.innerHTML = markup;
  const element = stage.page.firstElementChild as HTMLElement;
  element.focus();
  return element;
}

/**
 * It must bubble, because `followUser` listens on the window and not on the element.
 */
const press = (element: Element) => element.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }));

/**
 * The event alone does not change what `document.hasFocus()` answers, so both are set: the code
 * reads the one and notes the time of leaving by the other.
 */
function look(isHere: boolean): void {
  vi.spyOn(document, 'hasFocus').mockReturnValue(isHere);
  dispatchEvent(new Event(isHere ? 'focus' : 'blur'));
}

test.each([
  ['the window is hidden', press, () => vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)],
  ['no field has the focus', press, (field: HTMLElement) => field.blur()],
  ['the field took the focus by itself', () => {}, () => {}],
])('nobody keeps the page when %s', (_name, use, leave) => {
  const field = show('<div contenteditable="true"></div>');
  look(true);
  use(field);
  leave(field);
  pageReload.request();
  // After a press at 0 the look at 3000 finds a rest of 3000, no longer under the limit. Without a
  // press the reload has already come with the request.
  vi.advanceTimersByTime(3000);
  expect(reload).toHaveBeenCalledOnce();
});

test('whoever presses one thing after the other keeps the page until they pause', () => {
  const row = show('<li tabindex="0">Ben Okafor</li>');
  for (let count = 0; count < 5; count++) {
    row.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
    pageReload.request();
    // Presses fall at 0, 2000, 4000, 6000 and 8000, so the rest never reaches 3000. Each request
    // also restarts the timer; the last one fires at 11,000, within the 3000 ms added after the
    // loop.
    vi.advanceTimersByTime(2000);
  }
  expect(reload).not.toHaveBeenCalled();
  vi.advanceTimersByTime(3000);
  expect(reload).toHaveBeenCalledOnce();
});

// Nothing is pressed here, so only what is visible on the page can hold the reload back.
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
  // The end of the work is not announced to anyone; the next look, at most 3000 ms later, finds
  // it.
  vi.advanceTimersByTime(3000);
  expect(reload).toHaveBeenCalledOnce();
});

// Last, because the clock starts anew with each test.
test('whoever has the cursor in a field keeps the page until they have been elsewhere for a minute', () => {
  press(show('<div contenteditable="true"></div>'));
  look(true);
  pageReload.request();
  vi.advanceTimersByTime(600_000);
  look(false);
  vi.advanceTimersByTime(50_000);
  look(true);
  vi.advanceTimersByTime(50_000);
  // Left at 600,000, back at 650,000, left again at 700,000: the minute counts from the last
  // leaving. At 759,000 only 59 s have passed, though the two absences add up to 109 s. The look
  // at 762,000 finds 62 s and reloads.
  look(false);
  vi.advanceTimersByTime(59_000);
  expect(reload).not.toHaveBeenCalled();
  vi.advanceTimersByTime(4000);
  expect(reload).toHaveBeenCalledOnce();
});
