/*
 * Keeps a user's stored `inCall` mark, 1 or 0, and tells all clients only when it really changes.
 */
import { found, type ServerState } from '../core';

/** Everybody sees who is in a call. */
export function showInCall(state: ServerState, userId: string, isInCall: boolean): void {
  const inCall = isInCall ? 1 : 0;
  const user = found(state.users.get(userId), 'User');
  if (user.inCall === inCall) return;
  state.users.save({ ...user, inCall });
  state.sendToAll('incallstatus', { userId, inCall });
}
