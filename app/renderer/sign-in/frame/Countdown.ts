import { ONE_SECOND_DURATION_INTERVAL } from '../../core/consts';
import { formatClock } from '../../core/formats';

/** Counts down to 00:00 and ends one second later. Every step is announced. */
export class Countdown {
  secondsLeft = 0;
  private interval?: number;

  constructor(private readonly onChange: () => void) {}

  get isRunning(): boolean {
    return this.interval !== undefined;
  }

  /** Minutes and seconds, as in "01:30". Nothing while it doesn't run. */
  get text(): string | undefined {
    return this.isRunning ? formatClock(Math.floor(this.secondsLeft / 60), this.secondsLeft % 60) : undefined;
  }

  /** A countdown that runs already goes on as it is. */
  start(seconds: number): void {
    if (this.isRunning) return;
    this.secondsLeft = seconds;
    this.interval = window.setInterval(() => this.tick(), ONE_SECOND_DURATION_INTERVAL);
    this.onChange();
  }

  end(): void {
    this.stop();
    this.onChange();
  }

  /** Like `end`, but nobody is told. */
  stop(): void {
    clearInterval(this.interval);
    this.interval = undefined;
    this.secondsLeft = 0;
  }

  private tick(): void {
    if (this.secondsLeft <= 0) {
      this.end();
      return;
    }
    this.secondsLeft -= 1;
    this.onChange();
  }
}
