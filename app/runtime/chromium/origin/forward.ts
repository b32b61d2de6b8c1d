import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import type { BrowserRequest } from '../network/requestInBrowser';

export type SendRequest = (url: URL, options: BrowserRequest) => Promise<Response>;

const HOP_HEADERS = ['connection', 'keep-alive', 'transfer-encoding', 'upgrade'];

function without(headers: Iterable<[string, unknown]>, names: string[]): Record<string, string> {
  const kept = [...headers].filter(([name]) => ![...HOP_HEADERS, ...names].includes(name));
  return Object.fromEntries(kept.map(([name, value]) => [name, String(value)]));
}

/**
 * Streams a request's answer from another server; a redirect there would lose `Authorization`. Cookies go neither way, so a
 * local program that finds the port gains nothing by it.
 */
export async function forward(
  send: SendRequest,
  target: URL,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const leaving = new AbortController();
  response.on('close', () => leaving.abort());
  try {
    const body = await buffer(request);
    const answer = await send(target, {
      method: request.method,
      headers: without(Object.entries(request.headers), ['host', 'cookie', 'referer']),
      body: body.length > 0 ? body : undefined,
      signal: leaving.signal,
    });
    const location = answer.headers.get('location');
    response.writeHead(answer.status, {
      ...without(answer.headers, ['set-cookie', 'clear-site-data', 'service-worker-allowed']),
      ...(location && URL.canParse(location, target) && { location: new URL(location, target).href }),
      // What a server sends must never run as one of the application's own documents.
      'content-security-policy': 'sandbox',
    });
    if (answer.body) await pipeline(answer.body, response);
    else response.end();
  } catch {
    response.destroy();
  }
}
