import type { APP_EVENTS } from '../core/bus';
import type { AnyChat, FoundMessageChatModel } from '../records/chats';
import type { PageState } from './pageState';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.APP_CURRENT_CHAT]: [chat: AnyChat];
  }

  interface AppChannel {
    /** The chat of the running call is open: a small call can be docked beside it. */
    [APP_EVENTS.CALL_CHAT_OPENED]: [];
  }

  interface ChatsChannel {
    [APP_EVENTS.CHATS_STATE_REQUEST]: () => PageState;
    /** The page has drawn the chat that it has open. */
    [APP_EVENTS.CHATS_READY]: [];
    [APP_EVENTS.CHAT_MODEL]: () => AnyChat;
    [APP_EVENTS.CHAT_MESSAGE_SELECT_REQUEST]: [found: FoundMessageChatModel];
  }
}
