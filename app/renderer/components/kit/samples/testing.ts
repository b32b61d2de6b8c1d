import { flushSync } from 'react-dom';
import { onTestFinished, vi } from 'vitest';

/** Runs the work and everything that components do in answer to it. */
export async function settle(work: () => unknown): Promise<void> {
  flushSync(() => void work());
  // The library does what is less urgent by messages to itself, and each may lead to another.
  for (let turn = 0; turn < 20; turn++) await nextMessage();
}

function nextMessage(): Promise<unknown> {
  const { port1, port2 } = new MessageChannel();
  return new Promise((resolve) => {
    port1.onmessage = resolve;
    port2.postMessage(undefined);
  });
}

/** Stops the timers for the running test. The returned function lets so many milliseconds pass. */
export function stopClock(): (ms: number) => Promise<void> {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  return (ms) => settle(() => vi.advanceTimersByTime(ms));
}

/** What the running test writes to the error console, as text. */
export function catchErrorLog(): () => string {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  return () => log.mock.calls.flat().join(' ');
}
