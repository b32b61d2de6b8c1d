import { sortBy } from 'underscore';

/** The engine opens six connections to a server. While uploads held them all, no chat opened before one had ended. */
const MAX_AT_ONCE = 4;
/** The last place changes hands quickly. Behind four videos a photo would wait for minutes. */
const MAX_LONG_AT_ONCE = 3;
export const LONG_BYTES = 20_000_000;

interface Turn {
  number: number;
  isLong: boolean;
  begin(): void;
}

const running = new Set<Turn>();
const waiting = new Set<Turn>();

function beginNext(): void {
  const longCount = [...running].filter(({ isLong }) => isLong).length;
  const ready = [...waiting].filter(({ isLong }) => !isLong || longCount < MAX_LONG_AT_ONCE);
  // One that has broken off goes on before those that were sent after it.
  const [next] = sortBy(ready, 'number');
  if (!next || running.size >= MAX_AT_ONCE) return;
  waiting.delete(next);
  running.add(next);
  next.begin();
}

/** Until a file's bytes may leave. Answers the way to let the next ones go, which must be called in the end. */
export async function waitForTurn(sizeBytes: number, number: number): Promise<() => void> {
  const turn = { number, isLong: sizeBytes > LONG_BYTES, begin: () => {} };
  await new Promise<void>((resolve) => {
    turn.begin = resolve;
    waiting.add(turn);
    beginNext();
  });
  return () => {
    if (running.delete(turn)) beginNext();
  };
}
