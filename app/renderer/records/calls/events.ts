import type { APP_EVENTS } from '../../core/bus';

export interface OutgoingCall {
  /** A user's or a room's id; of an outside phone, the number. */
  targetID?: string;
  typeMedia?: number;
  typeUnion?: number;
  callType?: string;
  isExternal?: boolean;
  selectedParticipants?: string[] | null;
  excludedParticipants?: string[] | null;
  roomID?: string | null;
  userInitiate?: string | null;
  usersCount?: number | null;
  avatar?: string | null;
  name?: string;
}

declare module '../../core/bus' {
  interface BusEvents {
    [APP_EVENTS.START_OUTGOING_CALL]: [call: OutgoingCall];
  }

  /** The server's own words, which nothing has checked. */
  interface SocketChannel {
    [APP_EVENTS.CALL_HISTORY_UPDATED]: [call?: { roomId?: string }];
  }
}
