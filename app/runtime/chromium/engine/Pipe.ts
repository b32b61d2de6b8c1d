import type { Readable, Writable } from 'node:stream';
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping';
import { Emitter } from '../../common/Emitter';
import { type Deferred, deferred, ignore } from '../../common/promises';

type Commands = ProtocolMapping.Commands;
type LinkEvents = { [Name in keyof ProtocolMapping.Events]: ProtocolMapping.Events[Name] } & {
  anyEvent: [method: string, params: unknown];
  closed: [];
};

interface Incoming {
  id?: number;
  sessionId?: string;
  method?: string;
  params?: { sessionId?: string };
  result?: unknown;
  error?: { message: string };
}

/** One session of the DevTools protocol. Every command settles: when the link closes, waiting ones fail. */
export class Link extends Emitter<LinkEvents> {
  isClosed = false;
  private readonly waiting = new Map<number, Deferred<unknown>>();

  constructor(
    private readonly pipe: Pipe,
    readonly sessionId: string | undefined,
  ) {
    super();
  }

  send<Method extends keyof Commands>(
    method: Method,
    ...[params]: Commands[Method]['paramsType']
  ): Promise<Commands[Method]['returnType']> {
    return this.sendUntyped(method, params) as Promise<Commands[Method]['returnType']>;
  }

  /** For commands whose failure can only mean that their page or request is gone. */
  tell<Method extends keyof Commands>(method: Method, ...[params]: Commands[Method]['paramsType']): void {
    this.sendUntyped(method, params).catch(ignore);
  }

  sendUntyped(method: string, params: unknown): Promise<unknown> {
    if (this.isClosed) return Promise.reject(new Error('closed'));
    const answer = deferred<unknown>();
    this.waiting.set(this.pipe.write({ method, params, sessionId: this.sessionId }), answer);
    return answer.promise;
  }

  receive({ id, method, params, result, error }: Incoming): void {
    if (method) {
      this.emit(method as 'Page.loadEventFired', params as never);
      this.emit('anyEvent', method, params);
    } else if (id !== undefined) {
      if (error) this.waiting.get(id)?.reject(new Error(error.message));
      else this.waiting.get(id)?.resolve(result);
      this.waiting.delete(id);
    }
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    for (const answer of this.waiting.values()) answer.reject(new Error('closed'));
    this.waiting.clear();
    this.emit('closed');
    this.forgetListeners();
  }
}

/** The browser's debugging pipe: JSON messages, each ended by a zero byte. */
export class Pipe {
  readonly browser = new Link(this, undefined);
  private readonly links = new Map<string, Link>();
  private lastId = 0;
  private unfinished: Buffer[] = [];

  constructor(
    private readonly output: Writable,
    input: Readable,
  ) {
    output.on('error', ignore);
    input.on('error', ignore);
    input.on('data', (chunk: Buffer) => this.read(chunk));
    input.on('close', () => {
      this.browser.close();
      for (const link of this.links.values()) link.close();
    });
  }

  link(sessionId: string): Link {
    const link = this.links.get(sessionId) ?? new Link(this, sessionId);
    this.links.set(sessionId, link);
    return link;
  }

  write(message: object): number {
    this.output.write(`${JSON.stringify({ id: ++this.lastId, ...message })}\0`);
    return this.lastId;
  }

  private read(chunk: Buffer): void {
    let start = 0;
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      const text = Buffer.concat([...this.unfinished, chunk.subarray(start, end)]).toString();
      this.unfinished = [];
      start = end + 1;
      this.dispatch(JSON.parse(text));
    }
    if (start < chunk.length) this.unfinished.push(chunk.subarray(start));
  }

  private dispatch(message: Incoming): void {
    (message.sessionId ? this.links.get(message.sessionId) : this.browser)?.receive(message);
    const ended = message.method === 'Target.detachedFromTarget' && message.params?.sessionId;
    if (!ended) return;
    this.links.get(ended)?.close();
    this.links.delete(ended);
  }
}
