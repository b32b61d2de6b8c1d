/*
 * Takes one HTTP request from its raw bytes to a finished response. A preflight is answered at
 * once; otherwise the body is read up to a limit, the request is recorded in the state, and a
 * planned mishap may delay, replace or drop the answer. Without one, the route is looked up and
 * its handler gives an answer, which is then written out as text, bytes, a stream or JSON. The
 * recorded entry is kept in hand until the outcome is known, because its status is filled in
 * afterwards.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { CODE } from '../codes';
import type { RecordedRequest } from '../ServerRecord';
import type { ServerState } from '../ServerState';
import { type Answer, Envelope, invalid, Refusal } from './answers';
import { fieldsOf } from './fields';
import { findRoute, type Route } from './routing';

const BODY_LIMIT_BYTES = 32 * 1024 * 1024;

/**
 * Vary belongs to the repeated origin: a cache must not hand the answer for one origin to a page
 * of another.
 */
const CROSS_ORIGIN_HEADERS = {
  'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE, HEAD, OPTIONS',
  'Access-Control-Allow-Headers':
    'access-token, authorization, content-type, accept, uuid, application-token, vesko-sdk, tus-resumable, ' +
    'upload-length, upload-offset, upload-metadata, upload-defer-length, x-http-method-override, x-requested-with',
  'Access-Control-Expose-Headers':
    'location, upload-offset, upload-length, tus-resumable, tus-version, tus-extension, tus-max-size',
  'Access-Control-Max-Age': '600',
  Vary: 'Origin',
};

interface Site {
  state: ServerState;
  routes: Route[];
  /** The address under which the client reached this server. */
  origin: string;
}

/** Serves a request that the listener has admitted. */
export async function serveRequest(site: Site, request: IncomingMessage, response: ServerResponse) {
  const { state } = site;
  const { method = 'GET', headers } = request;
  // Set before the preflight returns, so that it is part of that answer too; writeHead merges it
  // with the headers given later.
  if (headers.origin) response.setHeader('Access-Control-Allow-Origin', headers.origin);
  if (method === 'OPTIONS') return void response.writeHead(204, CROSS_ORIGIN_HEADERS).end();
  // An upload in this type stays unread here, since its handler takes the request itself as the
  // stream. Its recorded body is therefore undefined.
  const bytes = isStreamed(request) ? Buffer.alloc(0) : await readBytes(request);
  // An empty body is still a Buffer and passes; only undefined means too large. Such a request is
  // refused before it is recorded or can use up a mishap.
  if (!bytes) return send(response, new Refusal(413, CODE.invalidInput, 'The request is too large'));

  // "/a/b?x=1" gives the path "/a/b" and the search "?x=1"; the path is still percent-encoded.
  const [, path = '', search = ''] = /^([^?]*)(.*)$/.exec(request.url ?? '') ?? [];
  const entry: RecordedRequest = { method, path, search, headers, body: parse(bytes.toString()) };
  state.note('requests', entry);
  await state.mishaps.wait(path);

  const mishap = state.mishaps.take(method, path);
  // With "lose" the handler does its work and only the answer is withheld; any other mishap takes
  // the place of the handler, which then never runs.
  const own = mishap && mishap !== 'lose' ? mishap : await answer(site, request, entry, bytes);
  const outcome = mishap === 'lose' ? 'drop' : own;
  entry.status = outcome === 'drop' ? 0 : outcome.status;
  // A browser reads no answer before it has got rid of its whole request.
  request.resume();
  // A browser silently repeats a request whose line closes before the first byte, so break off after it.
  if (outcome === 'drop') request.socket.end('HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\n');
  else await send(response, outcome.body instanceof Envelope ? dated(outcome, state.now()) : outcome);
}

function isStreamed({ headers }: IncomingMessage): boolean {
  return headers['content-type'] === 'application/offset+octet-stream';
}

async function readBytes(request: IncomingMessage): Promise<Buffer<ArrayBuffer> | undefined> {
  const chunks: Buffer[] = [];
  let sizeBytes = 0;
  // Reads on to the end even beyond the limit, but keeps no further chunks, so memory stays
  // bounded while the client can finish sending and receive its 413.
  for await (const chunk of request) {
    sizeBytes += chunk.length;
    if (sizeBytes <= BODY_LIMIT_BYTES) chunks.push(chunk);
  }
  return sizeBytes <= BODY_LIMIT_BYTES ? Buffer.concat(chunks) : undefined;
}

function parse(body: string): unknown {
  try {
    return JSON.parse(body);
  } catch {
    // What is not JSON stays text, which may turn out to be a form later; an empty body becomes
    // undefined.
    return body || undefined;
  }
}

async function answer(
  { state, routes, origin }: Site,
  request: IncomingMessage,
  { method, path, search, body: parsed }: RecordedRequest,
  bytes: Buffer<ArrayBuffer>,
): Promise<Answer | 'drop'> {
  const { headers } = request;
  const stream = isStreamed(request) ? request : undefined;
  // "access-token" wins over "authorization"; "Bearer abc" gives "abc", and an empty value counts
  // as no token.
  const token = String(headers['access-token'] ?? headers.authorization ?? '').replace(/^Bearer /, '') || undefined;
  const query = fieldsOf(new URLSearchParams(search));
  try {
    const { route, params } = findRoute(routes, method, path);
    const body = typeof parsed === 'string' ? ((await readForm(bytes, headers['content-type'])) ?? parsed) : parsed;
    // A request that was held may outlive the server.
    if (state.isClosed) return 'drop';
    // The await keeps a rejected handler inside this try; a bare return would let the error past
    // the catch.
    return await route.handle({ state, origin, headers, params, query, body, stream, token });
  } catch (error) {
    if (error instanceof Refusal) return error;
    // decodeURIComponent throws this on a broken escape such as "%zz", which is the client's
    // mistake and no 500.
    if (error instanceof URIError) return invalid('Malformed path');
    console.error(`The local server failed on ${method} ${path}`, error);
    return { status: 500, body: { message: 'Internal error' } };
  }
}

async function readForm(bytes: Buffer<ArrayBuffer>, contentType = ''): Promise<object | undefined> {
  if (!/form-(data|urlencoded)/.test(contentType)) return undefined;
  try {
    // Response picks the multipart or urlencoded parser, and the multipart boundary, from the
    // content type.
    return fieldsOf(await new Response(bytes, { headers: { 'content-type': contentType } }).formData());
  } catch {
    throw invalid('Malformed form');
  }
}

function dated({ body, ...answer }: Answer, time: number): Answer {
  return { ...answer, body: { ...(body as Envelope), time } };
}

async function send(response: ServerResponse, { status, body, contentType, headers }: Answer): Promise<void> {
  // The answer's own headers come last and so win over the defaults.
  response.writeHead(status, {
    ...CROSS_ORIGIN_HEADERS,
    'Content-Type': contentType ?? 'application/json; charset=utf-8',
    'Cache-Control': 'no-store',
    ...headers,
  });
  // A function writes and ends the response by itself, which lets a handler send part of a body or
  // break off.
  if (typeof body === 'function') await body(response);
  else if (body instanceof Readable) await pipeline(body, response);
  else response.end(typeof body === 'string' || body instanceof Uint8Array ? body : JSON.stringify(body));
}
