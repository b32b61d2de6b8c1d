import type { APP_EVENTS } from '../core/bus';
import type { ConferenceModel } from './conference/ConferenceModel';

declare module '../core/bus' {
  interface CallRadio {
    /** The user's own call begins or ends: no second one can be started beside it. */
    change: [];
    [APP_EVENTS.CALL_INFO_GET]: () => { isCalling: boolean; conference: ConferenceModel | null };
  }

  interface ConferenceChannel {
    /** Milliseconds since its start, each second. */
    [duration: `${string}:conference:duration`]: [durationMs: number];
    [model: `${string}:conference:model`]: () => ConferenceModel;
  }
}
