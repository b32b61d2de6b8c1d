/** No answer is older when it comes: its request would have ended before. */
const SLOWEST_ANSWER_MS = 30_000;

/** In the year 2001. A smaller figure is no time in milliseconds. */
const EARLIEST_MS = 1e12;

/**
 * The server's clock, for whatever stands beside the server's times: the user's own may be hours wrong. Each answer
 * says when it was written, and the quickest answer is nearest to the truth.
 */
class ServerTime {
  private aheadMs?: number;

  /** Before the first answer it is the time of this machine. */
  now(): number {
    return Date.now() + (this.aheadMs ?? 0);
  }

  /** Takes the time at which an answer was written that has just come. */
  note(writtenAt: unknown): void {
    if (typeof writtenAt !== 'number' || !(writtenAt > EARLIEST_MS)) return;
    const aheadMs = writtenAt - Date.now();
    const slowerByMs = (this.aheadMs ?? aheadMs) - aheadMs;
    // Beyond that one of the clocks has been set.
    if (slowerByMs <= 0 || slowerByMs > SLOWEST_ANSWER_MS) this.aheadMs = aheadMs;
  }

  /** Another server answers from now on. */
  forget(): void {
    this.aheadMs = undefined;
  }
}

export const serverTime = new ServerTime();
