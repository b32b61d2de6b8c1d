import type { IncomingHttpHeaders, IncomingMessage } from 'node:http';
import type { z } from 'zod';
import { CODE } from '../codes';
import type { ServerState } from '../ServerState';
import type { User } from '../Users';
import { type Answer, checked, found, Refusal } from './answers';

type Address = `${'GET' | 'HEAD' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'} /${string}`;

type ParamNames<Path> = Path extends `${infer Segment}/${infer Rest}`
  ? ParamNames<Segment> | ParamNames<Rest>
  : Path extends `${':' | '*'}${infer Name}`
    ? Name
    : never;

export interface Call<Path = string, Query = unknown, Body = unknown> {
  state: ServerState;
  /** The address under which the client reached this server. */
  origin: string;
  headers: IncomingHttpHeaders;
  params: Record<ParamNames<Path>, string>;
  /** Texts; a name that is repeated gives a list. */
  query: Query;
  /** Read from JSON or from a form, whose files are `File`s. */
  body: Body;
  /** The unread bytes of a resumable upload, in place of a body. */
  stream?: IncomingMessage;
  token?: string;
}

interface Schemas<Query, Body> {
  query?: z.ZodType<Query>;
  body?: z.ZodType<Body>;
}

export interface Route extends Schemas<unknown, unknown> {
  method: string;
  segments: string[];
  needsToken: boolean;
  /** `me` is given for somebody who acts without a window. */
  handle(call: Call & { me?: User }): Answer | Promise<Answer>;
}

type Handler<Given> = (call: Given) => Answer | Promise<Answer>;
type Definition<Path, Query, Body, More> =
  | [handle: Handler<Call<Path> & More>]
  | [schemas: Schemas<Query, Body>, handle: Handler<Call<Path, Query, Body> & More>];

interface RouteMaker<More> {
  <Path extends Address>(address: Path, handle: Handler<Call<Path> & More>): Route;
  <Path extends Address, Query, Body>(
    address: Path,
    schemas: Schemas<Query, Body>,
    handle: Handler<Call<Path, Query, Body> & More>,
  ): Route;
}

/**
 * A route that asks for no token. In the address ":name" stands for one segment and "*name" for all that follow.
 * The handler runs as one change, up to its first `await`.
 */
export const open = routeMaker(false) as RouteMaker<unknown>;

export const signedIn = routeMaker(true) as RouteMaker<{ me: User }>;

function routeMaker(needsToken: boolean) {
  return (address: Address, ...definition: Definition<string, unknown, unknown, { me?: User }>): Route => {
    const [method = '', path = ''] = address.split(' ');
    const [schemas, handle] = definition.length === 1 ? [{}, definition[0]] : definition;
    const answer: Route['handle'] = (call) => {
      const me = needsToken ? (call.me ?? holderOf(call)) : undefined;
      const query = schemas.query ? checked(schemas.query, call.query) : call.query;
      const body = schemas.body ? checked(schemas.body, call.body ?? {}) : call.body;
      return call.state.store.change(() => handle({ ...call, me, query, body }));
    };
    return { ...schemas, method, segments: segmentsOf(path), needsToken, handle: answer };
  };
}

function holderOf({ state, token }: Call): User {
  const me = state.users.get(state.tokens.userIdOf(token));
  if (!me) throw new Refusal(401, CODE.unauthorized, 'Invalid token');
  return me;
}

/** The first route that fits. Repeated and trailing slashes mean nothing: clients join addresses as text. */
export function findRoute(routes: Route[], method: string, path: string) {
  const given = segmentsOf(path);
  const route = found(
    routes.find((each) => each.method === method && fits(each.segments, given)),
    'Path',
  );
  const params: Record<string, string> = {};
  for (const [index, segment] of route.segments.entries()) {
    const taken = given.slice(index, segment.startsWith('*') ? undefined : index + 1);
    if (isParam(segment)) params[segment.slice(1)] = decodeURIComponent(taken.join('/'));
  }
  return { route, params };
}

export function isParam(segment: string): boolean {
  return /^[:*]/.test(segment);
}

function fits(segments: string[], given: string[]): boolean {
  const hasRest = segments.at(-1)?.startsWith('*');
  return (
    (hasRest ? given.length >= segments.length : given.length === segments.length) &&
    segments.every((segment, index) => isParam(segment) || segment === given[index])
  );
}

function segmentsOf(path: string): string[] {
  return path.split('/').filter(Boolean);
}
