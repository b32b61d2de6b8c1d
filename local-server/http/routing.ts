/*
 * Builds routes from address texts and matches incoming paths against them, segment by segment.
 * Both sides are split by the same function, so they lose empty segments alike. The caller
 * combines the decoded params with the rest of a Call and passes it to the route's handle, where a
 * signed-in route first looks up the user.
 */
import { CODE } from '../codes';
import type { User } from '../organization/records';
import type { ServerState } from '../ServerState';
import { type Answer, Refusal } from './answers';

export interface Call {
  state: ServerState;
  /** The address under which the client reached this server. */
  origin: string;
  params: Record<string, string | undefined>;
  query: URLSearchParams;
  body: Record<string, unknown>;
  token?: string;
}

export interface Route {
  method: string;
  segments: string[];
  handle(call: Call): Answer;
}

type Address = `${'GET' | 'POST' | 'PUT' | 'DELETE'} /${string}`;

/** A route that asks for no token. ":name" in the address stands for one segment. */
export function open(address: Address, handle: (call: Call) => Answer): Route {
  const [method = '', path = ''] = address.split(' ');
  return { method, segments: segmentsOf(path), handle };
}

/**
 * The lookup runs at each call, before the handler, which can therefore rely on me. When no user
 * is found the route ends in a 401.
 */
export function signedIn(address: Address, handle: (call: Call & { me: User }) => Answer): Route {
  return open(address, (call) => {
    const me = call.state.directory.user(call.state.tokens.userIdOf(call.token));
    if (!me) throw new Refusal(401, CODE.unauthorized, 'Invalid token');
    return handle({ ...call, me });
  });
}

/** The first route that fits. Repeated and trailing slashes mean nothing: clients join addresses as text. */
export function findRoute(routes: Route[], method: string, path: string) {
  const given = segmentsOf(path);
  // Order decides: a ":name" route listed earlier wins over a literal one behind it.
  const route = routes.find(
    ({ method: routeMethod, segments }) =>
      routeMethod === method &&
      segments.length === given.length &&
      segments.every((segment, index) => segment.startsWith(':') || segment === given[index]),
  );
  if (!route) return undefined;
  const params: Call['params'] = {};
  for (const [index, segment] of route.segments.entries()) {
    // Decoded only after the split, so "a%2Fb" stays one parameter and becomes "a/b". A malformed
    // escape throws a URIError.
    if (segment.startsWith(':')) params[segment.slice(1)] = decodeURIComponent(given[index] ?? '');
  }
  return { route, params };
}

export function pageOf<Item>(items: Item[], page: unknown, size: number): Item[] {
  // Pages count from 1: page 3 with size 20 starts at item 40. A missing page, a text, 0 or a
  // negative number gives the first page.
  const start = (Math.max(Number(page) || 1, 1) - 1) * size;
  return items.slice(start, start + size);
}

function segmentsOf(path: string): string[] {
  return path.split('/').filter(Boolean);
}
