/*
 * Checks in a browser how a path collapses, opens and gets cut, comparing the visible lines with
 * the model and the calls of the callback. A shared helper turns a string into a path, one crumb
 * per letter, and puts the component on the stage.
 */
import { page } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { stageEachTest, visibleLines } from '../../../testing';
import { BreadCrumbsModel, BreadcrumbComponent } from '.';

const stage = stageEachTest({ language: 'ru' });
const shown = () => visibleLines(stage.page);
const choose = (name: string) => page.getByRole('button', { name, exact: true }).click({ force: true });

function showPath(letters: string, attributes = {}) {
  const onSelectBreadcrumb = vi.fn();
  // The position becomes the id, so "b" has the id 1, a number that has to survive the trip
  // through the page as text.
  const items = [...letters].map((value, id) => ({ id, value }));
  const model = new BreadCrumbsModel({ items, onSelectBreadcrumb, ...attributes });
  return { view: stage.show(new BreadcrumbComponent({ model })), model, onSelectBreadcrumb };
}

test('more than five crumbs collapse until the full path is asked for', async () => {
  const { view } = showPath('abcdef');
  view.addItems([{ id: 'new', value: 'g' }]);
  // "f" stays visible as the end of the original path, because an addition doesn't collapse the
  // list anew.
  expect(shown()).toEqual(['a', 'Показать полный путь', 'f', 'g']);
  await choose('Показать полный путь');
  expect(shown().join('')).toBe('abcdefg');
});

test('choosing a crumb drops those after it', async () => {
  const { model, onSelectBreadcrumb } = showPath('abcde');
  await choose('b');
  expect([shown(), model.items.length]).toEqual([['a', 'b'], 2]);
  expect(onSelectBreadcrumb.mock.calls).toEqual([[{ id: 1, value: 'b' }]]);
});

test('choosing the last crumb of a collapsed path keeps the hidden ones', async () => {
  const { model } = showPath('abcdef');
  await choose('f');
  // Two lines precede "f" on the page but five crumbs in the model, so a cut by visible position
  // would lose some.
  expect(model.items).toHaveLength(6);
});

test('an indication cannot be clicked', async () => {
  const { onSelectBreadcrumb } = showPath('abc', { type: 'indication' });
  await choose('a');
  expect([shown().length, onSelectBreadcrumb.mock.calls]).toEqual([3, []]);
});
