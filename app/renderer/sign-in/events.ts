/*
 * Types the payload of the event that shows or hides the sign-in tabs.
 */
import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.TOGGLE_AUTH_TABS]: [areShown: boolean];
  }
}
