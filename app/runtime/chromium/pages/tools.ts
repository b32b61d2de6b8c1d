import type { DebugSession } from '../../api';
import { APP_ORIGIN } from '../../common/BaseApplication';
import { Emitter } from '../../common/Emitter';
import { ignore } from '../../common/promises';
import type { Engine } from '../engine/Engine';
import type { Link } from '../engine/Pipe';
import { SYNC_PATH } from '../origin/AppOrigin';

export class DevTools {
  private opening: Promise<string | undefined> | undefined;

  constructor(
    private readonly engine: Engine,
    private readonly targetId: string,
  ) {}

  get isOpen(): boolean {
    return this.opening !== undefined;
  }

  open(): void {
    if (this.opening) return;
    const forget = (): undefined => {
      if (this.opening === opening) this.opening = undefined;
    };
    const opening: Promise<string | undefined> = this.openWindow(forget).catch(forget);
    this.opening = opening;
  }

  private async openWindow(onClosed: () => void): Promise<string> {
    const { targetId } = await this.engine.browser.send('Target.openDevTools', { targetId: this.targetId });
    (await this.engine.attach(targetId)).once('closed', onClosed);
    return targetId;
  }

  close(): void {
    void this.opening?.then((targetId) => targetId && this.engine.browser.tell('Target.closeTarget', { targetId }));
    this.opening = undefined;
  }
}

/** A link of its own, so that nothing that it switches on or off touches the runtime's. */
export class PageDebugSession
  extends Emitter<{ event: [method: string, params: unknown]; detached: [] }>
  implements DebugSession
{
  private readonly bridgeCalls = new Set<string | undefined>();

  constructor(
    private readonly engine: Engine,
    private readonly link: Link,
  ) {
    super();
    link.on('anyEvent', (method, params) => {
      if (!this.isOfBridgeCall(method, params)) this.emit('event', method, params);
    });
    link.once('closed', () => this.emit('detached'));
  }

  /** Synchronous calls travel as requests, but are no traffic of the page: they carry our key and its stored secrets. */
  private isOfBridgeCall(method: string, params: unknown): boolean {
    const { requestId, request } = (params ?? {}) as { requestId?: string; request?: { url: string } };
    if (request?.url === APP_ORIGIN + SYNC_PATH) this.bridgeCalls.add(requestId);
    const isLast = method === 'Network.loadingFinished' || method === 'Network.loadingFailed';
    return isLast ? this.bridgeCalls.delete(requestId) : this.bridgeCalls.has(requestId);
  }

  get isAttached(): boolean {
    return !this.link.isClosed;
  }

  send(method: string, params?: object): Promise<unknown> {
    return this.link.sendUntyped(method, params);
  }

  async detach(): Promise<void> {
    await this.engine.browser.send('Target.detachFromTarget', { sessionId: this.link.sessionId }).catch(ignore);
    this.link.close();
  }
}
