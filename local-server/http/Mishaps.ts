import type { Answer } from './answers';

/** Which requests a knob applies to: those whose path ends in `path`. */
export interface RequestMatch {
  path: string;
  method?: string;
}

export type Outcome = Answer | 'drop';

/** The bad luck that tests have ordered: wrong answers, dropped lines, slow or withheld answers. */
export class Mishaps {
  delayMs = 0;
  private planned: (RequestMatch & { outcome: Outcome; times: number })[] = [];
  private heldPaths: string[] = [];
  private waiting: (() => void)[] = [];

  plan(match: RequestMatch, outcome: Outcome, times: number): void {
    this.planned.push({ ...match, outcome, times });
  }

  hold(path: string): void {
    this.heldPaths.push(path);
  }

  release(): void {
    this.heldPaths = [];
    for (const resume of this.waiting.splice(0)) resume();
  }

  clear(): void {
    this.delayMs = 0;
    this.planned = [];
    this.release();
  }

  async wait(path: string): Promise<void> {
    if (this.delayMs > 0) await new Promise((resolve) => setTimeout(resolve, this.delayMs));
    if (this.heldPaths.some((held) => path.endsWith(held))) {
      await new Promise<void>((resolve) => this.waiting.push(resolve));
    }
  }

  take(method: string, path: string): Outcome | undefined {
    const mishap = this.planned.find(
      (plan) => plan.times > 0 && path.endsWith(plan.path) && (plan.method ?? method) === method,
    );
    if (mishap) mishap.times -= 1;
    return mishap?.outcome;
  }
}
