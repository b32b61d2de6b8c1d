import { ReadableStream } from 'node:stream/web';
import type { Protocol } from 'devtools-protocol';
import { ignore } from '../../common/promises';
import type { Engine } from '../engine/Engine';
import type { Link } from '../engine/Pipe';
import { type PageRequest, requestHere } from '../pages/inPage/requestHere';
import { sourceOf } from '../pages/sourceOf';
import { CertificateRefusals, type Judge } from './certificates';

export interface BrowserRequest {
  method?: string;
  headers?: Record<string, string>;
  body?: Buffer;
  credentials?: PageRequest['credentials'];
  signal?: AbortSignal;
}

const BODILESS = [204, 205, 304];
/** While one is unpacked here the page makes the next, and the browser carries a third. */
const PIECES_UNDER_WAY = 4;

async function run(page: Link, expression: string): Promise<unknown> {
  const command = { expression, awaitPromise: true, returnByValue: true };
  const { result, exceptionDetails } = await page.send('Runtime.evaluate', command);
  if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
  return result.value;
}

function headersOf({ responseHeaders = [] }: Protocol.Fetch.RequestPausedEvent): Headers {
  const headers = new Headers(responseHeaders.map(({ name, value }): [string, string] => [name, value]));
  // The browser unpacks what it is sent.
  if (headers.has('content-encoding')) for (const name of ['content-encoding', 'content-length']) headers.delete(name);
  return headers;
}

/**
 * A request of the host that takes the browser's way: its proxy, its certificates, its cookies. It is made by a hidden page,
 * which stands at the server's own address without having loaded anything from there. Redirects are answers like others.
 */
export async function requestInBrowser(
  engine: Engine,
  judge: Judge,
  url: URL,
  { method = 'GET', headers = {}, body, credentials = 'include', signal }: BrowserRequest = {},
): Promise<Response> {
  const { page, close } = await engine.openHiddenPage();
  signal?.addEventListener('abort', close);
  const reasonOf = (error: unknown) => (signal?.aborted ? signal.reason : error);
  try {
    signal?.throwIfAborted();
    const refusals = new CertificateRefusals(page);
    const standing = standAt(page, url);
    await refusals.watch(engine, undefined, judge);
    await standing.arrive();
    const request: PageRequest = { url: url.href, method, headers, body: body?.toString('base64'), credentials };
    const send = () => run(page, `${sourceOf(requestHere)}(${JSON.stringify(request)})`);
    await send().catch(async (error) => {
      const isTrusted = await refusals.takeVerdict(url.href, 0);
      if (isTrusted === false) throw new Error(`The certificate of ${url.host} is not trusted`);
      if (!isTrusted) throw error;
      return send();
    });
    const answer = standing.lastAnswer();
    const status = answer?.responseStatusCode ?? 502;
    const hasBody = method !== 'HEAD' && !BODILESS.includes(status);
    if (!hasBody) close();
    return new Response(hasBody ? bodyFrom(page, close, reasonOf) : null, {
      status,
      headers: answer && headersOf(answer),
    });
  } catch (error) {
    close();
    throw reasonOf(error);
  }
}

function standAt(page: Link, { origin }: URL) {
  let lastAnswer: Protocol.Fetch.RequestPausedEvent | undefined;
  page.on('Fetch.requestPaused', (paused) => {
    const { requestId, resourceType, request } = paused;
    if (resourceType !== 'Document') {
      if (paused.responseStatusCode) lastAnswer = paused;
      page.tell('Fetch.continueRequest', { requestId });
    } else if (new URL(request.url).origin === origin) {
      const responseHeaders = [{ name: 'Content-Type', value: 'text/html' }];
      page.tell('Fetch.fulfillRequest', { requestId, responseCode: 200, responseHeaders });
    } else {
      // By itself the browser tries the secure form of a plain address first.
      page.tell('Fetch.failRequest', { requestId, errorReason: 'ConnectionFailed' });
    }
  });
  return {
    lastAnswer: () => lastAnswer,
    async arrive(): Promise<void> {
      const patterns: Protocol.Fetch.RequestPattern[] = [
        { resourceType: 'Document', requestStage: 'Request' },
        { requestStage: 'Response' },
      ];
      await page.send('Fetch.enable', { patterns });
      const { errorText } = await page.send('Page.navigate', { url: `${origin}/` });
      if (errorText) throw new Error(errorText);
    },
  };
}

function bodyFrom(page: Link, close: () => void, reasonOf: (error: unknown) => unknown): BodyInit {
  const pieces: Promise<unknown>[] = [];
  const ask = () => {
    const piece = run(page, 'readOn()');
    piece.catch(ignore);
    pieces.push(piece);
  };
  const body = new ReadableStream<Uint8Array>({
    async pull(reader) {
      try {
        while (pieces.length < PIECES_UNDER_WAY) ask();
        const chunk = Buffer.from(String(await pieces.shift()), 'base64');
        if (chunk.length > 0) return reader.enqueue(chunk);
        reader.close();
      } catch (error) {
        reader.error(reasonOf(error));
      }
      close();
    },
    cancel: close,
  });
  return body as BodyInit;
}
