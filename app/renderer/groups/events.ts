import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  interface SearchChannel {
    [APP_EVENTS.HEADER_SEARCH_USERS]: [text: string];
  }
}
