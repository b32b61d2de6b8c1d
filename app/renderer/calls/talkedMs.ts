import type { LastConference } from '../records/calls';

/** How long the user was in a call that is over. The ringing before is no part of it, nor what the others said later. */
export function talkedMs({ started, ended }: Pick<LastConference, 'started' | 'ended'>): number {
  return Math.max(0, Number(ended) - Number(started)) || 0;
}
