import { messageOf } from '../../common/promises';
import type { Engine } from '../engine/Engine';
import type { Link } from '../engine/Pipe';

const TOOLS_URL = 'devtools://devtools/bundled/devtools_app.html?ws=host';
const BINDING = 'sendToHost';

interface Socket {
  onopen?(): void;
  onmessage?(event: { data: string }): void;
}
type ToolsGlobals = typeof globalThis & { [BINDING](text: string): void; socketOfHost?: Socket };

/** Runs, as source, in the tools' page before its own scripts. It would ask for a port, which anybody could use. */
function replaceSocket(): void {
  const globals = globalThis as ToolsGlobals;
  class HostSocket implements Socket {
    onopen?: () => void;
    constructor() {
      globals.socketOfHost = this;
      setTimeout(() => this.onopen?.());
    }
    send = (text: string) => globals.sendToHost(text);
    close(): void {}
  }
  Object.assign(globals, { WebSocket: HostSocket });
}

/** Loads the browser's own developer tools into a page, and carries their talk with the inspected one. */
export async function serveTools(tools: Link, engine: Engine, inspected: Link): Promise<void> {
  const links = new Map<string | undefined, Link>();
  const say = (message: object) => {
    const data = JSON.stringify(JSON.stringify(message));
    tools.tell('Runtime.evaluate', { expression: `socketOfHost.onmessage({ data: ${data} })` });
  };
  /** With the frames and workers that have a session of their own. */
  function follow(link: Link, sessionId?: string): void {
    links.set(sessionId, link);
    link.once('closed', () => links.delete(sessionId));
    link.on('Target.attachedToTarget', ({ sessionId: child }) => follow(engine.link(child), child));
    link.on('anyEvent', (method, params) => say({ method, params, sessionId }));
  }
  follow(inspected);
  tools.on('Runtime.bindingCalled', async ({ payload }) => {
    const { id, method, params, sessionId } = JSON.parse(payload);
    const answer = await (
      links.get(sessionId)?.sendUntyped(method, params) ?? Promise.reject(new Error('closed'))
    ).then(
      (result) => ({ result }),
      (error) => ({ error: { code: -32000, message: messageOf(error) } }),
    );
    say({ id, sessionId, ...answer });
  });
  tools.once('closed', () => engine.browser.tell('Target.detachFromTarget', { sessionId: inspected.sessionId }));
  await tools.send('Page.enable', {});
  await tools.send('Runtime.enable');
  await tools.send('Runtime.addBinding', { name: BINDING });
  await tools.send('Page.addScriptToEvaluateOnNewDocument', { source: `(${replaceSocket})()` });
  await tools.send('Page.navigate', { url: TOOLS_URL });
}
