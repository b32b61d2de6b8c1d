/**
 * Names the numbers and strings by which calls, their participants and their media are described.
 * Several tables reuse the same small numbers, so a value means something only together with its
 * table.
 */
export const CONFERENCE_TYPES = { REGULAR: 'regular_call', CONFERENCE: 'conference' } as const;

/**
 * `calling` and `talking` have the same numbers as in `conferenceStatus`, but the end of a call
 * does not: -1 here, 3 to 6 there.
 */
export const CONFERENCE_STATE = { finishing: -1, calling: 1, talking: 2 } as const;

export const conferenceStatus = { calling: 1, talking: 2, ended: 3, missed: 4, finished: 5, rejected: 6 } as const;

export const CALL_DIRECTIONS = { OUTGOING: 2, INCOMING: 1 } as const;

export const CALL_MEDIA_TYPES = { AUDIO: 1, VIDEO: 2 } as const;

/**
 * The numbers agree with `PHONE`, `PRIVATE` and `ROOM` of `CHAT_TYPES`; 2, a group there, has no
 * entry here.
 */
export const CALL_TARGETS = { EXTERNAL: 0, PRIVATE: 1, ROOM: 3 } as const;

export const callFailedUserOffline = 1;
export const callFailedUserBusy = 2;
export const callFailedUserReject = 3;
export const callFailedUserNotSupport = 4;

export const CHANGE_PARTICIPANT_MEDIA = { OFF: 0, ON: 1 } as const;

export const conferenceRecordingStatus = { stop: 0, start: 1 } as const;

export const PARTICIPANT_MEDIA_STREAM_TYPE = {
  AVATAR: 0,
  VIDEO_STREAM: 1,
  SCREEN_SHARING: 2,
  DOCUMENT_SHARING: 3,
} as const;

export const DEMONSTRATION_ACTION_STATE = { OPEN: 'open', CLOSE: 'close' } as const;

/**
 * Higher is better, and 0 is a real value: a truthiness test would take it for a missing one.
 */
export const NETWORK_QUALITY = { GOOD: 3, AVERAGE: 2, BAD: 1, NO_CONNECTION: 0 } as const;

/** Upper bounds in bits per second. */
export const VIDEO_BITRATE = { FHD: Number.POSITIVE_INFINITY, HD: 1920000, nHD: 480000, HVGA: 120000 } as const;

export const ALL_GROUP_MEMBERS = 'all-group-members';
