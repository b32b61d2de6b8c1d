const PAUSES_MS = [1000, 2000, 5000, 10_000];

/** One pending retry at a time, each after a longer pause than the last. */
export class RetryTimer {
  private retries = 0;
  private timer?: ReturnType<typeof setTimeout>;

  constructor(private readonly isFirstAtOnce = false) {}

  get isPending(): boolean {
    return this.timer !== undefined;
  }

  schedule(retry: () => void): void {
    this.cancel();
    const step = this.isFirstAtOnce ? this.retries - 1 : this.retries;
    this.retries += 1;
    const run = () => {
      this.timer = undefined;
      retry();
    };
    if (step < 0) retry();
    else this.timer = setTimeout(run, PAUSES_MS[Math.min(step, PAUSES_MS.length - 1)]);
  }

  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }

  /** After a success: the next failure starts from the shortest pause. */
  reset(): void {
    this.cancel();
    this.retries = 0;
  }
}
