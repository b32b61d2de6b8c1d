import { ReadableStream } from 'node:stream/web';
import type { Protocol } from 'devtools-protocol';
import { ignore } from '../../common/promises';
import type { Engine } from '../engine/Engine';
import type { Link } from '../engine/Pipe';
import { type PageRequest, requestHere } from '../pages/inPage/requestHere';
import { sourceOf } from '../pages/sourceOf';
import { CertificateRefusals, type Judge } from './certificates';
import type { SavedFile } from './SavedFile';

export interface FetchOptions {
  headers?: Record<string, string>;
  signal?: AbortSignal;
}

export interface BrowserRequest extends FetchOptions {
  method?: string;
  body?: Buffer;
}

const REDIRECTS = [301, 302, 303, 307, 308];
const BODILESS = [204, 205, 304];
/** While one is unpacked here the page makes the next, and the browser carries a third. */
const PIECES_UNDER_WAY = 4;
const GET_HEADERS = {
  Accept: '*/*',
  'Cache-Control': 'no-cache',
  Pragma: 'no-cache',
  // Means nothing to a server that is asked for the whole, but keeps the answer out of the browser's cache.
  'If-Range': '"none"',
};

interface HiddenPage {
  page: Link;
  targetId: string;
  close(): void;
  /** Sends once more what the browser refused for a certificate that the judge accepts. */
  underJudge(send: () => Promise<unknown>): Promise<unknown>;
}

/** The page outlives the work: whoever has the answer's last byte closes it. */
async function inHiddenPage(
  engine: Engine,
  judge: Judge,
  { href, host }: URL,
  signal: AbortSignal | undefined,
  work: (hidden: HiddenPage) => Promise<Response>,
): Promise<Response> {
  const hidden = await engine.openHiddenPage();
  signal?.addEventListener('abort', hidden.close);
  const refusals = new CertificateRefusals(hidden.page);
  const underJudge = (send: () => Promise<unknown>) =>
    send().catch(async (error) => {
      const isTrusted = await refusals.takeVerdict(href, 0);
      if (isTrusted === false) throw new Error(`The certificate of ${host} is not trusted`);
      if (!isTrusted) throw error;
      return send();
    });
  try {
    signal?.throwIfAborted();
    await refusals.watch(engine, undefined, judge);
    return await work({ ...hidden, underJudge });
  } catch (error) {
    hidden.close();
    throw signal?.aborted ? signal.reason : error;
  }
}

function headersOf({ responseHeaders = [] }: Protocol.Fetch.RequestPausedEvent): Headers {
  const headers = new Headers(responseHeaders.map(({ name, value }): [string, string] => [name, value]));
  // The browser unpacks what it is sent.
  if (headers.has('content-encoding')) for (const name of ['content-encoding', 'content-length']) headers.delete(name);
  return headers;
}

/**
 * A GET of the host that takes the browser's way: its proxy, its certificates, its cookies. A hidden page goes to the
 * address, and whatever the server answers becomes a download: nothing carries a large body faster. Redirects are answers
 * without a body.
 */
export function fetchInBrowser(
  engine: Engine,
  judge: Judge,
  url: URL,
  { headers = {}, signal }: FetchOptions,
  fileFor: (frameId: string) => Promise<SavedFile>,
): Promise<Response> {
  return inHiddenPage(engine, judge, url, signal, async ({ page, targetId, close, underJudge }) => {
    const file = fileFor(targetId);
    signal?.addEventListener('abort', () => file.then((content) => content.destroy(signal.reason)));
    let answer: Protocol.Fetch.RequestPausedEvent | undefined;
    page.on('Fetch.requestPaused', (paused) => {
      const { requestId, request, responseStatusCode: status } = paused;
      if (status !== undefined) answer = paused;
      if (new URL(request.url).origin !== url.origin) {
        // By itself the browser tries the secure form of a plain address first.
        page.tell('Fetch.failRequest', { requestId, errorReason: 'ConnectionFailed' });
      } else if (status === undefined) {
        const sent = Object.entries({ ...GET_HEADERS, ...headers });
        page.tell('Fetch.continueRequest', { requestId, headers: sent.map(([name, value]) => ({ name, value })) });
      } else if ([...REDIRECTS, ...BODILESS].includes(status)) {
        page.tell('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
      } else {
        // Without the server's own headers the browser never patches a file that broke off with a later answer.
        const responseHeaders = [{ name: 'Content-Disposition', value: 'attachment' }];
        page.tell('Fetch.continueResponse', { requestId, responseCode: 200, responseHeaders });
      }
    });
    await page.send('Fetch.enable', { patterns: [{ requestStage: 'Request' }, { requestStage: 'Response' }] });
    let isDownload: boolean | undefined;
    await underJudge(async () => {
      const outcome = await page.send('Page.navigate', { url: url.href });
      if (!answer) throw new Error(outcome.errorText);
      ({ isDownload } = outcome);
    });
    const body = isDownload ? (ReadableStream.from(await file) as BodyInit) : null;
    close();
    return new Response(body, { status: answer?.responseStatusCode, headers: answer && headersOf(answer) });
  });
}

async function run(page: Link, expression: string): Promise<unknown> {
  const command = { expression, awaitPromise: true, returnByValue: true };
  const { result, exceptionDetails } = await page.send('Runtime.evaluate', command);
  if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
  return result.value;
}

/**
 * A request of an application page, by any method and without cookies, on the same way. It is made by a hidden page, which
 * stands at the server's own address without having loaded anything from there: no page can go somewhere without cookies.
 * Redirects are answers like others.
 */
export function requestInBrowser(
  engine: Engine,
  judge: Judge,
  url: URL,
  { method = 'GET', headers = {}, body, signal }: BrowserRequest,
): Promise<Response> {
  return inHiddenPage(engine, judge, url, signal, async ({ page, close, underJudge }) => {
    const standing = standAt(page, url);
    await standing.arrive();
    const request: PageRequest = { url: url.href, method, headers, body: body?.toString('base64') };
    const expression = `${sourceOf(requestHere)}(${JSON.stringify(request)})`;
    await underJudge(() => run(page, expression));
    const answer = standing.lastAnswer();
    const status = answer?.responseStatusCode ?? 502;
    const hasBody = method !== 'HEAD' && !BODILESS.includes(status);
    if (!hasBody) close();
    const reasonOf = (error: unknown) => (signal?.aborted ? signal.reason : error);
    const answerBody = hasBody ? bodyFrom(page, close, reasonOf) : null;
    return new Response(answerBody, { status, headers: answer && headersOf(answer) });
  });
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
