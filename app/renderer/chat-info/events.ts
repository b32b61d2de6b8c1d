import type { APP_EVENTS } from '../core/bus';
import type { AnyChat } from '../records/chats';

declare module '../core/bus' {
  interface BusEvents {
    /** These sections of the panel are there, and can be opened. */
    [APP_EVENTS.CHATS_SHARED_OPENED]: [];
    [APP_EVENTS.CHATS_ABOUT_OPENED]: [];
    [APP_EVENTS.OPEN_LEAVE_GROUP]: [chat: AnyChat];
  }

  interface ChatsChannel {
    [APP_EVENTS.MANAGER_PROFILE_POPUP]: [userId: string];
  }
}
