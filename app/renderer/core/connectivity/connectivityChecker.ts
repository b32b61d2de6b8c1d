import { createEvents } from '../bus';

const FIRST_RETRY_MS = 3000;
const RETRY_MS = 10_000;
const PROBE_TIMEOUT_MS = 10_000;

/**
 * Probes one address and raises "down" when it stops answering and "up" when it answers again.
 * "up" only ever follows a "down" of the same address: the page reloads on it, and must not reload for ever.
 */
class ConnectivityChecker {
  readonly events = createEvents();
  isDown = false;
  private watch?: { url: string; stopped: AbortController; isProbing: boolean };
  private retryTimer?: ReturnType<typeof setTimeout>;

  /** Forgets the address before, and probes at once. */
  start(url: string): void {
    this.stop();
    const stopped = new AbortController();
    this.watch = { url, stopped, isProbing: false };
    for (const name of ['online', 'offline']) addEventListener(name, () => this.check(), { signal: stopped.signal });
    void this.check();
  }

  stop(): void {
    clearTimeout(this.retryTimer);
    this.watch?.stopped.abort();
    this.watch = undefined;
    this.isDown = false;
  }

  /** No return will be reported. For whoever has had an answer since, and has asked for everything afresh. */
  forgetOutage(): void {
    this.isDown = false;
    void this.check();
  }

  /** Probes now. For whoever saw a request end without an HTTP status. */
  async check(): Promise<void> {
    const { watch } = this;
    if (!watch || watch.isProbing) return;

    clearTimeout(this.retryTimer);
    watch.isProbing = true;
    const isAnswering = await probe(watch.url, watch.stopped.signal);
    watch.isProbing = false;
    if (watch !== this.watch) return;

    const wasDown = this.isDown;
    this.isDown = !isAnswering;
    if (this.isDown) this.retryTimer = setTimeout(() => this.check(), wasDown ? RETRY_MS : FIRST_RETRY_MS);
    if (this.isDown !== wasDown) this.events.trigger(this.isDown ? 'down' : 'up');
  }
}

async function probe(url: string, stopped: AbortSignal): Promise<boolean> {
  try {
    const signal = AbortSignal.any([stopped, AbortSignal.timeout(PROBE_TIMEOUT_MS)]);
    // A 5xx is a proxy answering for a server that is away.
    return (await fetch(url, { cache: 'no-store', signal })).status < 500;
  } catch {
    return false;
  }
}

export const connectivityChecker = new ConnectivityChecker();
