import type { MessageToGo } from '../core/app-state';
import type { APP_EVENTS } from '../core/bus';
import type { CLIENT_MESSAGE, ClientMessage } from './clientMessage';

declare module '../core/bus' {
  interface BusEvents {
    [APP_EVENTS.NEW_MISSED_MESSAGE]: [];
    [APP_EVENTS.APP_WINDOW_ACTIVE]: [];
    [APP_EVENTS.APP_WINDOW_INACTIVE]: [];
    /** Unless told otherwise, it is highlighted. */
    [APP_EVENTS.GO_TO_MESSAGE]: [message: MessageToGo, needToHighlight?: boolean];
  }

  interface ServiceWorkerChannel {
    [CLIENT_MESSAGE]: [message: ClientMessage];
  }
}
