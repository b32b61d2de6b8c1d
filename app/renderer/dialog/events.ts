import type { APP_EVENTS } from '../core/bus';
import type { ChatModel } from '../records/chats';
import type { MessageModel } from '../records/messages';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.MENTION_COUNT_UPDATE]: [change: { chat: ChatModel; mentionCount: number }];
    /** The open chat has a new photo. */
    [APP_EVENTS.UPDATE_DIALOG_GALLERY]: [];
    /** Agreed names, which the open chat obeys. No screen of today raises them. */
    [APP_EVENTS.CLEAR_DIALOG]: [];
    [APP_EVENTS.SCROLL_BOTTOM]: [];
  }

  interface ChatsChannel {
    [APP_EVENTS.LAST_MESSAGE]: () => MessageModel | null | undefined;
    [APP_EVENTS.CHAT_COUNT_USERS]: () => number | undefined;
    [APP_EVENTS.CHAT_GET_TYPE]: () => number | undefined;
  }
}
