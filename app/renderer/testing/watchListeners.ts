import { onTestFinished, vi } from 'vitest';

const isCapturing = (options?: boolean | EventListenerOptions) =>
  Boolean(typeof options === 'object' ? options.capture : options);

/** Gives the event types of the listeners that were put on the document or the window from now on and are still there. */
export function watchListeners(): () => string[] {
  const spies = [document, window].map((target: EventTarget) => ({
    added: vi.spyOn(target, 'addEventListener'),
    removed: vi.spyOn(target, 'removeEventListener'),
  }));
  onTestFinished(() => {
    for (const spy of spies.flatMap(Object.values)) spy.mockRestore();
  });

  return () =>
    spies.flatMap(({ added, removed }) =>
      added.mock.calls
        .filter(([, , options]) => !(typeof options === 'object' && options.signal?.aborted))
        .filter(([type, listener, options]) =>
          removed.mock.calls.every(
            (call) => call[0] !== type || call[1] !== listener || isCapturing(call[2]) !== isCapturing(options),
          ),
        )
        .map(([type]) => type),
    );
}
