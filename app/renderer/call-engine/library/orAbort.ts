/** Waits no longer than until `signal` aborts. What arrives after that is handed to `undo`. */
export function orAbort<Result>(
  promise: Promise<Result>,
  signal: AbortSignal,
  undo: (late: Result) => void = () => {},
): Promise<Result> {
  return new Promise((resolve, reject) => {
    const giveUp = () => reject(signal.reason);
    if (signal.aborted) giveUp();
    signal.addEventListener('abort', giveUp, { once: true });
    promise
      .then((result) => (signal.aborted ? undo(result) : resolve(result)), reject)
      .finally(() => signal.removeEventListener('abort', giveUp));
  });
}
