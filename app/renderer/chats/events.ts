import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  interface AppChannel {
    /** The chat of the running call is open: a small call can be docked beside it. */
    [APP_EVENTS.CALL_CHAT_OPENED]: [];
  }
}
