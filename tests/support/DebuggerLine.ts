import { once } from 'node:events';
import type { Protocol } from 'devtools-protocol';
import type { ConnectOverCDPTransport } from 'playwright';
import { WebSocket } from 'ws';

const PRETEND_FOCUS = 'Emulation.setFocusEmulationEnabled';
/** Far above the numbers that the driver gives its own questions. */
const FIRST_OWN_ID = 1_000_000_000;

interface Message {
  id?: number;
  sessionId?: string;
  method?: string;
  params?: unknown;
}

/**
 * The driver's line to the engine. The driver makes every page pretend to be focused and visible, and only its own
 * session can take that back; here a story speaks in that session, and hears uncaught errors from a page's first line.
 */
export class DebuggerLine implements ConnectOverCDPTransport {
  onmessage?: (message: object) => void;
  onclose?: (reason?: string) => void;
  private readonly pageSessions = new Set<string | undefined>();
  private readonly waiting = new Map<number | undefined, () => void>();
  private nextId = FIRST_OWN_ID;

  private constructor(
    private readonly socket: WebSocket,
    private readonly onUncaught: (description: string) => void,
  ) {
    socket.on('message', (data) => this.receive(JSON.parse(String(data))));
    socket.on('error', () => {});
    socket.on('close', () => {
      for (const resolve of this.waiting.values()) resolve();
      this.onclose?.();
    });
  }

  static async open(debuggingUrl: string, onUncaught: (description: string) => void): Promise<DebuggerLine> {
    const { webSocketDebuggerUrl } = await (await fetch(`${debuggingUrl}/json/version`)).json();
    // One message a turn: the driver must have acted on an answer before it hears the events behind it.
    const socket = new WebSocket(webSocketDebuggerUrl, { allowSynchronousEvents: false, maxPayload: 0 });
    await once(socket, 'open');
    return new DebuggerLine(socket, onUncaught);
  }

  send(message: Message): void {
    if (message.method === PRETEND_FOCUS) this.pageSessions.add(message.sessionId);
    this.socket.send(JSON.stringify(message));
  }

  close(): void {
    this.socket.close();
  }

  async pretendFocus(enabled: boolean): Promise<void> {
    const asked = [...this.pageSessions].map((sessionId) => {
      const id = this.nextId++;
      this.send({ id, sessionId, method: PRETEND_FOCUS, params: { enabled } });
      return new Promise<void>((resolve) => this.waiting.set(id, resolve));
    });
    await Promise.all(asked);
  }

  private receive(message: Message): void {
    if (message.method === 'Runtime.exceptionThrown') {
      const { exception, text, url } = (message.params as Protocol.Runtime.ExceptionThrownEvent).exceptionDetails;
      this.onUncaught(exception?.description ?? `${text} ${exception?.value ?? ''} ${url ?? ''}`);
    }
    const resolve = this.waiting.get(message.id);
    this.waiting.delete(message.id);
    if (resolve) resolve();
    else this.onmessage?.(message);
  }
}
