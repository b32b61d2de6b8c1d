/*
 * Opens and closes each modal type, the menu and a toast 50 times, then checks that the page has
 * as many elements as before and that no listeners are left. An Escape handler registered beneath
 * must then receive the key, which it would not if a closed piece still claimed it.
 */
import { userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { channel } from '../../core/bus';
import { stageEachTest, watchListeners } from '../../testing';
import { addToast, closeMenu, MODAL_TYPE, ModalsStore, openMenu, removeToast } from '.';
import { settle } from './samples/testing';

stageEachTest();

/** Each opens its piece and returns the way to close it. */
const openers: Record<string, () => () => void> = {
  ...Object.fromEntries(
    Object.values(MODAL_TYPE).map((name) => [
      name,
      () => {
        // Only the opening matters here, so a rejection of the modal's promise is swallowed rather
        // than left unhandled.
        ModalsStore.getState()
          .openModal(name)
          .catch(() => {});
        return () => ModalsStore.getState().closeModal(name);
      },
    ]),
  ),
  menu() {
    openMenu({ x: 50, y: 50, items: [{ id: 1, label: 'Reply' }], subview: () => 'Reactions' });
    return closeMenu;
  },
  toast() {
    const id = addToast({ children: 'Hello' });
    return () => removeToast(id);
  },
};

test.each(Object.entries(openers))('%s leaves nothing behind after 50 openings', async (_, open) => {
  const beneath = vi.fn();
  appStateManager.addEscapedEvent('chat');
  channel('app-channel').on('escape.chat', beneath);
  const elementCount = () => document.body.querySelectorAll('*').length;
  // Both baselines are taken after the Escape handler is in place, so that it doesn't count as a
  // leak.
  const before = elementCount();
  const leftListeners = watchListeners();

  for (let round = 0; round < 50; round++) {
    let close = () => {};
    await settle(() => {
      close = open();
    });
    // An opener that shows nothing would otherwise pass the leak check without testing anything.
    expect(elementCount()).toBeGreaterThan(before);
    await settle(close);
  }

  expect([elementCount(), leftListeners()]).toEqual([before, []]);
  // An Escape right after something has gone by itself is still meant for that. Whoever has pressed a key since has seen it.
  await userEvent.keyboard('{Shift}{Escape}');
  expect(beneath).toHaveBeenCalledOnce();
});
