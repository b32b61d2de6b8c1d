/*
 * Runs the select in a page and checks where its list lies, which reports a choice makes, how keys
 * behave inside a dialog, and what deleting does to the value. A helper builds a select over 0, 10
 * and 20 with 10 chosen, and writes the model's callback and the view's event into one list, so
 * that their order shows too.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { stageEachTest } from '../../../testing';
import { ConfirmModalView } from '../../popup';
import { SelectComponent, SelectInputModel } from '.';

const stage = stageEachTest();
const valueLine = () => page.getByRole('combobox', { name: 'Size:' });
const list = () => page.getByRole('listbox');
const boxOf = (locator: { element(): Element }) => locator.element().getBoundingClientRect();

function createSelect(attributes = {}) {
  const reports: string[] = [];
  const onSelect = (size: number) => reports.push(`callback ${size}`);
  const model = new SelectInputModel({ title: 'Size:', items: [0, 10, 20], value: 10, onSelect, ...attributes });
  const view = new SelectComponent({ model }).on('selected', (size) => reports.push(`event ${size}`));
  return { view, model, reports };
}

test('the list lies on the value line, as wide as that, and only a new choice raises "selected"', async () => {
  const { view, reports } = createSelect();
  stage.show(view).$el.css('width', 500);
  await valueLine().click();
  const { top, right, width } = boxOf(valueLine());
  expect(boxOf(list())).toMatchObject({ top, right, width });

  // Picks the item that is already chosen: the callback is called, but the value does not change
  // and no event is raised.
  await page.getByRole('option', { selected: true }).click();
  await valueLine().click();
  await page.getByRole('option', { name: '0', exact: true }).click();
  // The model sets the value, which raises the event, before it calls onSelect.
  expect(reports).toEqual(['callback 10', 'event 0', 'callback 0']);
  expect([valueLine().element().textContent, list().query()]).toEqual(['0', null]);
});

test('an open list follows new items in its place', async () => {
  const { view, model } = createSelect();
  stage.show(view);
  await valueLine().click();
  const { top, left } = boxOf(list());
  model.items = [10, 99];

  await expect.element(page.getByRole('option', { name: '99' })).toBeVisible();
  expect(boxOf(list())).toMatchObject({ top, left });
  view.remove();
  expect(list().query()).toBeNull();
});

test('inside a dialog its keys choose and close without touching the dialog', async () => {
  const action = vi.fn();
  const { view, model } = createSelect();
  const dialog = new ConfirmModalView({ subview: { template: view }, submits: [{ title: 'Save', action }] }).open();
  stage.onClose(() => dialog.remove());
  await userEvent.tab();
  // Enter opens the list at 10, ArrowDown and Enter choose 20, then ArrowDown on the value line
  // opens the list again and Escape closes it.
  await userEvent.keyboard('{Enter}{ArrowDown}{Enter}{ArrowDown}{Escape}');

  await expect.element(valueLine()).toHaveFocus();
  expect([model.value, list().query(), action.mock.calls]).toEqual([20, null, []]);
});

test("without a preview it opens below the owner's button", () => {
  stage.page.innerHTML =
    '<button style="position: fixed; left: 400px; top: 300px; width: 40px; height: 30px">Tool</button>';
  const { view } = createSelect({ isNeedPreview: false, keyElem: stage.page.firstElementChild });
  stage.show(view).showOverlay();
  // The button's lower edge is at 300 + 30, and the gap adds 5; its right edge is at 400 + 40.
  expect(boxOf(list())).toMatchObject({ top: 335, right: 440 });
});

test.each([
  [1, [0, 20], 0],
  [2, [0, 10], 10],
])('deleting the item at %i leaves %j with the value %i', (index, items, value) => {
  const { model } = createSelect();
  // Deleting 10 removes the value itself, which passes to the first item left, 0; deleting 20
  // leaves the value alone.
  model.delete(index);
  expect(() => model.delete(5)).toThrow("Couldn't delete by 5 index");
  expect([model.items, model.value]).toEqual([items, value]);
});
