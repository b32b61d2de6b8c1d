import type Backbone from 'backbone';
import { injector } from '../../core/injector';

/** What screens ask of the call manager, which lies on a higher floor than the records. */
export interface CallManagerFace {
  isCalling: boolean;
  /** The call that rings here or is dialled. Its request is on the screen for exactly as long. */
  readonly ringingCall: Backbone.Model | null;
  conferenceCollection: Backbone.Collection;
  /** Nothing rings or runs, unless it is this room's call that rings. */
  canCall(roomID: string | null | undefined): boolean;
  /** The user is in this room's call, or on the way into it. */
  isInCallOf(roomID: string | null | undefined): boolean;
  /** The room of the call whose window is open. */
  getActiveCallRoomId(): string | null;
  /** The call's window is docked in the info panel. */
  isCallingModal(): boolean;
  isCallingSmallModal(): boolean;
  /** Leaves the call of this room. Without such a call nothing happens, which also holds for the next. */
  finishConference(call: { roomID?: string | null }): void;
  /** Ends the call of this room for everybody. */
  cancelConference(call: { roomID?: string | null }): void;
}

declare module '../../core/injector' {
  interface PageServices {
    'call.manager': CallManagerFace;
  }
}

export function getCallManager(): CallManagerFace {
  return injector.get('call.manager');
}
