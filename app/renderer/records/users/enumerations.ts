export enum USER_TYPE {
  DEFAULT = 1,
  EXTERNAL_PHONE = 2,
  PHONE = 3,
  EXTERNAL = 4,
}

export enum ONLINE_STATUS {
  OFFLINE = 0,
  ONLINE = 1,
}

export enum IN_CALL {
  NO = 0,
  YES = 1,
}

export enum SHOW_CALL_STATUS {
  OFF = 0,
  ON = 1,
}

export enum TEMP_SPEAKER {
  OFF = 0,
  ON = 1,
}

export enum USER_MOOD_TYPE {
  NOT_SET = 0,
  OTHER = 1,
  VACATION = 2,
  BUSINESS_TRIP = 3,
  SICK = 4,
  WEEKEND = 5,
  BUSY = 6,
}

/** A member's role in a room. Test it by its bits, never by equality. */
export enum USER_STATUS {
  USUAL = 0,
  CREATOR = 1,
  ADMIN = 2,
  CREATOR_AND_ADMIN = 3,
  SPEAKER = 4,
}

export const USER_STATUS_MASK = USER_STATUS.CREATOR | USER_STATUS.ADMIN | USER_STATUS.SPEAKER;
