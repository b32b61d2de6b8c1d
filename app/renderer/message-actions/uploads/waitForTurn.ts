import { once } from 'underscore';

/** The engine opens six connections to a server. While uploads held them all, no chat opened before one had ended. */
const MAX_AT_ONCE = 4;

let runningCount = 0;
const waiting: (() => void)[] = [];

/** Until a file's bytes may leave. Answers the way to let the next ones go, which must be called in the end. */
export async function waitForTurn(): Promise<() => void> {
  if (runningCount < MAX_AT_ONCE) runningCount += 1;
  else await new Promise<void>((resolve) => waiting.push(resolve));
  return once(() => {
    const next = waiting.shift();
    if (next) next();
    else runningCount -= 1;
  });
}
