/**
 * Runs once calls have paused for the wait: with 100 ms, calls at 0 and 60 run once, at 160.
 * Flushing without a waiting call does nothing.
 */
interface Debounced {
  (): void;
  /** Runs a waiting call now. */
  flush(): void;
}

export function debounce(run: () => void, waitMs: number): Debounced {
  let timer: NodeJS.Timeout | undefined;
  const flush = () => {
    if (!timer) return;
    clearTimeout(timer);
    timer = undefined;
    run();
  };
  const schedule = () => {
    clearTimeout(timer);
    timer = setTimeout(flush, waitMs);
  };
  return Object.assign(schedule, { flush });
}
