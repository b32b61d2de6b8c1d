import type { RequestFailure } from '../connection/rest';
import type { APP_EVENTS, MVC_GLOBAL_EVENT } from '../core/bus';
import type { MessageAttributes, MessageDocument, MessageModel } from '../records/messages';
import type { MessagePayload } from './outgoing/OutgoingMessage';

/** Which message of the open chat to show. */
export interface JumpRequest {
  messageId?: string;
  needToHighlight?: boolean;
  /** Without an answer, something else has ended the way there. */
  onEnd?(hasArrived?: boolean): void;
  options?: ScrollIntoViewOptions;
}

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.EDIT_MESSAGE]: [message: MessageModel];
    [APP_EVENTS.REPLY_MESSAGE]: [message: MessageModel];
    [MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID]: [request: JumpRequest];
    /** The user's own, before the server has it. `isSentNow`: at the user's send, and not when its file arrives. */
    [APP_EVENTS.NEW_LOCAL_MESSAGE]: [message: MessageAttributes, moment?: { isSentNow: boolean }];
    [APP_EVENTS.UPDATE_PREVIEW_MESSAGE]: [message: MessageAttributes];
    /** An attachment for the composer. */
    [APP_EVENTS.NEW_MESSAGE_REVIEW]: [preview: MessageAttributes];
    /** It is none any more: its message has arrived, or the dropped file has come for which it stood. */
    [APP_EVENTS.DELETE_MESSAGES_MEDIA_KEYBOARD]: [localID: string];
    [APP_EVENTS.HANDLE_UPLOAD_PAUSE]: [];
    [APP_EVENTS.NERLODOCUMENT_CREATED]: [request: { chatId: string }, document: MessageDocument];
    [APP_EVENTS.NERLODOCUMENT_CREATING_FAILED]: [failure: RequestFailure, request: { chatId: string }];
    [APP_EVENTS.OPENING_NERLODOCUMENT_IN_CONFERENCE]: [message: MessagePayload];
  }

  interface ChatsChannel {
    /** The newest that waits or has failed in the room. */
    [APP_EVENTS.LAST_UNSENT_MESSAGE]: (roomID: string | null) => MessageAttributes | undefined;
  }
}
