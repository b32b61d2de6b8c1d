/*
 * Checks in a real browser what the owner is told through `onSelect` and what the user sees.
 * `showTabs` collects the reported keys in `selected`, so order and repeats count as well.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { stageEachTest } from '../../../testing';
import { TabsComponent, TabsModel } from '.';

const stage = stageEachTest();

function showTabs(allowed: string[]) {
  const selected: string[] = [];
  const items = ['members', 'requests', 'hands'].map((key) => ({ key, title: key, isAllowed: allowed.includes(key) }));
  const model = new TabsModel({ items, activeKey: 'members', onSelect: (key) => selected.push(key) });
  return { view: stage.show(new TabsComponent({ model })), selected };
}

test('the owner hears of the first tab and of each change, by pointer or by keys', async () => {
  const { view, selected } = showTabs(['members', 'hands']);
  await page.getByRole('tab', { name: 'members' }).click();
  // `requests` is not allowed and so not drawn, which makes `hands` the next tab to the right.
  await userEvent.keyboard('{ArrowRight}{Enter}');
  view.changeTitle('hands', '(3)');

  // `members` stands here once, from the render: clicking the tab that is already active changes
  // nothing in the model.
  expect(selected).toEqual(['members', 'hands']);
  await expect.element(page.getByRole('tab', { selected: true })).toHaveTextContent('(3)');
});

test('a single tab is hidden and still selected', () => {
  const { view, selected } = showTabs(['members']);
  expect([view.el.checkVisibility(), selected]).toEqual([false, ['members']]);
});
