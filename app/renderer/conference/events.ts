import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  interface GroupMediaChannel {
    /** The call's window has become small or docked. */
    [APP_EVENTS.CHATS_MEDIA_VIEW_UPDATE]: [state?: { disabled: boolean }];
  }
}
