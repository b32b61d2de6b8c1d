import { createDeferred } from '../../../shared/createDeferred';
import { XHR_READY_STATE } from '../../core/consts';
import type { RequestFailure } from './requests';

/** One request as its caller sees it, whether it is waiting for a token, on its way, or being repeated. */
export class RequestHandle<Body = unknown> implements PromiseLike<Body> {
  readyState: number = XHR_READY_STATE.OPENED;
  isAborted = false;
  /** The attempt that is on its way, if any. */
  attempt?: { abort(): void };
  private readonly outcome = createDeferred<Body>();

  constructor(private readonly listener: { onAbort(): void; onEnd(): void }) {
    // Most callers use the callbacks and never look at the promise.
    this.outcome.catch(() => {});
  }

  get hasEnded(): boolean {
    return this.readyState === XHR_READY_STATE.DONE;
  }

  /** After the end it still keeps a lost request from being replayed, and cancels a replay that has begun. */
  abort(): void {
    if (this.isAborted) return;
    this.isAborted = true;
    const wasOpen = !this.hasEnded;
    this.attempt?.abort();
    if (wasOpen) this.listener.onAbort();
  }

  resolve(body: Body, callback?: () => void): void {
    this.end(() => this.outcome.resolve(body), callback);
  }

  reject(failure: RequestFailure, callback?: () => void): void {
    this.end(() => this.outcome.reject(failure), callback);
  }

  // biome-ignore lint/suspicious/noThenProperty: callers await the handle
  readonly then: Promise<Body>['then'] = (onFulfilled, onRejected) => this.outcome.then(onFulfilled, onRejected);

  readonly catch: Promise<Body>['catch'] = (onRejected) => this.outcome.catch(onRejected);

  private end(settle: () => void, callback?: () => void): void {
    if (this.hasEnded) return;
    this.readyState = XHR_READY_STATE.DONE;
    settle();
    try {
      callback?.();
    } finally {
      this.listener.onEnd();
    }
  }
}
