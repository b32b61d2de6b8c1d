import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  /** What was clicked in a user's profile opens in the info panel of the chat with them. */
  interface GroupMediaChannel {
    [APP_EVENTS.CHATS_MEDIA_OPEN]: [click: JQuery.Event & { target: Element }];
    [APP_EVENTS.CHATS_ABOUT_OPEN]: [click: JQuery.Event & { target: Element }];
    [APP_EVENTS.CHATS_SHARED_OPEN]: [click: JQuery.Event & { target: Element }];
  }
}
