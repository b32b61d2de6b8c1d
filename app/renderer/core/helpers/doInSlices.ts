const SLICE_MS = 3;
/** A page out of sight is never idle. */
const PAUSE_MS = 500;

const tasks: (() => boolean)[] = [];

const goOn = () => requestIdleCallback(takeSlice, { timeout: PAUSE_MS });

function takeSlice(): void {
  const until = performance.now() + SLICE_MS;
  try {
    for (let task = tasks.shift(); task; task = performance.now() < until ? tasks.shift() : undefined) {
      if (task()) tasks.unshift(task);
    }
  } finally {
    if (tasks.length > 0) goOn();
  }
}

/**
 * Calls the task until it answers that nothing is left: a few milliseconds at a time, while the page has nothing else to do,
 * and after all that was handed in before.
 */
export function doInSlices(task: () => boolean): void {
  tasks.push(task);
  if (tasks.length === 1) goOn();
}
