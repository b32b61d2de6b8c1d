export const HTTP_CODES_FAMILY = {
  INFORMATIONAL: '1xx',
  SUCCESS: '2xx',
  REDIRECTION: '3xx',
  CLIENT_ERROR: '4xx',
  SERVER_ERROR: '5xx',
} as const;

export const CLIENT_ERROR = {
  UNAUTHORIZED: 401,
  FORBIDDEN: 403,
  PROXY_AUTH_REQUIRES: 407,
  NOT_FOUND: 404,
  PAYLOAD_TOO_LARGE: 413,
} as const;

/** A server that has said nothing for this long counts as unreachable. Uploads have no limit. */
export const REQUEST_TIMEOUT_MS = 30_000;

export function familyOf(status: number): string {
  return `${Math.floor(status / 100)}xx`;
}
