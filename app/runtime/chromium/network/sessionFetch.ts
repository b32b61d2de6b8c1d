import type { IncomingMessage } from 'node:http';
import { ReadableStream } from 'node:stream/web';
import type { Cookies } from '../../api';
import type { TrustingClient } from './TrustingClient';

const MAX_REDIRECTS = 20;

export interface FetchOptions {
  signal?: AbortSignal;
  headers?: Record<string, string>;
}

function responseOf(answer: IncomingMessage): Response {
  const status = answer.statusCode ?? 502;
  const headers = Object.entries(answer.headers).map(([name, value]): [string, string] => [name, String(value)]);
  const hasBody = ![204, 205, 304].includes(status);
  if (!hasBody) answer.resume();
  // `Readable.toWeb` would copy every byte, a third of what a large download costs the host.
  return new Response(hasBody ? (ReadableStream.from(answer) as BodyInit) : null, { status, headers });
}

/** The browser's own way to fetch for the host gives no progress. The caller's headers stay with the first origin. */
export async function sessionFetch(
  client: TrustingClient,
  cookies: Cookies,
  address: string,
  { signal, headers }: FetchOptions = {},
): Promise<Response> {
  let url = new URL(address);
  const { origin } = url;
  for (let redirects = 0; redirects <= MAX_REDIRECTS; redirects++) {
    const cookie = (await cookies.get({ url: url.href })).map(({ name, value }) => `${name}=${value}`).join('; ');
    const options = { signal, headers: { ...(cookie && { cookie }), ...(url.origin === origin && headers) } };
    const answer = await new Promise<IncomingMessage>((resolve, reject) => {
      client.request(url, options).on('response', resolve).on('error', reject).end();
    });
    const { location } = answer.headers;
    if (!location || ![301, 302, 303, 307, 308].includes(answer.statusCode ?? 0)) return responseOf(answer);
    answer.resume();
    url = new URL(location, url);
  }
  throw new Error('Too many redirects');
}
