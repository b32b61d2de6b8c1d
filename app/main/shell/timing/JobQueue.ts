/** Each job starts when the one before it has ended, however that ended. */
export class JobQueue {
  private last: Promise<unknown> = Promise.resolve();

  add<Result>(job: () => Promise<Result>): Promise<Result> {
    const outcome = this.last.then(job);
    this.last = outcome.catch(() => {});
    return outcome;
  }

  /** Waits for the jobs that were added so far. */
  async drain(): Promise<void> {
    await this.last;
  }
}
