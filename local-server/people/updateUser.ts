/*
 * Merges changed fields into a user record and announces them; the broadcast carries only these
 * fields and goes out before the save, whose result is returned.
 */
import type { ServerState, User } from '../core';

/** Changes a user record and tells everybody. */
export function updateUser(state: ServerState, user: User, fields: Partial<User>): User {
  state.sendToAll('user_updated', { _id: user._id, user: fields });
  return state.users.save({ ...user, ...fields });
}

export function setDoNotDisturb(state: ServerState, user: User, doNotDisturb: boolean): User {
  const changed = updateUser(state, user, { doNotDisturb });
  state.sendTo(user._id, 'set_donotdisturb_self', { state: doNotDisturb });
  return changed;
}
