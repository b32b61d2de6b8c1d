import { afterEach, expect, test, vi } from 'vitest';
import { channel } from '../core/bus';
import { stageEachTest } from '../testing';
import { floatingSamples } from './floatingSamples';
import { SubviewStore } from './islands';
import { claimKey } from './view';

const stage = stageEachTest();

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** The event types of the listeners that were added from now on and are still there. */
function watchListeners(target: EventTarget): () => string[] {
  const added = vi.spyOn(target, 'addEventListener');
  const removed = vi.spyOn(target, 'removeEventListener');
  const capture = (options?: boolean | EventListenerOptions) =>
    Boolean(typeof options === 'object' ? options.capture : options);

  return () =>
    added.mock.calls
      .filter(([, , options]) => !(typeof options === 'object' && options.signal?.aborted))
      .filter(([type, listener, options]) =>
        removed.mock.calls.every(
          (call) => call[0] !== type || call[1] !== listener || capture(call[2]) !== capture(options),
        ),
      )
      .map(([type]) => type);
}

test.each(Object.entries(floatingSamples))(
  'a %s opened and closed 50 times leaves nothing behind',
  async (_kind, open) => {
    const anchor = stage.page.appendChild(document.createElement('button'));
    anchor.focus();
    for (const key of ['escape', 'enter'] as const) stage.onClose(claimKey(key, 'beneath', () => {}).release);
    const elementCount = document.querySelectorAll('*').length;
    const watchers = [document, window].map(watchListeners);
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });

    for (let round = 0; round < 50; round++) {
      const view = open(anchor);
      // Some are closed at once, others after they have been drawn.
      if (round % 5 === 0) await new Promise(requestAnimationFrame);
      view.remove();
    }

    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
    expect(watchers.flatMap((remaining) => remaining())).toEqual([]);
    expect(SubviewStore.getState().subviews.size).toBe(0);
    expect(document.querySelectorAll('*')).toHaveLength(elementCount);
    expect(anchor).toHaveFocus();

    const raised: string[] = [];
    channel('app-channel').on('all', (name) => raised.push(name));
    for (const keyCode of [27, 27, 13, 13]) document.dispatchEvent(new KeyboardEvent('keydown', { keyCode }));
    expect(raised).toEqual(['escape.beneath', 'enter.beneath']);
  },
);
