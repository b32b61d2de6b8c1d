interface Throttled<Value> {
  (value: Value): void;
  /** Forgets a value that is being held. */
  cancel(): void;
}

/** The first value of a burst passes at once; of those that follow, the latest passes when the wait is over. */
export function throttle<Value>(run: (value: Value) => void, waitMs: number): Throttled<Value> {
  let timer: NodeJS.Timeout | undefined;
  let held: { value: Value } | undefined;
  const cancel = () => {
    clearTimeout(timer);
    timer = undefined;
    held = undefined;
  };
  const offer = (value: Value) => {
    if (timer) {
      held = { value };
      return;
    }
    timer = setTimeout(() => {
      const latest = held;
      cancel();
      if (latest) offer(latest.value);
    }, waitMs);
    run(value);
  };
  return Object.assign(offer, { cancel });
}
