/*
 * Follows toasts from the store to the page and away again, with time moved by hand wherever a
 * time-out matters. Those tests stop the clock before adding a toast, as a timer begun earlier
 * would run in real time. They look at the elements on the page, where a leaving toast still
 * counts until its record goes.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { stageEachTest } from '../../../testing';
import { catchErrorLog, settle, stopClock } from '../samples/testing';
import { addToast, TOAST_POSITIONS, TOAST_TYPES, updateToast } from '.';

stageEachTest();
const shown = () => [...document.querySelectorAll('.ui-kit-toast')].map((toast) => toast.textContent);

test('a plain toast is an info at the bottom left, leaves after 5 s and is gone 310 ms later', async () => {
  const pass = stopClock();
  await settle(() => addToast({ children: 'Hello' }));
  const toast = document.querySelector('#toast-list-bottom-left li');
  await pass(4999);
  expect(toast?.className).toBe('ui-kit-toast ui-kit-toast--info');
  await pass(1);
  // Closing began at 5000 ms; this stops at 5309, 1 ms before the removal.
  await pass(309);
  expect(toast).toHaveClass('ui-kit-toast--removed');
  expect(shown()).toEqual(['Hello']);
  await pass(1);
  expect(shown()).toEqual([]);
});

test.each(['{Enter}', ' '])('closed by "%s" just before its time-out, a toast reports once', async (key) => {
  const pass = stopClock();
  const onClose = vi.fn();
  await settle(() => addToast({ children: 'Hello', onClose }));
  await pass(4900);
  (page.getByRole('button', { name: 'Close' }).element() as HTMLElement).focus();
  await userEvent.keyboard(key);
  await pass(310);
  expect(shown()).toEqual([]);
  // The time-out at 5000 ms came while the toast was leaving; a second closing would have reported
  // at 5310 ms, within this wait.
  await pass(1000);
  expect(onClose).toHaveBeenCalledOnce();
});

test.each([
  [{ children: 'Done', type: TOAST_TYPES.SUCCESS }, []],
  [{ duration: 4000 }, ['Working']],
  [{ isAutoCloseable: false }, ['Working']],
])('updated with %j after 3 s, the usual time-out leaves %j', async (patch, left) => {
  const pass = stopClock();
  let id = '';
  await settle(() => {
    id = addToast({ children: 'Working' });
  });
  await pass(3000);
  await settle(() => updateToast(id, patch));
  // Reaches 5310 ms, when a toast with the usual 5 s is gone. The new duration of 4 s counts from
  // the update, so that toast would close at 7 s.
  await pass(2310);
  expect(shown()).toEqual(left);
});

test('updating a toast that has gone shows a new one', async () => {
  await settle(() => updateToast('gone', { children: 'Done' }));
  expect(shown()).toEqual(['Done']);
});

test('a toast that cannot be shown is logged and leaves the others alone', async () => {
  const logged = catchErrorLog();
  // With its id gone, the list for this corner cannot be found, and rendering the toast throws.
  document.getElementById('toast-list-top-left')?.removeAttribute('id');
  await settle(() => {
    addToast({ children: 'Lost', position: TOAST_POSITIONS.TOP_LEFT });
    addToast({ children: 'Fine' });
  });
  expect(shown()).toEqual(['Fine']);
  expect(logged()).toContain('[ToastList] Failed while trying to create toast, #toast-list-top-left not found!');
});
