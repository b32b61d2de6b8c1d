import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream';
import type { TrustingClient } from '../network/TrustingClient';

const HOP_HEADERS = ['connection', 'keep-alive', 'transfer-encoding', 'upgrade'];

function without(headers: IncomingHttpHeaders, names: string[]): IncomingHttpHeaders {
  return Object.fromEntries(Object.entries(headers).filter(([name]) => ![...HOP_HEADERS, ...names].includes(name)));
}

/**
 * Streams a request to another server and its answer back; a redirect there would lose `Authorization`. Cookies go
 * neither way, so a local program that finds the port gains nothing by it.
 */
export function forward(client: TrustingClient, target: URL, request: IncomingMessage, response: ServerResponse): void {
  const headers = without(request.headers, ['host', 'cookie', 'referer']);
  const outgoing = client.request(target, { method: request.method, headers });
  outgoing.on('error', () => response.destroy());
  response.on('close', () => response.writableFinished || outgoing.destroy());
  outgoing.on('response', (answer) => {
    const { location } = answer.headers;
    response.writeHead(answer.statusCode ?? 502, {
      ...without(answer.headers, ['set-cookie', 'clear-site-data', 'service-worker-allowed']),
      ...(location && URL.canParse(location, target) && { location: new URL(location, target).href }),
      // What a server sends must never run as one of the application's own documents.
      'content-security-policy': 'sandbox',
    });
    pipeline(answer, response, () => {});
  });
  request.pipe(outgoing);
}
