import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import type { AddressInfo, Socket } from 'node:net';
import { type Namespace, Server as SocketServer } from 'socket.io';
import { APP_ORIGIN } from '../../app/runtime/common/BaseApplication';
import { holdPort } from './holdPort';
import type { Route } from './http/routing';
import { serveRequest } from './http/serveRequest';
import type { ServerState } from './ServerState';
import { serveSocket } from './socket/serveSocket';
import type { SocketEvent } from './socket/socketEvent';

interface Listening {
  state: ServerState;
  /** A socket server under another path of the same port. It refuses foreign pages like the main one. */
  openSockets(path: string): SocketServer;
}

type Stop = () => unknown;

/** What an area offers on the network. */
export interface ServedArea {
  /** The first route that fits answers: "/room/info/:linkId" must stand before "/room/:roomId/users". */
  routes?: Route[];
  events?: SocketEvent[];
  /** Pages that need an origin of their own. Each gets a port, which `state.sitePorts` holds under its name. */
  sites?: Record<string, Route[]>;
  /** Runs at every start of listening; what it gives back runs at the stop. */
  listen?(listening: Listening): Stop | undefined;
}

const LOOPBACK = '127.0.0.1';

async function listen(http: Server, port: number): Promise<number> {
  await once(http.listen(port, LOOPBACK), 'listening');
  return (http.address() as AddressInfo).port;
}

/** The server's end of the network. It keeps its port from one start to the next. */
export class Listener {
  port: number;
  readonly routes: Route[];
  readonly events: Map<string, SocketEvent>;
  /** The pages that may speak to the server, besides its own. */
  readonly origins: Set<string>;
  private running?: { servers: Server[]; namespace: Namespace; stops: (Stop | undefined)[] };
  private readonly wires = new Set<Socket>();
  private isCut = false;
  private letGoOfPort?: () => void;

  constructor(
    private readonly state: ServerState,
    private readonly areas: readonly ServedArea[],
  ) {
    this.routes = areas.flatMap((area) => area.routes ?? []);
    this.events = new Map(areas.flatMap((area) => area.events ?? []).map((event) => [event.name, event]));
    this.port = state.options.port ?? 0;
    this.origins = new Set([APP_ORIGIN, ...(state.options.origins ?? [])]);
  }

  get address(): string {
    return this.originAt(`${LOOPBACK}:${this.port}`);
  }

  private originAt(host: string | undefined): string {
    return `${this.state.options.tls ? 'https' : 'http'}://${host}`;
  }

  async start(): Promise<void> {
    if (this.running) return;
    const { state } = this;
    const http = this.createServer(this.routes);
    const openSockets = (path: string) =>
      new SocketServer(http, {
        path,
        // The older protocol is always served: the record then shows which one a client chose.
        allowEIO3: true,
        transports: ['websocket'],
        serveClient: false,
        allowRequest: (request, decide) => decide(null, this.admits(request)),
      });
    const namespace = openSockets('/socket.io')
      .of('/melboenterprise')
      .on('connection', (socket) => serveSocket(state, this.events, socket));

    this.letGoOfPort?.();
    this.port = await listen(http, this.port);
    state.port = this.port;
    const sites = this.areas.flatMap((area) => Object.entries(area.sites ?? {}));
    const servers = [http, ...(await Promise.all(sites.map(([name, routes]) => this.openSite(name, routes))))];
    this.running = { servers, namespace, stops: this.areas.map((area) => area.listen?.({ state, openSockets })) };
  }

  /** Until the next start. Its clients know the port, so no other program may get it meanwhile. */
  async stop(): Promise<void> {
    if (!this.running) return;
    await this.end();
    this.letGoOfPort = await holdPort(this.port);
  }

  /** Ends like a crash: nobody is told. */
  async end(): Promise<void> {
    this.letGoOfPort?.();
    if (!this.running) return;
    const { servers, stops } = this.running;
    const closed = servers.map((http) => once(http.close(), 'close'));
    this.running = undefined;
    this.breakWires();
    await Promise.all([...closed, ...stops.map((stop) => stop?.())]);
  }

  setCut(isCut: boolean): void {
    this.isCut = isCut;
    if (isCut) this.breakWires();
  }

  dismissSockets(): void {
    this.running?.namespace.disconnectSockets();
  }

  breakWires(): void {
    for (const wire of this.wires) wire.destroy();
  }

  private createServer(routes: Route[]): Server {
    const { state } = this;
    const serve = (request: IncomingMessage, response: ServerResponse) => {
      const site = { state, routes, origin: this.originAt(request.headers.host) };
      if (this.admits(request)) serveRequest(site, request, response).catch(() => response.destroy());
      else response.writeHead(403).end();
    };
    const http = state.options.tls ? createSecureServer(state.options.tls, serve) : createServer(serve);
    // Whoever has stood still for seconds would send the next request on a line that is just being closed.
    http.keepAliveTimeout = 0;
    return http.on('connection', (wire: Socket) => this.accept(wire));
  }

  /** On the port of its first run while that is free, so that copied links go on working. */
  private async openSite(name: string, routes: Route[]): Promise<Server> {
    const { state } = this;
    const http = this.createServer(routes);
    const key = `port of ${name}`;
    const firstPort = Number(state.store.value('SELECT value FROM facts WHERE name = ?', key) ?? 0);
    const port = await listen(http, firstPort).catch(() => listen(http, 0));
    state.fact(key, () => String(port));
    state.sitePorts.set(name, port);
    this.origins.add(this.originAt(`${LOOPBACK}:${port}`));
    return http;
  }

  /**
   * Any page in any browser on this machine can reach the port, also under a name of its own that it points here.
   * Programs, the host among them, send no origin.
   */
  private admits({ headers: { host, origin } }: IncomingMessage): boolean {
    const isOwnHost = /^(127\.0\.0\.1|localhost)(:\d+)?$/.test(host ?? '');
    return isOwnHost && (origin === undefined || origin === this.originAt(host) || this.origins.has(origin));
  }

  private accept(wire: Socket): void {
    this.wires.add(wire.on('close', () => this.wires.delete(wire)));
    if (this.isCut) wire.destroy();
  }
}
