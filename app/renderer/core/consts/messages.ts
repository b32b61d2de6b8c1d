export const MESSAGE_TYPE = {
  DELETED: -1,
  DEFAULT: 0,
  TEXT: 1,
  FILE: 2,
  LOCATION: 3,
  CONTACT: 4,
  STICKER: 5,
  SERVICE: 6,
  NERLODOCUMENT: 7,
} as const;

export const MESSAGE_DIRECTION = { INCOMING: 1, OUTGOING: 2 } as const;

export const MESSAGE_SENDER_TYPE = { ORIGIN: 1, FORWARD: 2, REPLY: 3, SYSTEM: 4 } as const;

export const forwardMessageType = { usual: 0, personal: 1 } as const;

export const SEND_MESSAGE_TYPE = { SCHEDULE: 0, WITHOUT_SOUND: 1 } as const;

/** Also the last path segment of a history request. */
export const MESSAGE_RENDER_DIRECTION = { APPEND: 'new', PREPEND: 'old', ALLTO: 'allto', AROUND: 'around' } as const;

export const TYPING_STATE = {
  ON: 1,
  OFF: 0,
  FILE_ON: 3,
  FILE_OFF: 4,
  SEND_AUDIO: 'send_audio',
  SEND_VIDEO: 'send_video',
  SEND_FILE: 'send_file',
  SEND_IMAGE: 'send_image',
  TYPING: 'typing',
} as const;

export const COMMAND_ENUM = { start: 'start', stop: 'stop' } as const;

export const ALL_USERS_MENTION = { _id: 'allEntities', userid: 'all' } as const;

export const SERVICE_MESSAGE_ACTION_TYPE = {
  CREATE_GROUP: 1,
  LEAVE_GROUP: 2,
  ADD_TO_GROUP: 3,
  MAKE_ADMINISTRATOR: 4,
  RENAME_GROUP: 5,
  CHANGE_GROUP_AVATAR: 6,
  REMOVE_FROM_GROUP: 7,
  GROUP_CALLS: 8,
  PRIVATE_CALLS: 9,
  LIMIT_ON_DURATION_CALL: 10,
  EXT_USER_CONNECTED_BY_LINK: 11,
  GROUP_USER_REVOKE_AS_ADMIN: 12,
  VESKO_LIMIT_PARTICIPANT: 13,
  CAll_START: 14,
  CAll_END: 15,
  REQUEST_SUBMITTED: 17,
  REQUEST_CANCELLED: 18,
  REQUEST_ACCEPTED: 19,
  REQUEST_REJECTED: 20,
  PINNED_MESSAGES: 21,
  PINNED_MESSAGE: 22,
} as const;

export const MESSAGE_ENTITY_TYPE = {
  MENTION: 1,
  HASH_TAG: 2,
  URL: 3,
  EMAIL: 4,
  PHONE: 5,
  BANK_CARD: 6,
  CASH_TAG: 7,
  BOLD: 8,
  ITALIC: 9,
  UNDERLINE: 10,
  STRIKE: 11,
  TEXT_URL: 12,
} as const;

export const SIMPLE_TEXT_FORMATTING_TYPES_MAP: Readonly<Record<number, string>> = { 8: 'b', 9: 'em', 10: 'u', 11: 's' };
export const TAG_TO_TYPE: Readonly<Record<string, number>> = { b: 8, em: 9, u: 10, s: 11 };

export const TAG_NAMES = { SPAN: 'span', A: 'a' } as const;

/** Seconds. A received notice is dropped after twice this time. */
export const TYPING_TIMEOUT = 15;

/** Seconds of idle input before a draft goes to the server. */
export const DRAFT_TIMEOUT = 7;

/** Milliseconds between two messages of a sender after which a new block begins. */
export const NEW_MESSAGE_BLOCK_TIME = 900000;

export const MAX_SELECTED_MESSAGES = 100;
export const MAX_UPLOAD_FILES = 100;

/** Hexadecimal digits; the first eight are a time in seconds. */
export const MESSAGE_ID_LENGTH = 24;
