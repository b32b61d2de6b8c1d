/** Measured: a splice in one array of 5,000 costs more than all the rest of an event; in a run of this length, nothing. */
const LONGEST_RUN = 64;

/** How many of the sorted items pass a test that holds for a beginning of them. */
function countLeading<Item>(items: Item[], passes: (item: Item) => boolean): number {
  let [low, high] = [0, items.length];
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (passes(items[middle] as Item)) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** A sorted list kept in short runs, none of them empty. No two items may be equal, and none may change while it is in. */
export class SortedRuns<Item> {
  private readonly runs: Item[][] = [];

  constructor(private readonly isBefore: (one: Item, other: Item) => boolean) {}

  /** The first item that fails a test which holds for a beginning of the list. */
  firstBeyond(passes: (item: Item) => boolean): Item | undefined {
    const { run, offset } = this.locate(passes);
    return run[offset];
  }

  indexOf(item: Item): number {
    const { runIndex, offset } = this.locate((other) => this.isBefore(other, item));
    let index = offset;
    for (let earlier = 0; earlier < runIndex; earlier++) index += this.runs[earlier]?.length ?? 0;
    return index;
  }

  slice(start = 0, end = Number.POSITIVE_INFINITY): Item[] {
    let passed = 0;
    return this.runs.flatMap((run) => {
      const [from, to] = [Math.max(0, start - passed), Math.max(0, end - passed)];
      passed += run.length;
      return run.slice(from, to);
    });
  }

  insert(item: Item): void {
    const { run, runIndex, offset } = this.locate((other) => this.isBefore(other, item));
    if (run.length === 0) this.runs.push(run);
    run.splice(offset, 0, item);
    if (run.length > LONGEST_RUN) this.runs.splice(runIndex + 1, 0, run.splice(LONGEST_RUN / 2));
  }

  remove(item: Item): void {
    const { run, runIndex, offset } = this.locate((other) => this.isBefore(other, item));
    run.splice(offset, 1);
    if (run.length === 0) this.runs.splice(runIndex, 1);
  }

  clear(): void {
    this.runs.length = 0;
  }

  private locate(passes: (item: Item) => boolean): { run: Item[]; runIndex: number; offset: number } {
    const passedRuns = countLeading(this.runs, (each) => passes(each[each.length - 1] as Item));
    const runIndex = Math.max(0, Math.min(passedRuns, this.runs.length - 1));
    const run = this.runs[runIndex] ?? [];
    // A page of the list comes in its order, each item behind all others.
    return { run, runIndex, offset: passedRuns > runIndex ? run.length : countLeading(run, passes) };
  }
}
