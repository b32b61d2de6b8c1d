import type { APP_EVENTS } from '../../core/bus';
import type { RoomSummary } from './records';
import type { AccessRequestEvent } from './requests/AccessRequestModel';

declare module '../../core/bus' {
  /** The server's own words, which nothing has checked. */
  interface SocketChannel {
    [APP_EVENTS.NEW_GROUP_ACCESS_REQUEST]: [request: AccessRequestEvent];
    [APP_EVENTS.CANCELED_GROUP_ACCESS_REQUEST]: [request: AccessRequestEvent];
    [APP_EVENTS.JOIN_REQUESTS_ACCEPTED]: [request: AccessRequestEvent];
    [APP_EVENTS.JOIN_REQUESTS_REJECTED]: [request: AccessRequestEvent];
  }

  interface AppChannel {
    [APP_EVENTS.APP_MODAL_JOIN_CHAT_VIEW]: [room: RoomSummary, linkUrl: string, isAccessByRequest: boolean];
    [APP_EVENTS.APP_MODAL_LINK_ERROR_VIEW]: [];
    [APP_EVENTS.APP_MODAL_MEDIA_SETTINGS_VIEW]: [];
  }
}
