/*
 * Takes one HTTP request from reading to reply. The request is recorded first, then planned
 * mishaps may hold it up or replace its answer, and otherwise the matching route handles it. The
 * recorded entry is also the source of the route's input, and what a route throws is turned into
 * an answer before anything is sent.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import { CODE } from '../codes';
import type { RecordedRequest } from '../ServerRecord';
import type { ServerState } from '../ServerState';
import { type Answer, found, Refusal } from './answers';
import { findRoute, type Route } from './routing';

const CROSS_ORIGIN_HEADERS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE, HEAD, OPTIONS',
  'Access-Control-Allow-Headers':
    'access-token, authorization, content-type, accept, uuid, application-token, vesko-sdk, tus-resumable, ' +
    'upload-length, upload-offset, upload-metadata, upload-defer-length, x-http-method-override, x-requested-with',
  'Access-Control-Expose-Headers':
    'location, upload-offset, upload-length, tus-resumable, tus-version, tus-extension, tus-max-size',
  'Access-Control-Max-Age': '600',
};

export async function serveRequest(
  state: ServerState,
  routes: Route[],
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  // Preflights leave before the recording, so they neither show up among the requests nor use up a
  // planned mishap.
  if (request.method === 'OPTIONS') {
    response.writeHead(204, CROSS_ORIGIN_HEADERS).end();
    return;
  }
  const entry = await readRequest(request);
  // Recorded before the wait, so a request that is being held can already be seen. Its status
  // follows once the outcome is known.
  state.record.requests.push(entry);
  await state.mishaps.wait(entry.path);

  const origin = `${'encrypted' in request.socket ? 'https' : 'http'}://${request.headers.host}`;
  // A planned outcome takes the place of the route, whose handler then does not run and changes
  // nothing.
  const outcome = state.mishaps.take(entry.method, entry.path) ?? answer(state, routes, entry, origin);
  entry.status = outcome === 'drop' ? 0 : outcome.status;
  // A browser silently repeats a request whose line closes before the first byte, so break off after it.
  if (outcome === 'drop') request.socket.end('HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\n');
  else send(response, outcome);
}

async function readRequest(request: IncomingMessage): Promise<RecordedRequest> {
  // Splits at the first question mark, which stays in search; URLSearchParams skips it later.
  const [, path = '', search = ''] = /^([^?]*)(.*)$/.exec(request.url ?? '') ?? [];
  return { method: request.method ?? 'GET', path, search, headers: request.headers, body: parse(await text(request)) };
}

function parse(body: string): unknown {
  try {
    return JSON.parse(body);
  } catch {
    // A body that is not JSON is kept as text, and an empty one becomes undefined.
    return body || undefined;
  }
}

function answer(state: ServerState, routes: Route[], request: RecordedRequest, origin: string): Answer {
  const { headers, method, path, search } = request;
  // The access-token header wins over authorization. An empty token becomes undefined, the same as
  // none.
  const token = String(headers['access-token'] ?? headers.authorization ?? '').replace(/^Bearer /, '') || undefined;
  // Handlers can count on an object: null, a text or a number becomes {}, and an array turns into
  // an object with its indexes as keys.
  const body = typeof request.body === 'object' ? { ...request.body } : {};
  try {
    const { route, params } = found(findRoute(routes, method, path), 'Path');
    return route.handle({ state, origin, params, query: new URLSearchParams(search), body, token });
  } catch (error) {
    // A Refusal has the status and body of an Answer, so it can be sent as it is.
    if (error instanceof Refusal) return error;
    // Comes from decoding the path's parameters, so the fault lies with the client and is not
    // logged as a failure.
    if (error instanceof URIError) return new Refusal(400, CODE.invalidInput, 'Malformed path');
    console.error(`The local server failed on ${method} ${path}`, error);
    return { status: 500, body: { message: 'Internal error' } };
  }
}

function send(
  response: ServerResponse,
  { status, body, contentType = 'application/json; charset=utf-8' }: Answer,
): void {
  response
    .writeHead(status, { ...CROSS_ORIGIN_HEADERS, 'Content-Type': contentType, 'Cache-Control': 'no-store' })
    .end(typeof body === 'string' ? body : JSON.stringify(body));
}
