import { type ClientLine, perServer, type ServerState } from '../core';

const linesOf = perServer(() => new Map<string, ClientLine>());

/** Shows a user as online who has no window, or no longer. */
export function setPresent(state: ServerState, userId: string, isPresent: boolean): void {
  const line = linesOf(state).get(userId) ?? { userId, isStandIn: true, send() {} };
  linesOf(state).set(userId, line);
  if (isPresent) state.lines.add(line);
  else state.lines.delete(line);
}
