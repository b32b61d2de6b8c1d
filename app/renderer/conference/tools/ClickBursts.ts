const SETTLING_MS = 200;

interface Burst {
  timer: number;
  hasRun: boolean;
}

/** One action for a burst of clicks, once the user has stopped clicking. What has to end at once waits for nothing. */
export class ClickBursts {
  private readonly bursts = new Map<string, Burst>();

  run(action: string, step: () => unknown, isUrgent = false): void {
    const before = this.bursts.get(action);
    clearTimeout(before?.timer);
    const hasRun = isUrgent || before?.hasRun === true;
    const settle = () => {
      this.bursts.delete(action);
      if (!hasRun) step();
    };
    this.bursts.set(action, { hasRun, timer: window.setTimeout(settle, SETTLING_MS) });
    if (isUrgent && !before?.hasRun) step();
  }

  cancel(): void {
    for (const { timer } of this.bursts.values()) clearTimeout(timer);
  }
}
