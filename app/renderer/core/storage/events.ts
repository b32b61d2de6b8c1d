import type { APP_EVENTS } from '../bus';

declare module '../bus' {
  interface BusEvents {
    /** Another window of this origin, or this page itself, may say anything. */
    [APP_EVENTS.BROADCAST_CHANNEL_MESSAGE]: [message: unknown];
  }
}
