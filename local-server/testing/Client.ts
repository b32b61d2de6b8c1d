import { randomUUID } from 'node:crypto';
import { io, type Socket } from 'socket.io-client';
import { onTestFinished } from 'vitest';

/** Tests read whatever the server says. */
export type Json = ReturnType<typeof JSON.parse>;

/** Without a payload both are refused. Two in a row, so that a test may provoke either refusal itself. */
const MARKERS = ['set_donotdisturb', 'sendtyping'];

/** One signed-in device, as the server sees it. */
export class Client {
  private heard: [name: string, payload: Json][] = [];
  private readonly socket: Socket;

  constructor(
    private readonly address: string,
    readonly id: string,
    readonly token: string,
  ) {
    this.socket = io(`${address}/melboenterprise`, { transports: ['websocket'], reconnection: false, forceNew: true });
    this.socket.onAny((name, payload) => this.heard.push([name, payload]));
    onTestFinished(() => void this.socket.close());
  }

  async logIn(): Promise<this> {
    await this.emit('login', { token: this.token, processId: randomUUID() });
    return this;
  }

  /** Closes the line, as the end of its page does. */
  leave(): void {
    this.socket.close();
  }

  /** "GET /room/1", under the main root. The answer's data, beside its status. */
  async ask(request: string, body?: object, headers?: Record<string, string>): Promise<Json> {
    const [method, path] = request.split(' ');
    const response = await fetch(`${this.address}/api/v2${path}`, {
      method,
      headers: { 'access-token': this.token, ...headers },
      body: body instanceof FormData ? body : JSON.stringify(body),
    });
    return { ...(await response.json()).data, status: response.status };
  }

  /** Gives what the client has heard by the time the event is carried out. */
  emit(name: string, payload?: unknown): Promise<Record<string, Json[]>> {
    this.socket.emit(name, payload);
    return this.news();
  }

  emitOnly(name: string, payload?: unknown): void {
    this.socket.emit(name, payload);
  }

  on(name: string, listener: (payload: Json) => void): void {
    this.socket.on(name, listener);
  }

  /** The payloads heard since the last call, by event. A line keeps its order, so one round trip shows all. */
  async news(): Promise<Record<string, Json[]>> {
    const heard = await new Promise<typeof this.heard>((resolve) => {
      const listen = () => {
        const commands = this.heard.filter(([name]) => name === 'socketerror').map(([, { command }]) => command);
        if (String(commands.slice(-MARKERS.length)) !== String(MARKERS)) return;
        this.socket.off('socketerror', listen);
        resolve(this.heard.splice(0));
      };
      this.socket.on('socketerror', listen);
      for (const marker of MARKERS) this.socket.emit(marker);
    });
    const markers = heard.filter(([name]) => name === 'socketerror').slice(-MARKERS.length);
    const news: Record<string, Json[]> = {};
    for (const [name, payload] of heard.filter((event) => !markers.includes(event))) {
      if (name !== 'onlinestatus') news[name] = [...(news[name] ?? []), payload];
    }
    return news;
  }

  async chat(roomID: string): Promise<Json> {
    return (await this.ask(`GET /user/history/chat/${roomID}`)).list[0];
  }
}
