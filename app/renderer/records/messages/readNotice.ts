export interface ReadNotice {
  roomID?: string;
  maxMessageId?: string;
  unreadCount?: number | null;
  unreadMentionsCount?: number | null;
}

/** Only the reader's own devices are told the counts. */
export function isOwnReading({ unreadCount, unreadMentionsCount }: ReadNotice): boolean {
  return typeof unreadCount === 'number' || typeof unreadMentionsCount === 'number';
}
