import { randomUUID } from 'node:crypto';
import { Emitter } from '../../common/Emitter';
import { ignore } from '../../common/promises';
import type { Link } from '../engine/Pipe';
import { type AgentOrders, type AgentReports, type AgentSettings, startAgent } from './inPage/agent';
import { showContextMenu } from './inPage/contextMenu';
import { resendAfterTrust } from './inPage/resend';
import { installShims } from './inPage/shims';
import { sourceOf } from './sourceOf';

const WORLD = 'desktop-runtime';

/** The host's end of the agent that runs beside every document of one page. */
export class PageAgent extends Emitter<AgentReports> {
  private readonly settings: Omit<AgentSettings, 'isApplicationPage'>;
  private topContextId: number | undefined;
  private readonly frameContextIds = new Set<number>();

  constructor(
    private readonly link: Link,
    guardsClose: boolean,
  ) {
    super();
    this.settings = { binding: 'reportToHost', wishEvent: randomUUID(), guardsClose };
    link.on('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
      if (name !== this.settings.binding) return;
      const [report, ...args] = JSON.parse(payload) as [keyof AgentReports, ...AgentReports[keyof AgentReports]];
      if (report === 'ready') this.topContextId = executionContextId;
      if (report === 'frameReady') this.frameContextIds.add(executionContextId);
      this.emit(report, ...args);
    });
    const forgetDocument = () => {
      this.topContextId = undefined;
      this.frameContextIds.clear();
    };
    link.on('Runtime.executionContextsCleared', forgetDocument);
    link.on('Inspector.targetCrashed', forgetDocument);
    link.on('Runtime.executionContextDestroyed', ({ executionContextId }) =>
      this.frameContextIds.delete(executionContextId),
    );
  }

  install(isApplicationPage: boolean): Promise<unknown> {
    const { link, settings } = this;
    return Promise.all([
      link.send('Runtime.addBinding', { name: settings.binding, executionContextName: WORLD }),
      link.send('Page.addScriptToEvaluateOnNewDocument', {
        source: `${sourceOf(startAgent)}(${JSON.stringify({ ...settings, isApplicationPage })}, ${sourceOf(showContextMenu)})`,
        worldName: WORLD,
      }),
      link.send('Page.addScriptToEvaluateOnNewDocument', {
        source: `${sourceOf(installShims)}(${JSON.stringify(settings.wishEvent)}, ${isApplicationPage})`,
      }),
      isApplicationPage &&
        link.send('Page.addScriptToEvaluateOnNewDocument', {
          source: `${sourceOf(resendAfterTrust)}(${JSON.stringify(settings.wishEvent)})`,
        }),
    ]);
  }

  /** With a gesture, the browser honours the close guard and a request for the screen. */
  async order(orders: AgentOrders, userGesture = false): Promise<void> {
    if (this.topContextId !== undefined) await this.orderContext(this.topContextId, orders, userGesture);
  }

  /** Keys pressed in an inner frame never reach the top document. */
  orderFrames(orders: Pick<AgentOrders, 'chords'>): void {
    for (const contextId of this.frameContextIds) void this.orderContext(contextId, orders, false);
  }

  private orderContext(contextId: number, orders: AgentOrders, userGesture: boolean): Promise<unknown> {
    const expression = `obey(${JSON.stringify(orders)})`;
    return this.link.send('Runtime.evaluate', { expression, contextId, userGesture }).catch(ignore);
  }
}
