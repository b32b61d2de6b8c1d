/*
 * Serves HTTP or HTTPS and a Socket.IO namespace on one loopback port, and can imitate a failing
 * network. Every TCP connection passes through accept into a shared set, from which stop, setCut
 * and breakWires destroy them. The state comes from outside and so outlives a stop and a new
 * start.
 */
import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import type { AddressInfo, Socket } from 'node:net';
import { type Namespace, Server as SocketServer } from 'socket.io';
import { serveRequest } from './http/serveRequest';
import { routes } from './routes';
import type { ServerState } from './ServerState';
import { serveSocket } from './socket/serveSocket';

export interface TlsIdentity {
  key: string | Buffer;
  cert: string | Buffer;
}

export const LOOPBACK = '127.0.0.1';

/** The server's end of the network. It keeps its port from one start to the next. */
export class Listener {
  private running?: { http: Server; namespace: Namespace };
  private readonly wires = new Set<Socket>();
  private isCut = false;

  constructor(
    private readonly state: ServerState,
    public port: number,
    private readonly tls?: TlsIdentity,
  ) {}

  async start(): Promise<void> {
    if (this.running) return;
    const serve = (request: IncomingMessage, response: ServerResponse) =>
      serveRequest(this.state, routes, request, response).catch(() => response.destroy());
    const http = this.tls ? createSecureServer(this.tls, serve) : createServer(serve);
    http.on('connection', (wire: Socket) => this.accept(wire));
    // The older protocol is always served: the record then shows which one a client chose.
    const namespace = new SocketServer(http, { allowEIO3: true, transports: ['websocket'], serveClient: false })
      .of('/melboenterprise')
      .on('connection', (socket) => serveSocket(this.state, socket));

    await once(http.listen(this.port, LOOPBACK), 'listening');
    // With port 0 the system picks one; storing it lets the next start reuse it.
    this.port = (http.address() as AddressInfo).port;
    this.running = { http, namespace };
  }

  /** Ends like a crash: nobody is told. */
  async stop(): Promise<void> {
    if (!this.running) return;
    // The order matters: close refuses new connections but waits for open ones, so without
    // breakWires an open WebSocket would hold up the await below.
    const closed = once(this.running.http.close(), 'close');
    this.running = undefined;
    this.breakWires();
    await closed;
  }

  setCut(isCut: boolean): void {
    this.isCut = isCut;
    if (isCut) this.breakWires();
  }

  /**
   * Ends the Socket.IO sessions by a message to the client and leaves the connections below them
   * open, unlike breakWires.
   */
  dismissSockets(): void {
    this.running?.namespace.disconnectSockets();
  }

  breakWires(): void {
    for (const wire of this.wires) wire.destroy();
  }

  private accept(wire: Socket): void {
    this.wires.add(wire.on('close', () => this.wires.delete(wire)));
    // While cut, a client still reaches the port but loses its connection at once.
    if (this.isCut) wire.destroy();
  }
}
