/*
 * Queues failures ordered in advance and hands them out as matching traffic comes by. Orders enter
 * through plan, hold, swallow and withhold; take, wait, swallows and withholds look for one that
 * fits. Except for wait, looking uses the order up, so asking twice about one request or event can
 * spend two orders.
 */
import type { Answer } from './http/answers';

/** Which requests a knob applies to: those whose path ends in `path`. */
export interface RequestMatch {
  path: string;
  method?: string;
}

/** "lose" carries the request out and drops its answer. */
type Outcome = Answer | 'drop' | 'lose';

/** The bad luck that tests have ordered: wrong answers, dropped lines, slow or withheld answers, lost events. */
export class Mishaps {
  delayMs = 0;
  socketLoginRefusals: number[] = [];
  private swallowed: string[] = [];
  private withheld: { event: string; userId?: string }[] = [];
  private planned: (RequestMatch & { outcome: Outcome; times: number })[] = [];
  private heldPaths: string[] = [];
  private waiting: (() => void)[] = [];

  plan(match: RequestMatch, outcome: Outcome, times: number): void {
    this.planned.push({ ...match, outcome, times });
  }

  hold(path: string): void {
    this.heldPaths.push(path);
  }

  swallow(event: string): void {
    this.swallowed.push(event);
  }

  withhold(event: string, userId?: string): void {
    this.withheld.push({ event, userId });
  }

  swallows(event: string): boolean {
    return takeFirst(this.swallowed, (name) => name === event);
  }

  /**
   * Spent per line, not per event: with one order, a user on two lines misses the event on the
   * first and gets it on the second.
   */
  withholds(event: string, userId: string): boolean {
    return takeFirst(this.withheld, (plan) => plan.event === event && (plan.userId ?? userId) === userId);
  }

  release(): void {
    this.heldPaths = [];
    for (const resume of this.waiting.splice(0)) resume();
  }

  /**
   * Ends in release, since a request still waiting would otherwise never go on.
   */
  clear(): void {
    this.delayMs = 0;
    this.planned = [];
    this.socketLoginRefusals = [];
    this.swallowed = [];
    this.withheld = [];
    this.release();
  }

  /**
   * The delay comes first, so a path that is held while a request is being delayed stops that
   * request too.
   */
  async wait(path: string): Promise<void> {
    if (this.delayMs > 0) await new Promise((resolve) => setTimeout(resolve, this.delayMs));
    if (this.heldPaths.some((held) => path.endsWith(held))) {
      await new Promise<void>((resolve) => this.waiting.push(resolve));
    }
  }

  take(method: string, path: string): Outcome | undefined {
    // A spent plan stays in the list and is passed over: with times 2 it meets two requests, and
    // the third gets the next fitting plan or none.
    const mishap = this.planned.find(
      (plan) => plan.times > 0 && path.endsWith(plan.path) && (plan.method ?? method) === method,
    );
    if (mishap) mishap.times -= 1;
    return mishap?.outcome;
  }
}

function takeFirst<Item>(items: Item[], fits: (item: Item) => boolean): boolean {
  const index = items.findIndex(fits);
  if (index >= 0) items.splice(index, 1);
  return index >= 0;
}
