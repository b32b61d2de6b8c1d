/*
 * Carries one socket from connection to disconnect. Each client event is recorded, may be
 * swallowed by a planned mishap, and is then carried out as a login or as one of the known events.
 * What the connection remembers of its user is the line: a login sets it, other events find their
 * user through it, and a new login or the disconnect takes it out of the shared lines. Thrown
 * errors and rejected promises both end as a "socketerror" to the client.
 */
import type { Socket } from 'socket.io';
import { z } from 'zod';
import { CODE } from '../codes';
import { Refusal } from '../http/answers';
import type { RecordedConnection } from '../ServerRecord';
import type { ServerState } from '../ServerState';
import type { ClientLine } from './Lines';
import type { SocketEvent } from './socketEvent';

/**
 * Parsing cannot fail: a missing or malformed payload gives empty strings, which the login then
 * refuses with a code.
 */
const LoginSchema = z
  .object({ token: z.string().catch(''), processId: z.string().catch('') })
  .catch({ token: '', processId: '' });

/** Serves one connection: nothing but "login" is taken until a login has succeeded. */
export function serveSocket(state: ServerState, events: Map<string, SocketEvent>, socket: Socket): void {
  const entry: RecordedConnection = { engineProtocol: socket.conn.protocol, isOpen: true };
  const connection = state.note('connections', entry);
  let line: ClientLine | undefined;

  function send(name: string, payload?: unknown): void {
    state.note('events', { connection, from: 'server', name, payload });
    socket.emit(name, ...(payload === undefined ? [] : [payload]));
  }

  function leave(): void {
    if (line) state.lines.delete(line);
    line = undefined;
  }

  function logIn(payload: unknown): void {
    // A repeated login gives up the earlier one first, so a refused attempt leaves the socket
    // logged out.
    leave();
    const { token, processId } = LoginSchema.parse(payload);
    const userId = state.tokens.userIdOf(token);
    // A planned refusal is used up even if the token is bad, and comes before the check for an
    // empty processId.
    const refusal = state.mishaps.socketLoginRefusals.shift() ?? (processId ? undefined : CODE.emptyProcessId);
    if (refusal || !userId) {
      send('socketerror', { code: refusal ?? CODE.unauthorized });
      return;
    }
    entry.userId = userId;
    line = { userId, processId, send };
    // Goes out before the line is added, because adding it runs the arrival callback, which may
    // already send to this client.
    send('logined');
    state.lines.add(line);
  }

  function carryOut(name: string, payload: unknown): unknown {
    if (name === 'login') return logIn(payload);
    const me = state.users.get(line?.userId);
    if (!me) throw new Refusal(401, CODE.unauthorized, 'Not logged in');
    return events.get(name)?.handle({ state, me, payload, line });
  }

  function refuse(command: string, error: unknown): void {
    if (!(error instanceof Refusal)) console.error(`The local server failed on the event ${command}`, error);
    send('socketerror', { code: error instanceof Refusal ? error.body.errCode : CODE.internal, command });
  }

  socket.onAny((name: string, payload: unknown) => {
    state.note('events', { connection, from: 'client', name, payload });
    if (state.mishaps.swallows(name)) return;
    try {
      const outcome = carryOut(name, payload);
      if (outcome instanceof Promise) outcome.catch((error) => refuse(name, error));
    } catch (error) {
      refuse(name, error);
    }
  });

  socket.on('disconnect', () => {
    entry.isOpen = false;
    leave();
  });
}
