/*
 * Flips a switch by pointer, by setCheck and by key, and checks that setCheck alone does not reach
 * onToggle.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { stageEachTest } from '../../../testing';
import { SwitchComponent, SwitchInputModel } from '.';

const stage = stageEachTest();

test("only the user's flips are reported, also after the owner has put one back", async () => {
  const onToggle = vi.fn();
  const view = stage.show(new SwitchComponent({ model: new SwitchInputModel({ title: 'Mute', onToggle }) }));
  const control = page.getByRole('switch', { name: 'Mute' });
  await page.getByText('Mute').click();
  view.setCheck(false);
  await expect.element(control).not.toBeChecked();

  // Two spaces flip the switch on and off again, starting from the off that setCheck left.
  await userEvent.keyboard('  ');
  expect(onToggle.mock.calls.flat()).toEqual([true, true, false]);
});
