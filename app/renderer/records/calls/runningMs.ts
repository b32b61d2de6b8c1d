import { serverTime } from '../../core/app-state';
import { CHAT_TYPES } from '../../core/consts';

interface RunningConference {
  /** One of `CHAT_TYPES`. */
  typeUnion?: number;
  created?: number;
  callStarted?: number;
}

/** For how long a call has run, by the server's clock. One between two people begins with its answer, as its history has it. */
export function runningMs({ typeUnion, created, callStarted }: RunningConference): number {
  const isPrivate = typeUnion === CHAT_TYPES.PRIVATE || typeUnion === CHAT_TYPES.PHONE;
  const now = serverTime.now();
  return Math.max(0, now - Number((isPrivate && callStarted) || (created ?? now)));
}
