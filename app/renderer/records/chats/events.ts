import type Backbone from 'backbone';
import type { APP_EVENTS } from '../../core/bus';
import type { ForwardedMessages, ForwardRequest, TickedChats } from './choice/TargetChoice';
import type { ServerCounters } from './counters/MissedCountersModel';
import type { ChatAttributes, ChatRoom, Draft } from './record/attributes';
import type { AnyChat } from './record/BaseChatModel';
import type { ChatModel } from './record/ChatModel';

export interface DraftNotice {
  roomID?: string;
  /** Null once it has been sent or emptied. */
  draftMessage?: Draft | null;
  lastUpdate?: number;
}

/** Somebody writes, or sends a file, or has stopped to. */
export interface TypingNotice {
  roomID?: string;
  userID?: string;
  userName?: string;
  /** One of `TYPING_STATE`. */
  type?: number;
  action?: string;
}

/** In what concerns pins, the server names a chat by its entry. */
interface PinNotice {
  chatId?: string;
  state?: number;
  pinned?: number;
}

declare module '../../core/bus' {
  interface BusEvents {
    [APP_EVENTS.DRAFT]: [draft: DraftNotice];
    [APP_EVENTS.DELETE_DRAFT_MESSAGE]: [room: { roomID?: string }];
    [APP_EVENTS.MESSAGE_TYPING]: [notice: TypingNotice];
    [APP_EVENTS.CHAT_PIN_TOGGLED]: [pin: PinNotice];
    [APP_EVENTS.SWAP_SELECTED_CHATS]: [swap: { chatId?: string; pinChatId?: string; pinnedAt?: number }];
    [APP_EVENTS.CHAT_PINNING_FAILED]: [refusal: { chatId?: string; code?: number }];
    /** What the user may do in the chat has changed. */
    [APP_EVENTS.UPDATE_CHAT_VIEW]: [chat: AnyChat];
    [APP_EVENTS.UPDATE_DIALOG_MODEL]: [chat: ChatModel];
    [APP_EVENTS.MISSED_MESSAGE]: [unreadCount: number];
    /** The server's answer about a chat, with what it tells of the chat's call. */
    [APP_EVENTS.CONFERENCE_UPDATE]: [answer: unknown];
    /** The info panel has opened or closed. */
    [APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST]: [panel: Backbone.Model];
  }

  /** The server's own words, which nothing has checked. */
  interface SocketChannel {
    [APP_EVENTS.UPDATE_CHAT]: [room: ChatRoom];
    [APP_EVENTS.GUESTS_DETECTED]: [room: ChatRoom];
    [APP_EVENTS.CHAT_HISTORY_UPDATED]: [chat?: ChatAttributes];
    [APP_EVENTS.APP_UPDATE_MISSED_COUNTERS]: [counters?: ServerCounters];
  }

  interface ChatsChannel {
    /** The chats page opens the chat, or gives it what is being forwarded. */
    [APP_EVENTS.CHAT_SELECT_REQUEST]: [chat: ChatModel];
    [APP_EVENTS.ROOM_NAVIGATE_REQUEST]: [target: { roomID: string; hasFavoritesChat?: boolean }];
    /** A list has its first page. */
    isLoaded: [];
    [APP_EVENTS.IS_CHAT_DOWNLOADED]: () => (roomID: string) => ChatModel | null;

    [APP_EVENTS.MESSAGE_FORWARD_START]: [messages: ForwardedMessages];
    [APP_EVENTS.MESSAGE_FORWARD_REQUEST]: [forward: ForwardRequest];
    [APP_EVENTS.MESSAGE_FORWARD_MULTIPLE_CHOICE]: [choice: TickedChats];
    [APP_EVENTS.MESSAGE_FORWARD_FINISH]: [];
    [APP_EVENTS.MESSAGE_FORWARD_CANCEL]: [];
    [APP_EVENTS.CONTACT_SHARE_START]: [contact: AnyChat];
    [APP_EVENTS.CONTACT_SHARE_REQUEST]: [contact: AnyChat, draftText?: string];
    [APP_EVENTS.CONTACT_SHARE_MULTIPLE_CHOICE]: [choice: TickedChats];
    /** `isSent`: from where the share began, or had come to. */
    [APP_EVENTS.CONTACT_SHARE_FINISH]: [isSent?: boolean];
    [APP_EVENTS.CONTACT_SHARE_CANCEL]: [];
  }
}
