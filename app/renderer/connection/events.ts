import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  /** What else comes here are the server's words: their records declare them. */
  interface SocketChannel {
    [APP_EVENTS.SOCKET_CONNECT]: [];
    [APP_EVENTS.SOCKET_RECONNECT]: [];
    [APP_EVENTS.SOCKET_BEGINS_TO_HEAR]: [];
  }
}
