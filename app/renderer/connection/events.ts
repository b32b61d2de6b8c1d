import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.USER_LOGIN]: [];
    [APP_EVENTS.USER_LOGOUT]: [];
    /** The server has ended the session. */
    [APP_EVENTS.FORCED_LOGOUT]: [];
    [APP_EVENTS.CHAT_MUTE_TOGGLED]: [change: { chatId?: string | null; roomId?: string; muted: number }];
  }

  /** What else comes here are the server's words: their records declare them. */
  interface SocketChannel {
    [APP_EVENTS.SOCKET_CONNECT]: [];
    [APP_EVENTS.SOCKET_RECONNECT]: [];
    [APP_EVENTS.SOCKET_BEGINS_TO_HEAR]: [];
  }
}
