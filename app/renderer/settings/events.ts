import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  interface BusEvents {
    /** Empty: nothing is wrong any more. */
    [APP_EVENTS.APP_SETTINGS_ERROR]: [text: string];
    [APP_EVENTS.APP_BADGE_INFO_TYPE_CHANGED]: [];
  }

  interface ChatsChannel {
    [APP_EVENTS.SETTINGS_USER_CLOSE]: [];
  }
}
