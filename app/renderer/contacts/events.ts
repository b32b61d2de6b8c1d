import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  interface BusEvents {
    /** Back to the message field, unless another has the keyboard. */
    [APP_EVENTS.FOCUS_TEXTAREA]: [];
  }
}
