/*
 * Exercises the single checkbox and the list with real clicks and keys in a browser. The helper
 * gathers callback and event reports in one array, which makes their order and number comparable,
 * and the silent operations are proved by that array staying empty.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { stageEachTest } from '../../../testing';
import { CheckboxComponent, CheckboxInputModel, CheckboxListComponent, CheckboxListModel } from '.';

const stage = stageEachTest();
const box = (name: string) => page.getByRole('checkbox', { name });

function showCheckbox() {
  const reports: unknown[][] = [];
  const changeCheckedState = (...args: unknown[]) => reports.push(['callback', ...args]);
  const model = new CheckboxInputModel({ viewValue: 'Notify me', value: 'mail', changeCheckedState });
  const view = stage.show(new CheckboxComponent({ model }));
  view.on('checked', (...args) => reports.push(['event', ...args]));
  return { view, reports };
}

test('a click reports once, to the callback first, and does not reach the row around it', async () => {
  const { reports } = showCheckbox();
  // The stage surrounds the checkbox, so a click that bubbled out would add a "row" entry to the
  // expected two.
  stage.page.addEventListener('click', () => reports.push(['row']));
  await page.getByText('Notify me').click();

  await expect.element(box('Notify me')).toBeChecked();
  expect(reports).toEqual([
    ['callback', true, 'mail'],
    ['event', true, 0],
  ]);
});

test('the space bar toggles it again and again', async () => {
  const { reports } = showCheckbox();
  await box('Notify me').click();
  // Two presses after the click give true, false, true. They only arrive if the focus stays on the
  // box through the renders.
  await userEvent.keyboard('  ');
  expect(reports.filter(([kind]) => kind === 'event').map(([, state]) => state)).toEqual([true, false, true]);
});

test('setCheck is silent, and a disabled box stays inert through a render', async () => {
  const { view, reports } = showCheckbox();
  view.setCheck(true);
  view.setDisabled(true);
  // The render replaces the input, so this shows that both the checked and the disabled state are
  // restored from the model.
  view.render().el.click();

  await expect.element(box('Notify me')).toBeChecked();
  await expect.element(box('Notify me')).toBeDisabled();
  expect(reports).toEqual([]);

  // Destroying the model is enough: the view listens for that and removes itself.
  view.handleRemove();
  expect(view.el.isConnected).toBe(false);
});

test('a list reports the entry and remembers its state', async () => {
  const changeCheckedState = vi.fn();
  // The index serves as the value, so "Noise" reports 1.
  const items = ['Echo', 'Noise'].map((viewValue, value) => ({ viewValue, value }));
  const list = stage.show(new CheckboxListComponent({ model: new CheckboxListModel({ items, changeCheckedState }) }));
  await box('Noise').click();
  // Builds new boxes from the list model. The next click can report false only if the model has
  // kept the first one.
  list.render();
  await box('Noise').click();

  expect(changeCheckedState.mock.calls).toEqual([
    [true, 1],
    [false, 1],
  ]);
});
