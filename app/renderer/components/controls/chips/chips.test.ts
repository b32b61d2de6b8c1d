/*
 * Runs the chip list in a browser against a real collection: removal, icons, hints, scrolling and
 * the request for more items. The helper plays the owner, so its removal callback notes the name
 * and takes the item out of the collection. Several tests render a second time on purpose, to show
 * that nothing is reported twice or lost.
 */
import { page } from '@vitest/browser/context';
import Backbone from 'backbone';
import { expect, test, vi } from 'vitest';
import { IconRegistry, iconList } from '../../../../ui/icon';
import { injector } from '../../../core/injector';
import { stageEachTest } from '../../../testing';
import { ChipListComponent, ChipModel } from '.';

const stage = stageEachTest();
const person = (name: string, status = 'member') => ({ id: name, name, status, isSelected: true });
const names = () => [...stage.page.querySelectorAll('.chip__text')].map((chip) => chip.textContent);

function showChips(people: object[]) {
  // Set before the list is built, because chips ask the injector for the registry while drawing.
  // Only "admin" has an icon in this namespace, so a "member" shows none.
  injector.set('icon.registry', new IconRegistry({ ...iconList, role: { admin: () => '<svg></svg>' } }));
  const items = new Backbone.Collection(people);
  const removed: string[] = [];
  const handleIntersection = vi.fn();
  const model = new ChipModel({
    items,
    handleIntersection,
    getChipNote: (item) => item.get('position'),
    getChipIcon: (item) => ({ iconType: item.get('status'), iconNamespace: 'role' }),
    handleChipRemoved: (item) => {
      removed.push(item.get('name'));
      // This makes the collection raise "remove", on which the list slides away once nothing is
      // left.
      items.remove(item);
    },
  });
  const list = stage.show(new ChipListComponent({ model, el: document.createElement('ul') }));
  return { list, items, removed, handleIntersection };
}

test('each chip that leaves is reported once, and the empty list slides away', async () => {
  const { list, items, removed } = showChips([person('Anna'), person('Ben')]);
  list.render();
  // Ben leaves by a change of his attribute and Anna by her button, so both ways into the removal
  // are covered.
  items.get('Ben').set('isSelected', false);
  await page.getByRole('button', { name: 'Remove Anna' }).click();

  expect([removed, names()]).toEqual([['Ben', 'Anna'], []]);
  await expect.poll(() => list.el.checkVisibility()).toBe(false);
});

test('a role icon follows the status and survives a new render', () => {
  const { list, items } = showChips([person('Anna', 'admin'), person('Ben')]);
  const iconCount = () => list.$('.js-chip-icon svg').length;
  list.render();
  // Anna's icon was stored on the item by the first render and doesn't change in the second, so it
  // has to be drawn without an event.
  expect(iconCount()).toBe(1);
  items.get('Ben').set('status', 'admin');
  expect(iconCount()).toBe(2);
});

test('two of one name differ by their hints', () => {
  // The second Ben needs another id, as a Backbone collection skips a model whose id it already
  // holds.
  const { list } = showChips([person('Ben'), { ...person('Ben'), id: 'other', position: 'Lawyer' }]);
  list.render();
  const hints = [...stage.page.querySelectorAll('.chip__text')].map((chip) => chip.getAttribute('data-melbo-title'));
  expect(hints).toEqual(['Ben', 'Ben, Lawyer']);
});

test('the chip that the user has just added is in sight', async () => {
  const { items } = showChips(Array.from({ length: 30 }, (_, index) => person(`Person ${index}`)));
  const isInSight = (name: string) => {
    const chip = [...stage.page.querySelectorAll('.chip')].find(({ textContent }) => textContent?.includes(name));
    const list = stage.page.querySelector('ul')?.getBoundingClientRect();
    const place = chip?.getBoundingClientRect();
    // Only the left and right edges are compared, so the test speaks of horizontal scrolling
    // alone.
    return Boolean(list && place && place.left >= list.left && place.right <= list.right);
  };
  // Twenty chips come at once and the other ten with the next frame, hence the poll.
  await expect.poll(() => names()).toHaveLength(30);
  // One more frame restores the full allowance of twenty. Otherwise the addition below would count
  // as part of the batch and not be scrolled to.
  await new Promise(requestAnimationFrame);
  expect(isInSight('Person 29')).toBe(false);
  items.add(person('Newest'));
  await expect.poll(() => isInSight('Newest')).toBe(true);
});

test('a batch of additions asks for more once, when its last chip is in view', async () => {
  const { items, handleIntersection } = showChips([]);
  items.add([person('Ben'), person('Cleo')]);
  // Prepended, so Cleo remains the last chip and is the one observed. The cast is there because
  // Backbone's options don't know `direction`.
  items.add(person('Anna'), { direction: 'prepend' } as Backbone.AddOptions);

  expect(names()).toEqual(['Anna', 'Ben', 'Cleo']);
  // Both additions fall within the delay and the second restarts the timer, so three chips lead to
  // a single call.
  await expect.poll(() => handleIntersection.mock.calls.length).toBe(1);
});
