export enum CALL_TYPE {
  REGULAR = 'regular_call',
  CONFERENCE = 'conference',
}

/** A channel is a room in which only administrators write. */
export enum READ_ONLY {
  NO = 0,
  YES = 1,
}

export const ROOM_SOCKET_EVENT = { UPDATED: 'room_updated' } as const;

export const ROOM_USERS_CHANGED_SOCKET = 'room_users_changed';
