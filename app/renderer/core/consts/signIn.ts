/** Shortest inputs, in characters, that the forms accept. */
export const CONSTRAINTS = {
  MIN_SIGN_IN_SERVER_URL_LENGTH: 1,
  MIN_SIGN_IN_ORGANISATION_LENGTH: 1,
  MIN_SIGN_IN_PASSWORD_LENGTH: 6,
  MIN_SIGN_IN_USER_LOGIN_LENGTH: 4,
  MIN_SIGN_IN_USER_NAME_LENGTH: 3,
  MIN_SIGN_IN_CODE_LENGTH: 5,
} as const;

export const AUTH_MAX_ATTEMPTS = 3;

/** Seconds. */
export const LOCK_AUTH_DURATION = 30;

/** Seconds. */
export const LOCK_RESEND_CODE_DURATION = 90;

export const ONE_SECOND_DURATION_INTERVAL = 1000;

export const LOCK_STATE = { UNLOCK: 0, LOCK: 1 } as const;

export const EMAIL_REGEX = /^[^\s@<>()[\]\\,;:"]+@(?:[\p{L}\d-]+\.)+[\p{L}\d-]{2,}$/u;

export const PROVIDERS = { NERLO_OMBRA: 'NERLO_OMBRA' } as const;

export const BROADCAST_CHANNEL_NAME = { SIGN_IN_BY_OMBRA_2024: 'signin-by-ombra-2024' } as const;

export const BROADCAST_CHANNEL_MESSAGE = {
  SIGN_IN_BY_OMBRA_2024: 'The user logged in through the corporate server 2024',
  ERROR_SIGN_IN_BY_OMBRA_2024: 'The user was unable to log in via the corporate server 2024',
  CLOSE_WINDOW: 'The window was closed',
} as const;

export const NERLO_DEEPLINK = 'dedozezuda://';

/** The host's temporary value that holds the session which a link to another server replaced. */
export const PREVIOUS_SESSION_KEY = 'previous-login-user-data';
