import type { APP_EVENTS, MVC_GLOBAL_EVENT } from '../core/bus';
import type { ConferenceMemberModel } from './conference/ConferenceMemberModel';
import type { ConferenceModel } from './conference/ConferenceModel';
import type { ConferenceEvent } from './conference/livingConferences';
import type { MoveNotice } from './conference/movedCall';
import type { ConferenceAttributes } from './conference/records';

export type RecordingNotice = Pick<ConferenceEvent, 'confId' | 'userId'> & { status?: number };

declare module '../core/bus' {
  /** What the server tells of a call. */
  interface BusEvents {
    [APP_EVENTS.START_INCOMING_CALL]: [call: ConferenceAttributes];
    [APP_EVENTS.CONFERENCE_ANSWER_MINE]: [event: ConferenceEvent & { participantToken?: string }];
    [APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_ANSWER_PARTICIPANT]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_ANSWER_FAILED]: [event?: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_CANCEL_MINE]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_CANCEL_MINE_ANOTHER]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_REJECT_MINE]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_REJECT_MINE_ANOTHER]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_EXIT_MINE]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_EXIT_PARTICIPANT]: [event: ConferenceEvent];
    [APP_EVENTS.CONFERENCE_FAILED]: [failure: unknown];
    [APP_EVENTS.CONFERENCE_MOVED]: [notice: MoveNotice];
    [APP_EVENTS.CONFERENCE_RECORD]: [notice: RecordingNotice];
  }

  interface BusEvents {
    /** It rings, or would if its chat was not muted. */
    [APP_EVENTS.INCOMING_CALL]: [];
    [APP_EVENTS.SIDEBAR_CALL_NOTIFICATION_HIDE]: [];
    [APP_EVENTS.CONFERENCE_START]: [conference: ConferenceModel];
    /** The user has hung up. */
    [APP_EVENTS.CONFERENCE_EXIT]: [call: { confId?: string }];
    [APP_EVENTS.CONFERENCE_END]: [];
    [MVC_GLOBAL_EVENT.CONFERENCE_PARTICIPANT_MEDIA_CHANGE_ONLY]: [
      state: ReturnType<ConferenceModel['getParticipantMediaState']>,
    ];
  }

  interface CallRadio {
    /** The user's own call begins, gets its record or ends: no second one can be started beside it. */
    change: [];
    /** A call begins or ceases to ring here, or to be dialled. */
    ringing: [];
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
