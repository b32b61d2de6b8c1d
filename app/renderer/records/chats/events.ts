import type { APP_EVENTS } from '../../core/bus';
import type { ServerCounters } from './counters/MissedCountersModel';
import type { ChatAttributes, ChatRoom } from './record/attributes';

declare module '../../core/bus' {
  /** The server's own words, which nothing has checked. */
  interface SocketChannel {
    [APP_EVENTS.UPDATE_CHAT]: [room: ChatRoom];
    [APP_EVENTS.GUESTS_DETECTED]: [room: ChatRoom];
    [APP_EVENTS.CHAT_HISTORY_UPDATED]: [chat?: ChatAttributes];
    [APP_EVENTS.APP_UPDATE_MISSED_COUNTERS]: [counters?: ServerCounters];
  }
}
