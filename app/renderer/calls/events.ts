import type { APP_EVENTS } from '../core/bus';
import type { CallHistoryChatModel } from '../records/calls';

declare module '../core/bus' {
  interface CallsChannel {
    [APP_EVENTS.CALL_SELECT_REQUEST]: [chat: CallHistoryChatModel];
    /** What a chat's row says of its last call may be out of date. */
    [APP_EVENTS.CALL_UPDATE_ITEM]: [roomID: string | null];
  }
}
