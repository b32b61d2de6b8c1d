import type { APP_EVENTS } from '../core/bus';
import type { ConferenceMemberModel } from './conference/ConferenceMemberModel';
import type { ConferenceModel } from './conference/ConferenceModel';
import type { ConferenceEvent } from './conference/livingConferences';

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

  /** The server's own words, which nothing has checked. */
  interface SocketChannel {
    [APP_EVENTS.CONFERENCE_HAND_RAISED]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_HANDE_LOWERED]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_HANDE_LOWERED_ALL]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_RAISED_HAND_COUNTER]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_SET_AS_TEMP_SPEAKER]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_UNSET_AS_TEMP_SPEAKER]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_SPOTLITE_PARTICIPANT]: [event: ConferenceEvent];
  }

  interface AppChannel {
    [APP_EVENTS.CONFERENCE_PARTICIPANT_MEDIA_CHANGE]: [member: ConferenceMemberModel, isSilent: boolean];
    [APP_EVENTS.CONFERENCE_PARTICIPANT_DEMONSTRATION_ID_CHANGE]: [member: ConferenceMemberModel, isSilent: boolean];
  }
}
