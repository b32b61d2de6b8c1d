import type { APP_EVENTS } from '../core/bus';
import type { AnyChat } from '../records/chats';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.APP_CURRENT_CHAT]: [chat: AnyChat];
  }

  interface AppChannel {
    /** The chat of the running call is open: a small call can be docked beside it. */
    [APP_EVENTS.CALL_CHAT_OPENED]: [];
  }
}
