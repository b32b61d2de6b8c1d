/*
 * Checks that floating views clean up after themselves. Every sample is opened and closed 50
 * times, and then timers, listeners, subviews, elements, focus and key claims are compared with
 * the state before. A separate test covers a tooltip that is replaced and not closed by its
 * opener.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { channel } from '../core/bus';
import { stageEachTest, watchListeners } from '../testing';
import { floatingSamples } from './floatingSamples';
import { SubviewStore } from './islands';
import { TooltipComponent, TooltipModel } from './tooltip';
import { claimKey } from './view';

const stage = stageEachTest();

afterEach(() => void vi.useRealTimers());

test.each(Object.entries(floatingSamples))(
  'a %s opened and closed 50 times leaves nothing behind',
  async (_kind, open) => {
    const anchor = stage.page.appendChild(document.createElement('button'));
    anchor.focus();
    // These claims lie beneath those of the views and must be the ones left on top at the end.
    for (const key of ['escape', 'enter'] as const) stage.onClose(claimKey(key, 'beneath', () => {}).release);
    const elementCount = document.querySelectorAll('*').length;
    const leftListeners = watchListeners();
    // Animation frames stay real, because the loop waits for them.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });

    for (let round = 0; round < 50; round++) {
      const view = open(anchor);
      // Some are closed at once, others after they have been drawn.
      if (round % 5 === 0) await new Promise(requestAnimationFrame);
      view.remove();
    }

    // What waits for the end of the turn goes with it.
    vi.advanceTimersByTime(0);
    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
    expect(leftListeners()).toEqual([]);
    expect(SubviewStore.getState().subviews.size).toBe(0);
    expect(document.querySelectorAll('*')).toHaveLength(elementCount);
    expect(anchor).toHaveFocus();

    const raised: string[] = [];
    channel('app-channel').on('all', (name) => raised.push(name));
    // Each claim answers one press and is then spent, so the second Escape and the second Enter
    // raise nothing. A claim left behind by a view would show up in this list or keep one of the
    // two from it.
    for (const keyCode of [27, 27, 13, 13]) document.dispatchEvent(new KeyboardEvent('keydown', { keyCode }));
    expect(raised).toEqual(['escape.beneath', 'enter.beneath']);
  },
);

test('a tooltip that takes the place of a permanent one ends it', () => {
  const leftListeners = watchListeners();
  const open = () => new TooltipComponent({ model: new TooltipModel({ text: 'Muted', isPermanent: true }) }).open();
  open();
  // The first tooltip is never removed by the test, so its listeners must go when the second one
  // opens.
  open().remove();
  expect(leftListeners()).toEqual([]);
});
