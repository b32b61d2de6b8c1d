/*
 * Listens on the loopback address and sorts each request by host name, then path, then the
 * browser's `Sec-Fetch` headers: it is refused, answered as a synchronous call, forwarded or
 * served from the pages folder. `listen` opens the page files before the port, and `close` gives
 * both up. A bridge registers its key through `answerCalls`; a call's body starts with that key,
 * which picks the function that answers the rest.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Off } from '../../api';
import { APP_HOST } from '../../common/BaseApplication';
import { serveFile } from './files';
import { forward, type SendRequest } from './forward';
import { OpenFiles } from './OpenFiles';

export const SYNC_PATH = '/.runtime/call';
/**
 * In characters: 16 random bytes written as hex give 32.
 */
export const KEY_LENGTH = 32;
const MAX_CALL_BYTES = 64 * 1024 * 1024;
/**
 * Destinations whose answer would run as the application's own code or document; these get a file
 * or 404.
 */
const NEVER_FORWARDED = /^(document|script|worker|sharedworker|serviceworker|audioworklet|paintworklet)$/;

interface OriginOptions {
  pagesFolder: string;
  forwardTarget(path: string): string | undefined;
  send: SendRequest;
}

/** The loopback server behind the application's origin: its files, forwarded requests, synchronous calls. */
export class AppOrigin {
  private readonly server = createServer({ requestTimeout: 0, keepAliveTimeout: 0 }, (request, response) => {
    this.serve(request, response).catch(() =>
      response.headersSent ? response.destroy() : response.writeHead(404).end(),
    );
  });
  private readonly callers = new Map<string, (text: string) => Promise<string>>();
  private readonly openFiles = new OpenFiles();

  constructor(private readonly options: OriginOptions) {}

  /** On any free port: the browser maps the origin onto it, so page storage does not depend on the number. */
  async listen(): Promise<number> {
    await this.openFiles.open(this.options.pagesFolder);
    return new Promise((resolve, reject) => {
      this.server.once('error', reject);
      this.server.listen(0, '127.0.0.1', () => resolve((this.server.address() as AddressInfo).port));
    });
  }

  close(): void {
    this.server.close();
    // `close` alone leaves requests under way running until they end by themselves.
    this.server.closeAllConnections();
    this.openFiles.close();
  }

  answerCalls(key: string, answer: (text: string) => Promise<string>): Off {
    this.callers.set(key, answer);
    return () => void this.callers.delete(key);
  }

  private async serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { headers, url = '/' } = request;
    // Any other name means a web page that has pointed a name of its own at this address.
    if (headers.host !== APP_HOST) return void response.writeHead(403).end();
    // Comes before forwarding, so no forward target can take this path over.
    if (url === SYNC_PATH) return this.answerCall(request, response);
    const mayForward =
      headers['sec-fetch-site'] === 'same-origin' && !NEVER_FORWARDED.test(`${headers['sec-fetch-dest']}`);
    const target = mayForward && this.options.forwardTarget(url);
    if (target) return forward(this.options.send, new URL(target), request, response);
    await serveFile(this.options.pagesFolder, this.openFiles, request, response);
  }

  private answerCall(request: IncomingMessage, response: ServerResponse): void {
    const chunks: Buffer[] = [];
    let sizeBytes = 0;
    request.on('data', (chunk: Buffer) => {
      sizeBytes += chunk.length;
      // A destroyed request never reaches `end`, so an oversized call gets no answer.
      if (sizeBytes > MAX_CALL_BYTES) request.destroy();
      else chunks.push(chunk);
    });
    request.on('end', async () => {
      const body = Buffer.concat(chunks).toString();
      const answer = await this.callers.get(body.slice(0, KEY_LENGTH))?.(body.slice(KEY_LENGTH));
      // An unknown key finds no function and gives 403; an empty answer is still 200.
      response.statusCode = answer === undefined ? 403 : 200;
      response.setHeader('Content-Type', 'text/plain; charset=utf-8').end(answer);
    });
  }
}
