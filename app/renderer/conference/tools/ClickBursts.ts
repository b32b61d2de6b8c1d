const SETTLING_MS = 200;

/** Runs one action for a burst of clicks, once the user has stopped clicking. */
export class ClickBursts {
  private readonly timers = new Map<string, number>();

  run(action: string, step: () => unknown): void {
    clearTimeout(this.timers.get(action));
    this.timers.set(action, window.setTimeout(step, SETTLING_MS));
  }

  cancel(): void {
    for (const timer of this.timers.values()) clearTimeout(timer);
  }
}
