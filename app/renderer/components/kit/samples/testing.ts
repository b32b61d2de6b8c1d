import { act } from 'react';
import { onTestFinished, vi } from 'vitest';

/** Runs the work and everything that components do in answer to it. */
export async function settle(work: () => unknown): Promise<void> {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  try {
    await act(async () => void work());
  } finally {
    vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false);
  }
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
