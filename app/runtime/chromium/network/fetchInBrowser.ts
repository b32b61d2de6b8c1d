import { ReadableStream } from 'node:stream/web';
import type { Protocol } from 'devtools-protocol';
import type { Engine } from '../engine/Engine';
import { CertificateRefusals, type Judge } from './certificates';
import type { SavedFile } from './SavedFile';

export interface FetchOptions {
  headers?: Record<string, string>;
  signal?: AbortSignal;
}

const REDIRECTS = [301, 302, 303, 307, 308];
const BODILESS = [204, 205, 304];
const GET_HEADERS = {
  Accept: '*/*',
  'Cache-Control': 'no-cache',
  Pragma: 'no-cache',
  // Means nothing to a server that is asked for the whole, but keeps the answer out of the browser's cache.
  'If-Range': '"none"',
};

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
export async function fetchInBrowser(
  engine: Engine,
  judge: Judge,
  url: URL,
  { headers = {}, signal }: FetchOptions,
  fileFor: (frameId: string) => Promise<SavedFile>,
): Promise<Response> {
  const { page, targetId, close } = await engine.openHiddenPage();
  signal?.addEventListener('abort', close);
  try {
    signal?.throwIfAborted();
    const refusals = new CertificateRefusals(page);
    await refusals.watch(engine, undefined, judge);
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
    const go = async () => {
      const { isDownload, errorText } = await page.send('Page.navigate', { url: url.href });
      if (!answer) throw new Error(errorText);
      return isDownload;
    };
    const isDownload = await go().catch(async (error) => {
      const isTrusted = await refusals.takeVerdict(url.href, 0);
      if (isTrusted === false) throw new Error(`The certificate of ${url.host} is not trusted`);
      if (!isTrusted) throw error;
      return go();
    });
    const body = isDownload ? (ReadableStream.from(await file) as BodyInit) : null;
    close();
    return new Response(body, { status: answer?.responseStatusCode, headers: answer && headersOf(answer) });
  } catch (error) {
    close();
    throw signal?.aborted ? signal.reason : error;
  }
}
