import type { ConferenceModel } from '../conference/ConferenceModel';
import type { ConferenceAttributes } from '../conference/records';
import type { CallRequest } from './CallScreens';

type Timer = ReturnType<typeof setTimeout>;

export interface Placing {
  readonly name: 'placing';
  readonly roomID?: string | null;
  /** The other one calls at the same moment. The server's answer brings both together, unless it refuses. */
  crossing?: ConferenceAttributes;
}

export interface Ringing {
  readonly name: 'ringing';
  readonly conference: ConferenceModel;
  readonly request: CallRequest;
  readonly timeoutID?: Timer;
}

export interface Answered {
  readonly name: 'answered';
  readonly conference: ConferenceModel;
  /** Shown until the window opens. Who joins a running call has none. */
  readonly request?: CallRequest;
  timeoutID?: Timer;
  /** The user's own as they answered: whatever it has become since, another device may have done. */
  readonly statusBefore?: number;
  /** The line is back, but the answer waits until it is known where the call is. */
  isHeldBack?: boolean;
  /** By the server, or by the one who was called. */
  isConfirmed?: boolean;
  /** Another of the user's devices has answered, too. */
  isTakenElsewhere?: boolean;
}

interface Joined {
  readonly name: 'joined';
  readonly conference: ConferenceModel;
}

/**
 * What the user's one call is at: the server is asked to make it, it is dialled or rings, somebody has taken it, its
 * window opens or is open. What a phase holds ends with it, and whoever awaits something compares the phase.
 */
export type CallPhase = { readonly name: 'idle' } | Placing | Ringing | Answered | Joined;
