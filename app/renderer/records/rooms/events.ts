import type { APP_EVENTS } from '../../core/bus';
import type { RoomRecord, RoomSummary } from './records';
import type { AccessRequestEvent } from './requests/AccessRequestModel';

/** A chat that has come or gone, as the server names it. */
export type RoomNotice = Pick<RoomRecord, 'roomID' | '_id'> & { conversation?: RoomRecord };

declare module '../../core/bus' {
  interface BusEvents {
    [APP_EVENTS.NEW_ROOM]: [room: RoomNotice];
    [APP_EVENTS.DELETE_ROOM]: [room: RoomNotice];
    /** An invitation link has been followed. */
    [APP_EVENTS.OPEN_JOIN_GROUP_MODAL]: [roomID: string];
    [APP_EVENTS.APP_MODAL_JOIN_CALL_VIEW]: [roomID: string];
  }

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
