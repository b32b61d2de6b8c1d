import type { APP_EVENTS } from '../../core/bus';

declare module '../../core/bus' {
  /** The server's own words, which nothing has checked. */
  interface SocketChannel {
    [APP_EVENTS.CALL_HISTORY_UPDATED]: [call?: { roomId?: string }];
  }
}
