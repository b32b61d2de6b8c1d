export const USER_TYPES = { DEFAULT: 1, EXTERNAL_PHONE: 2, PHONE: 3, EXTERNAL: 4 } as const;

/** The kind of a call's party. Numbered differently from `USER_TYPES`: never compare the two. */
export const userType = { regular: 1, phone: 2, external: 3, externalPhone: 4 } as const;

/** Role bits of a member. */
export const userStatus = { usual: 0, creator: 1, admin: 2, creatorAndAdministrator: 3, speaker: 4 } as const;

export const USER_MOOD_TYPES = {
  NOT_SET: 0,
  OTHER: 1,
  VACATION: 2,
  BUSINESS_TRIP: 3,
  SICK: 4,
  WEEKEND: 5,
  BUSY: 6,
  DO_NOT_DISTURB: 7,
  ONLINE: 8,
  IN_CALL: 9,
} as const;

export const ONLINE_STATUS = { INACTIVE: 0, ACTIVE: 1 } as const;

export const IN_CALL = { INACTIVE: 0, ACTIVE: 1 } as const;

export const SHOW_CALL_STATUS = { DISABLED: 0, ENABLED: 1 } as const;

export const STATE_SETTING = { DISABLED: 0, ENABLED: 1 } as const;
