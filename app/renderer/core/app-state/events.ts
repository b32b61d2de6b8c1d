import type Backbone from 'backbone';
import type { APP_EVENTS, MVC_GLOBAL_EVENT, SocketChannel } from '../bus';
import type { RegionalRecord } from '../formats';
import type { AppStateModel } from './AppStateModel';

declare module '../bus' {
  interface BusEvents {
    /** The server's word, but for the one that would bring back the chat just deleted. */
    [APP_EVENTS.UPDATE_CHAT]: SocketChannel[typeof APP_EVENTS.UPDATE_CHAT];
    [MVC_GLOBAL_EVENT.BEFORE_RELOAD]: [];
  }

  interface AppChannel {
    /** To the view on top of those that wait for the key. */
    [press: `escape.${string}`]: [event: KeyboardEvent];
    [press: `enter.${string}`]: [event: KeyboardEvent];

    /** The suite's modules are known now. */
    [APP_EVENTS.APP_NERLO_MODULES]: [];
    [APP_EVENTS.APP_DATEFORMAT_SET]: [formats: RegionalRecord];

    [APP_EVENTS.APP_STATE_REQUEST]: () => AppStateModel;
    [APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST]: () => Backbone.Model;
    [APP_EVENTS.APP_TYPE_GET]: () => number;
  }
}
