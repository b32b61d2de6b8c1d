import type { APP_EVENTS } from '../core/bus';
import type { CallHistoryChatModel } from '../records/calls';
import type { AnyChat } from '../records/chats';

/** Without ids, the whole history has been deleted. */
export interface DeletedCalls {
  ids?: string[];
}

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.CALLHISTORY_DELETE]: [deleted?: DeletedCalls];
    [APP_EVENTS.CONFERENCE_DELETE]: [callIds?: string[]];
    [APP_EVENTS.MISSED_CALL]: [areThereAny: boolean];
    /** Without a chat: the open one has gone. */
    [APP_EVENTS.CALL_CONTACT_SELECTED]: [chat?: AnyChat, onShown?: () => void];
  }

  interface CallsChannel {
    [APP_EVENTS.CALL_SELECT_REQUEST]: [chat: CallHistoryChatModel];
    /** What a chat's row says of its last call may be out of date. */
    [APP_EVENTS.CALL_UPDATE_ITEM]: [roomID: string | null];
  }
}
