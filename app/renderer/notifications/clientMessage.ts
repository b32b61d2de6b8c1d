import type { NoticeSubject } from '../../shared/records';

// The page and the service worker share these, and nothing else.

export const NOTIFICATION_TAG = { MESSAGE: 'message', CALL: 'call' } as const;

export const CLIENT_ACTION = {
  CHAT_OPEN: 'chat.open',
  CALL_ACCEPT: 'call.accept',
  CALL_CANCEL: 'call.cancel',
} as const;

/** The event on "sw-channel" that tells of a click on a notification. */
export const CLIENT_MESSAGE = 'client:message';

export type NotificationData = NonNullable<NoticeSubject['data']>;

export interface ClientMessage {
  action: string;
  data?: NotificationData;
}
