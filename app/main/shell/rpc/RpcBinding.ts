/*
 * Runs a page's calls and subscriptions on a router and sends stream results back as notices
 * tagged with the subscription's id. An entry in the subscriptions map is what makes a stream
 * live: notices pass while it stands, and removing it silences the stream. Navigation to a new
 * document or a crash empties the map; release does so too and also drops the page listeners.
 */
import type { Contents, Off } from '../../../runtime/api';
import { IpcRpcEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { type RpcCall, RpcError, type RpcFailure, type RpcOutcome, type RpcSubscription } from '../../../shared/rpc';
import { sendToPage } from '../channels';
import type { Router } from './Router';

/** One router, open for one page. No subscription outlives the document that made it. */
export class RpcBinding {
  private readonly subscriptions = new Map<string, { stop?: Off }>();
  private readonly cleanUps: Off[];

  constructor(
    private readonly logger: Logger,
    private readonly page: Contents,
    readonly router: Router,
    onRelease: () => void,
  ) {
    this.cleanUps = [
      onRelease,
      page.on('navigated', ({ isTopFrame, isInPage }) => isTopFrame && !isInPage && this.unsubscribeAll()),
      page.on('crashed', () => this.unsubscribeAll()),
      page.on('destroyed', () => this.release()),
    ];
  }

  async call({ kind, path, input }: RpcCall): Promise<RpcOutcome> {
    try {
      return { data: await this.router.run(kind, path, input) };
    } catch (error) {
      return { error: this.report(path, error) };
    }
  }

  async subscribe({ id, path, input }: RpcSubscription): Promise<void> {
    this.unsubscribe(id);
    const subscription: { stop?: Off } = {};
    // Entered before the router runs, so data emitted while the stream is starting already counts
    // as live.
    this.subscriptions.set(id, subscription);
    // Compares the object, not the id: when the same id is subscribed anew during a slow start,
    // the old stream finds another entry and falls silent.
    const isLive = () => this.subscriptions.get(id) === subscription;
    const notify = (outcome: RpcOutcome) => isLive() && sendToPage(this.page, IpcRpcEvent.notice, { id, ...outcome });
    try {
      subscription.stop = (await this.router.run('subscription', path, input, (data) => notify({ data }))) as Off;
      // A stream may take long to begin, and the page may have given up meanwhile.
      if (!isLive()) subscription.stop();
    } catch (error) {
      // Sent before the entry is deleted, since notify drops whatever is no longer live.
      notify({ error: this.report(path, error) });
      if (isLive()) this.subscriptions.delete(id);
    }
  }

  unsubscribe(id: string): void {
    this.subscriptions.get(id)?.stop?.();
    this.subscriptions.delete(id);
  }

  release(): void {
    this.unsubscribeAll();
    // Emptying the list first makes a second release, or one triggered from a clean-up, find
    // nothing to run.
    for (const cleanUp of this.cleanUps.splice(0)) cleanUp();
  }

  private unsubscribeAll(): void {
    for (const id of this.subscriptions.keys()) this.unsubscribe(id);
  }

  private report(path: string, error: unknown): RpcFailure {
    if (error instanceof RpcError) {
      this.logger.warn(`Request failed: ${error.message}`);
      return { code: error.code, message: error.message };
    }
    this.logger.error(`Request "${path}" failed:`, error);
    return { code: 'INTERNAL_SERVER_ERROR', message: error instanceof Error ? error.message : String(error) };
  }
}
