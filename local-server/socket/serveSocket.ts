/*
 * Keeps one socket connection in step with the server's state. A login ties the connection to a
 * user as a line, later events go to the handlers in clientEvents, and closing removes the line
 * again. Events in both directions are written to the record before they are handled or sent.
 * Presence is worked out from the lines that are left, so the set of lines has to change before
 * updatePresence is called.
 */
import type { Socket } from 'socket.io';
import { CODE } from '../codes';
import type { RecordedConnection } from '../ServerRecord';
import type { ClientLine, ServerState } from '../ServerState';
import { clientEvents } from './clientEvents';

/** Serves one connection: nothing but "login" is taken until a login has succeeded. */
export function serveSocket(state: ServerState, socket: Socket): void {
  const entry: RecordedConnection = { engineProtocol: socket.conn.protocol, isOpen: true };
  // push returns the new length, so one less is the index of this entry, which the recorded events
  // refer to.
  const connection = state.record.connections.push(entry) - 1;
  let line: ClientLine | undefined;

  function send(name: string, payload?: unknown): void {
    state.record.events.push({ connection, from: 'server', name, payload });
    // Without a payload the event goes out with no argument at all, instead of an undefined one.
    socket.emit(name, ...(payload === undefined ? [] : [payload]));
  }

  function leave(): void {
    if (!line) return;
    // The line goes first, or updatePresence would still find it and keep the user online.
    state.lines.delete(line);
    updatePresence(state, line.userId);
    line = undefined;
  }

  function logIn({ token, processId }: Record<string, unknown>): void {
    // A further login on the same connection drops the former user first, so a refused one leaves
    // nobody logged in.
    leave();
    const userId = state.tokens.userIdOf(token);
    // A refusal waiting in the queue is used up by one login and comes before the other checks,
    // even if the token is good.
    const refusal = state.socketLoginRefusals.shift() ?? (processId ? undefined : CODE.emptyProcessId);
    if (refusal || !userId) {
      send('socketerror', { code: refusal ?? CODE.unauthorized });
      return;
    }
    entry.userId = userId;
    line = { userId, send };
    state.lines.add(line);
    send('logined');
    updatePresence(state, userId);
  }

  socket.onAny((name: string, payload: unknown) => {
    state.record.events.push({ connection, from: 'client', name, payload });
    // A payload of null also has the type "object", but spreading it gives an empty object, so
    // handlers can read fields from it.
    const fields = typeof payload === 'object' ? { ...payload } : {};
    const me = state.directory.user(line?.userId);
    if (name === 'login') logIn(fields);
    else if (me) clientEvents.get(name)?.(state, me, fields);
    else send('socketerror', { code: CODE.unauthorized, command: name });
  });

  socket.on('disconnect', () => {
    entry.isOpen = false;
    leave();
  });
}

function updatePresence(state: ServerState, userId: string): void {
  const user = state.directory.user(userId);
  // A user with two connections stays online when one closes, since the other line is still found.
  // Nobody is told until the status really changes.
  const status = [...state.lines].some((line) => line.userId === userId) ? 1 : 0;
  if (!user || user.onlineStatus === status) return;
  user.onlineStatus = status;
  user.lastSeen = Date.now();
  for (const line of state.lines) {
    if (line.userId !== userId) line.send('onlinestatus', { userId, status, lastSeen: user.lastSeen });
  }
}
