import type { APP_EVENTS } from '../core/bus';
import type { AnyChat } from '../records/chats';
import type { ChosenMessages } from './shared/list/selectionActions';

declare module '../core/bus' {
  interface BusEvents {
    /** `onShown` is called once the chat's screen stands. */
    [APP_EVENTS.CHAT_SELECTED]: [chat: AnyChat | undefined, onShown?: () => void];
    [APP_EVENTS.CHATS_MEDIA_OPENED]: [];
    [APP_EVENTS.NEW_SHARED_MESSAGE]: [];
    [APP_EVENTS.HANDLE_UPLOAD_RESUME]: [];
    [APP_EVENTS.REPLY_MESSAGE_MEDIA]: [message: { _id: string }];
    [APP_EVENTS.FORWARD_MESSAGE_MEDIA]: [message: { messageID: string }];
    [APP_EVENTS.DELETE_MESSAGE_MEDIA]: [message: { _id: string }];
  }

  interface ChatsChannel {
    /** The callback ends the choosing of messages. */
    [APP_EVENTS.FORWARD_MESSAGES_SELECTION]: [chosen: ChosenMessages];
    [APP_EVENTS.DELETE_MESSAGES_SELECTION]: [chosen: ChosenMessages];
  }
}
