/*
 * Types the payloads of message events by merging them into the bus's own interfaces, so that a
 * `trigger` or a handler with the wrong payload fails to compile. The imports and the declaration
 * are types alone and leave nothing at run time. Events between parts of the app go into
 * `BusEvents`, those of the socket into `SocketChannel`.
 */
import type { APP_EVENTS } from '../../core/bus';
import type { Deletion } from './deletion';
import type { MessageAttributes } from './model/MessageAttributes';
import type { MessageModel, PinChange, ReactionsChange } from './model/MessageModel';
import type { ReadNotice } from './readNotice';
import type { MessageRecord } from './wire/MessageRecord';

declare module '../../core/bus' {
  interface BusEvents {
    [APP_EVENTS.NEW_MESSAGE]: [message: MessageAttributes];
    /** Before `NEW_MESSAGE` of the same record. */
    [APP_EVENTS.NEW_SERVICE_MESSAGE]: [message: MessageRecord];
    [APP_EVENTS.UPDATE_MESSAGE]: [message: MessageAttributes];
    [APP_EVENTS.DELETE_MESSAGE]: [deletion: Deletion];
    [APP_EVENTS.READ_MESSAGES]: [notice: ReadNotice];
    [APP_EVENTS.MESSAGES_FETCHED]: [messages: MessageRecord[]];
    /**
     * Carries the living model, while the gallery event below carries just an id.
     */
    [APP_EVENTS.DELETE_SHARED_MESSAGE]: [message: MessageModel];
    [APP_EVENTS.DELETE_IMAGE_FROM_GALLERY]: [messageId: string];
  }

  /** The server's own words, which nothing has checked. */
  interface SocketChannel {
    [APP_EVENTS.REACTIONS_CHANGED]: [change: ReactionsChange];
    [APP_EVENTS.MESSAGES_PINNED]: [change: PinChange];
    [APP_EVENTS.MESSAGES_UNPINNED]: [change: PinChange];
    [APP_EVENTS.ALL_MESSAGES_UNPINNED]: [change: PinChange];
  }
}
