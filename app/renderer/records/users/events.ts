import type { APP_EVENTS } from '../../core/bus';
import type { InCallEvent, PresenceEvent, UserChangedEvent } from './records';

declare module '../../core/bus' {
  /** The server's own words, which nothing has checked. */
  interface SocketChannel {
    [APP_EVENTS.ONLINE_STATUS]: [presence: PresenceEvent];
    [APP_EVENTS.IN_CALL_STATUS]: [presence: InCallEvent];
    [APP_EVENTS.USER_DATA_CHANGE]: [change: UserChangedEvent];
  }
}
