/** Server events that components hear on the connection itself. */
export const SOCKET_ERROR_COMMAND = 'socketerror';
export const USER_UPDATED_SOCKET = 'user_updated';
export const USER_ONLINE_STATUS_SOCKET = 'onlinestatus';

/** Values of `command` in a socket error. */
export const SOCKET_ERRORS = {
  PIN_MESSAGE: 'pinMessages',
  TYPING: 'sendtyping',
  DRAFT: 'draft',
  READING: 'read_message',
} as const;
