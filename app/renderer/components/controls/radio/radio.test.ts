/*
 * Checks which actions raise "selected" on a list of three named items, and what is drawn without
 * a value. A helper shows the list and gathers the names that are reported.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { stageEachTest, visibleLines } from '../../../testing';
import { RadioComponent, RadioInputModel } from '.';

const stage = stageEachTest();

function showRadios(value: { name: string } | null) {
  const model = new RadioInputModel({
    items: ['Tile', 'Fit', 'Fill'].map((name) => ({ name })),
    value,
    // The value is a separate object from the items, so identity alone would find nothing to
    // check.
    compareWith: (one, other) => one.name === other.name,
    displayFn: (item) => item.name,
  });
  const selected: string[] = [];
  stage.show(new RadioComponent({ model })).on('selected', (item) => selected.push(item.name));
  return { model, selected };
}

test('only another choice is reported, by pointer or by arrow keys', async () => {
  const { model, selected } = showRadios({ name: 'Tile' });
  await expect.element(page.getByRole('radio', { name: 'Tile' })).toBeChecked();
  await page.getByText('Tile').click();
  // There is no eighth item, so nothing is reported.
  model.select(7);
  await page.getByText('Fit').click();
  // From "Fit" the first press goes on to "Fill", and the second wraps round to "Tile".
  await userEvent.keyboard('{ArrowDown}{ArrowDown}');
  expect(selected).toEqual(['Fit', 'Fill', 'Tile']);
});

test('without a value nothing is checked, and new items are shown', () => {
  const { model } = showRadios(null);
  model.items = [{ name: 'Only' }];
  expect([visibleLines(stage.page), stage.page.querySelector(':checked')]).toEqual([['Only'], null]);
});
