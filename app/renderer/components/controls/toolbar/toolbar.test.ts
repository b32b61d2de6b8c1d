/*
 * Runs the toolbar in a real browser, once for its behaviour and once for its layout. The first
 * test follows a selection from empty to two entries, through the bar, the menu and Cancel. The
 * second measures whether a long count still fits.
 */
import { page } from '@vitest/browser/context';
import Backbone from 'backbone';
import { expect, test } from 'vitest';
import { stageEachTest, visibleLines } from '../../../testing';
import { ToolbarComponent, ToolbarModel } from '.';

const stage = stageEachTest();
const button = (name: string) => page.getByRole('button', { name });

test('counts the selection and offers its actions, in the bar and in the menu', async () => {
  const ran: string[] = [];
  const selectedCollection = new Backbone.Collection();
  const model = new ToolbarModel({
    items: [{ option: 'forward', title: 'Forward', action: () => ran.push('forward') }],
    selectedCollection,
    resetSelected: () => ran.push('reset'),
    getPluralValue: (count) => (count === 1 ? 'photo' : 'photos'),
  });
  const toolbar = stage.show(new ToolbarComponent({ model }));
  // With nothing selected there is no visible text, and the more button cannot be found by its
  // role.
  expect([visibleLines(toolbar.el), button('More').query()]).toEqual([[], null]);

  selectedCollection.add([{}, {}]);
  await expect.element(page.getByText('2 photos')).toBeVisible();
  await button('Forward').click();
  await button('More').click();
  await page.getByRole('menuitem', { name: 'Forward' }).click();
  await button('Cancel').click();
  // One `forward` comes from the bar and one from the menu. `resetSelected` just records its call
  // here, so the two entries stay selected and the more button is still there for the next step.
  expect(ran).toEqual(['forward', 'forward', 'reset']);

  await button('More').click();
  // The menu is open at this point, so the toolbar has to take it along.
  toolbar.remove();
  expect(document.querySelector('.context-menu__box')).toBeNull();
});

test('the longest count stands whole beside three actions in the info panel', () => {
  const items = ['download', 'forward', 'delete'].map((option) => ({
    option,
    title: option,
    icon: { iconType: 'check', iconNamespace: 'actions' },
  }));
  const selectedCollection = new Backbone.Collection();
  const model = new ToolbarModel({
    items,
    selectedCollection,
    resetSelected() {},
    getPluralValue: () => 'видеофайлов',
  });
  const { el } = stage.show(new ToolbarComponent({ model }));
  el.style.width = '280px';
  selectedCollection.add(Array.from({ length: 12 }, () => ({})));
  const count = el.querySelector('.toolbar__count');
  // `scrollWidth` exceeds `clientWidth` when text is cut off, so equal values mean that "12
  // видеофайлов" fits.
  expect(count?.scrollWidth).toBe(count?.clientWidth);
});
