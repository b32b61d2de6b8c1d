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
  private nextId = FIRST_OWN_ID;

  private constructor(
    private readonly socket: WebSocket,
    private readonly onUncaught: (description: string) => void,
  ) {
    socket.on('message', (data) => this.receive(JSON.parse(String(data))));
    socket.on('error', () => {});
    socket.on('close', () => this.onclose?.());
  }

  static async open(debuggingUrl: string, onUncaught: (description: string) => void): Promise<DebuggerLine> {
    const { webSocketDebuggerUrl } = await (await fetch(`${debuggingUrl}/json/version`)).json();
    // One message a turn: the driver must have acted on an answer before it hears the events behind it.
    const socket = new WebSocket(webSocketDebuggerUrl, {
      allowSynchronousEvents: false,
      maxPayload: 0,
      perMessageDeflate: false,
    });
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

  /** Wait for the effect in the page, not for the answers: a page that is just closing gives none. */
  pretendFocus(enabled: boolean): void {
    for (const sessionId of this.pageSessions) {
      this.send({ id: this.nextId++, sessionId, method: PRETEND_FOCUS, params: { enabled } });
    }
  }

  private receive(message: Message): void {
    if (message.method === 'Runtime.exceptionThrown') {
      const { exception, text, url } = (message.params as Protocol.Runtime.ExceptionThrownEvent).exceptionDetails;
      this.onUncaught(exception?.description ?? `${text} ${exception?.value ?? ''} ${url ?? ''}`);
    }
    if ((message.id ?? 0) < FIRST_OWN_ID) this.onmessage?.(message);
  }
}
