import type { Logger } from '../../../shared/logging';
import { ProgressBarState } from '../../../shared/records';
import { throttle } from '../../shell/timing/throttle';
import type { ProgressService } from '../progress/ProgressService';

export const REPORT_INTERVAL_MS = 500;

/** Stays below 100, which only the end may report: a size can be wrong, or unknown. */
export function percentOf(bytes: number, totalBytes: number): number {
  return totalBytes > 0 ? Math.min(Math.round((bytes / totalBytes) * 10_000) / 100, 99.99) : 0;
}

/** The bytes that all files of one job have brought. Its end is the last thing that the window hears of it. */
export class JobProgress {
  private current = 0;
  private hasEnded = false;
  private readonly report = throttle((percent: number) => this.show(percent), REPORT_INTERVAL_MS);

  constructor(
    public totalBytes: number,
    private readonly logger: Logger,
    private readonly progress: ProgressService,
  ) {}

  advance(bytes: number): void {
    this.current += bytes;
    if (!this.hasEnded) this.report(percentOf(this.current, this.totalBytes));
  }

  async follow(job: Promise<unknown>): Promise<void> {
    let lastState = ProgressBarState.disabled;
    try {
      await job;
      lastState = ProgressBarState.finished;
    } finally {
      this.hasEnded = true;
      this.report.cancel();
      this.show(lastState);
    }
  }

  private show(percent: number): void {
    if (percent !== ProgressBarState.disabled) this.logger.debug(`Total progress: ${percent}%`);
    this.progress.setState(percent);
  }
}
