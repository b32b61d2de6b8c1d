const LONGEST_CATCH_UP_MS = 400;

/** Calls `beat` with its number by the clock, however late timers come. After a long stall the missed ones are left out. */
export function metronome(periodMs: number, beat: (count: number) => void): () => void {
  const startedAt = performance.now();
  let count = 0;
  const timer = setInterval(() => {
    const elapsedMs = performance.now() - startedAt;
    count = Math.max(count, Math.floor((elapsedMs - LONGEST_CATCH_UP_MS) / periodMs));
    while (count * periodMs <= elapsedMs) beat(count++);
  }, 10);
  return () => clearInterval(timer);
}
