/*
 * Sends one JSON request with a bearer token and settles with the parsed answer or an error, while
 * a timer and the caller's abort act on the same controller, so that either can end the fetch or
 * the reading of the body.
 */
import { LIBRARY_VERSION } from '../constants';

export const TIMED_OUT = 'HTTP request timed out';

const TIME_LIMIT_MS = 10_000;

export interface HttpRequest {
  abort(): void;
}

export class HttpStatusError extends Error {
  constructor(
    readonly status: number,
    readonly statusText: string,
  ) {
    super(`HTTP response status code: ${status}`);
  }
}

interface Order {
  method: string;
  url: string;
  token: string;
  body?: object;
  onCreated?: (request: HttpRequest) => void;
}

/** One request to the media service. Resolves with the parsed answer; an empty one counts as an empty object. */
export async function httpRequest({ method, url, token, body, onCreated }: Order): Promise<unknown> {
  const request = new AbortController();
  const timer = setTimeout(() => request.abort(new Error(TIMED_OUT)), TIME_LIMIT_MS);
  try {
    const answer = fetch(url, {
      method,
      headers: {
        'Content-Type': 'application/json; charset=UTF-8',
        Accept: 'application/json',
        Authorization: `Bearer ${token}`,
        'Vesko-SDK': `Vesko Web SDK ${LIBRARY_VERSION}`,
      },
      body: body && JSON.stringify(body),
      signal: request.signal,
    });
    // Handed out before the first await, so the caller holds it while the request is still
    // running.
    onCreated?.(request);
    const response = await answer;
    if (!response.ok) throw new HttpStatusError(response.status, response.statusText);
    return JSON.parse((await response.text()) || '{}');
  } catch (error) {
    // The abort reason goes first: after ten seconds that is the TIMED_OUT error. Without an
    // abort, a failed status or unreadable JSON passes through unchanged.
    throw request.signal.reason ?? error;
  } finally {
    clearTimeout(timer);
  }
}
