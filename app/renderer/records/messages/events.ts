import type { APP_EVENTS } from '../../core/bus';
import type { PinChange, ReactionsChange } from './model/MessageModel';

declare module '../../core/bus' {
  /** The server's own words, which nothing has checked. */
  interface SocketChannel {
    [APP_EVENTS.REACTIONS_CHANGED]: [change: ReactionsChange];
    [APP_EVENTS.MESSAGES_PINNED]: [change: PinChange];
    [APP_EVENTS.MESSAGES_UNPINNED]: [change: PinChange];
    [APP_EVENTS.ALL_MESSAGES_UNPINNED]: [change: PinChange];
  }
}
