import { CALL_STATUS } from '../calls/Conference';
import type { CallSnapshot, ServerState } from '../core';
import { partsOf, saveCall } from './storedCalls';

const GOES_ON: number[] = [CALL_STATUS.calling, CALL_STATUS.talking];

/**
 * Writes what has become of a call into everybody's history. Those for whom it has just begun or ended are told, after
 * the event of the end itself: a row that hears of its new history first stays on the ended call.
 */
export function takeCall(state: ServerState, call: CallSnapshot): void {
  const before = new Map(partsOf(state, call.id).map(({ id, status }) => [id, status]));
  saveCall(state, call);
  const changed = call.users.filter(({ id, status }) => {
    const earlier = before.get(id);
    return earlier === undefined || (GOES_ON.includes(earlier) && !GOES_ON.includes(status));
  });
  const told = call.ended ? call.users : changed;
  state.sendTo(
    told.map(({ id }) => id),
    'update_call_history',
    { roomId: call.roomID },
  );
}
