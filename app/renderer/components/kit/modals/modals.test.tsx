import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { stageEachTest } from '../../../testing';
import { catchErrorLog, settle } from '../samples/testing';
import { MODAL_TYPE, ModalsStore } from '.';

stageEachTest();
const { openModal, closeModal } = ModalsStore.getState();
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

test('an alert shows markup as text, fills in the usual texts and resolves when it is closed', async () => {
  const title = '<img src=x onerror=alert(1)>';
  const closed = openModal(MODAL_TYPE.ALERT, { title });
  await expect
    .element(page.getByRole('alertdialog', { name: title }))
    .toHaveTextContent('Something went wrong, please try again later');
  await press('Close');
  await expect(closed).resolves.toBeUndefined();
});

test.each([
  ['OK', () => press('OK'), true],
  ['Cancel', () => press('Cancel'), false],
  ['Escape', () => userEvent.keyboard('{Escape}'), false],
])('a confirmation answered by %s runs its callbacks and then resolves', async (_, answer, result) => {
  const heard: unknown[] = [];
  await settle(() =>
    openModal(MODAL_TYPE.CONFIRMATION, { onConfirm: (is) => heard.push(is), onClose: () => heard.push('closed') }).then(
      (is) => heard.push(['resolved', is]),
    ),
  );
  await answer();
  expect(heard).toEqual([result, 'closed', ['resolved', result]]);
});

test('closing from outside rejects and runs no callback, even before the modal has shown', async () => {
  const callback = vi.fn();
  const answer = openModal(MODAL_TYPE.CONFIRMATION, { onConfirm: callback, onClose: callback });
  closeModal(MODAL_TYPE.CONFIRMATION);
  await expect(answer).rejects.toBeUndefined();
  expect(callback).not.toHaveBeenCalled();
});

test('a confirmation can ask the next question from its callback', async () => {
  const first = openModal(MODAL_TYPE.CONFIRMATION, {
    onConfirm: () => void openModal(MODAL_TYPE.CONFIRMATION, { title: 'Really?' }),
  });
  await press('OK');
  await expect(first).resolves.toBe(true);
  await expect.element(page.getByRole('dialog', { name: 'Really?' })).toBeVisible();
});

test('a modal that fails to render is logged and rejected, and the next one works', async () => {
  const logged = catchErrorLog();
  const container = document.getElementById('main-modal') as HTMLElement;
  container.id = '';
  await expect(openModal(MODAL_TYPE.ALERT)).rejects.toBeUndefined();
  expect(logged()).toContain('[Modal] Failed while trying to create modal, #main-modal not found!');

  container.id = 'main-modal';
  await settle(() => {});
  void openModal(MODAL_TYPE.ALERT);
  await expect.element(page.getByRole('alertdialog', { name: 'Error' })).toBeVisible();
});

test('a name without a controller is rejected', async () => {
  await expect(openModal('Unknown' as typeof MODAL_TYPE.ALERT)).rejects.toThrow(
    'Modal Unknown is not registered or has no open handler',
  );
});
