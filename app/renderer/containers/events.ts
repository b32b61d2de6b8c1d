import type { APP_EVENTS } from '../core/bus';

declare module '../core/bus' {
  interface SearchChannel {
    [APP_EVENTS.HEADER_SEARCH_ALL]: [text: string];
    [APP_EVENTS.HEADER_SEARCH_CANCEL]: [];
    /** Empties the header's search. */
    [APP_EVENTS.HEADER_SEARCH_FINISH]: () => void;
  }
}
