import type { APP_EVENTS, MVC_GLOBAL_EVENT } from '../core/bus';

declare module '../core/bus' {
  interface BusEvents {
    [MVC_GLOBAL_EVENT.BEFORE_REDRAW]: [];
  }

  interface SearchChannel {
    [APP_EVENTS.HEADER_SEARCH_ALL]: [text: string];
    [APP_EVENTS.HEADER_SEARCH_CANCEL]: [];
    /** From a search's field the user goes on by keyboard, to what it has found. */
    [APP_EVENTS.HEADER_INPUT_BLUR]: [];
    /** What was pressed beside the hits has gone: the next keys choose from them. */
    [APP_EVENTS.HEADER_INPUT_FOCUS]: [];
    /** Empties the header's search. */
    [APP_EVENTS.HEADER_SEARCH_FINISH]: () => void;
  }

  interface AppChannel {
    /** Agreed for a page that is served. This one comes with the application, and nobody raises them. */
    [APP_EVENTS.APP_FRONTEND_UPDATE_AVAILABLE]: [isAvailable: boolean];
    [APP_EVENTS.APP_SIGNING_IN_BY_NERLO_OMBRA]: [];
  }

  interface ChatsChannel {
    /** Another section of the sidebar is drawn. */
    [APP_EVENTS.TAB_READY]: [];
  }
}
