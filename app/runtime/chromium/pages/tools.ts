import type { DebugSession } from '../../api';
import { APP_ORIGIN } from '../../common/BaseApplication';
import { Emitter } from '../../common/Emitter';
import { ignore } from '../../common/promises';
import type { Engine, Page } from '../engine/Engine';
import type { Link } from '../engine/Pipe';
import { SYNC_PATH } from '../origin/AppOrigin';
import { serveTools } from './serveTools';

export class DevTools {
  private opening: Promise<string | undefined> | undefined;

  constructor(
    private readonly engine: Engine,
    private readonly targetId: string,
    private readonly openPage: () => Promise<Page>,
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
    const { engine } = this;
    const { link, targetId } = await this.openPage();
    link.once('closed', onClosed);
    // A new window may come up in full screen, without a frame.
    const { windowId } = await engine.browser.send('Browser.getWindowForTarget', { targetId });
    await engine.browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } });
    await serveTools(link, engine, await engine.attach(this.targetId));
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
