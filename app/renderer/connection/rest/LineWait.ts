import { connectivityChecker } from '../../core/connectivity';
import { RetryTimer } from '../socket/RetryTimer';

/** Waits until the server is back, and never longer than some seconds: a short outage may have passed unnoticed. */
export class LineWait {
  private readonly pauses = new RetryTimer();

  constructor(private readonly onEnd: () => void) {}

  begin(): this {
    this.pauses.schedule(this.end);
    connectivityChecker.events.on('up', this.end);
    void connectivityChecker.check();
    return this;
  }

  abort(): void {
    this.pauses.cancel();
    connectivityChecker.events.off('up', this.end);
  }

  private readonly end = (): void => {
    this.abort();
    this.onEnd();
  };
}
