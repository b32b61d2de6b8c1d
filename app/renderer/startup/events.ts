import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.ROUTE_CHANGE]: [section: string];
    /** Another server answers from now on. */
    [APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED]: [];
  }
}
