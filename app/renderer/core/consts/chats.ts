/** A room id is the kind, "-" and the id. */
export const CHAT_TYPES = { CHANNEL: -1, PHONE: 0, PRIVATE: 1, GROUP: 2, ROOM: 3, PERSONAL: 4, SYSTEM: 5 } as const;

export const chatTypeReadOnly = { writeAndRead: 0, read: 1 } as const;

/** What the confirmation of removing a chat does. */
export const ACTION_ROOM = { delete: 0, leave: 1, delete_favorites: 2, delete_personal_chat: 2 } as const;

export const MUTE = { MUTE: 'mute', UNMUTE: 'unmute' } as const;

export const singleUserCount = 1;

export const ACCESS_REQUEST_STATUS = { PENDING: 'pending' } as const;

export const REQUESTS_HANDLER_TYPES = {
  ACCEPT_SINGLE: 'accept-single',
  ACCEPT_MULTIPLE: 'accept-multiple',
  ACCEPT_ALL: 'accept-all',
  REJECT_SINGLE: 'reject-single',
  REJECT_MULTIPLE: 'reject-multiple',
  REJECT_ALL: 'reject-all',
} as const;

/** The socket messages by which an open member list asks for its members' updates. */
export const SUBSCRIBE_USER_UPDATES_STATE = {
  SUBSCRIBE: 'subscribe_user_updates',
  UNSUBSCRIBE: 'unsubscribe_user_updates',
} as const;
