/*
 * Adds the arguments of message events to two interfaces of the bus by declaration merging. It
 * holds types alone and leaves nothing at run time, so a wrong argument shows only when types are
 * checked.
 */
import type Backbone from 'backbone';
import type { APP_EVENTS } from '../core/bus';
import type { MessageModel } from '../records/messages';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.MESSAGE_SELECTED]: [message: MessageModel];
    [APP_EVENTS.MESSAGE_PIN_OBSERVE]: [messageId: string];
    /** To the user's own chat, their favourites. */
    [APP_EVENTS.MESSAGE_SEND_PERSONAL_CHAT]: [messages: Backbone.Collection<MessageModel>];
    [APP_EVENTS.APP_USER_PROFILE_MODAL]: [userId: string];
  }

  interface ChatsChannel {
    [APP_EVENTS.MESSAGE_HAVE_PREVIEW]: [messageId: string | number];
    [APP_EVENTS.MESSAGE_LOADED_PREVIEW]: [messageId: string | number];
  }
}
