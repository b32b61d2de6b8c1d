// Conditions on a row of `messages`, for the reader whose row of `entries` the statement has at hand.

const NOT_DELETED = `messages.roomID = entries.roomID AND mayRead AND NOT isDeleted AND NOT EXISTS (
  SELECT 1 FROM hiddenMessages WHERE messageId = messages.id AND hiddenMessages.userId = entries.userId)`;

export const VISIBLE = `${NOT_DELETED} AND messages.id > clearedId`;

/** Deleting a chat moves the read mark too, so one bound is enough. */
export const UNREAD = `${NOT_DELETED} AND messages.id > lastReadId AND authorId != entries.userId`;

export const MENTIONS_READER = "(instr(mentions, '*') OR instr(mentions, entries.userId))";

export function ofLastMessage(value: string): string {
  return `(SELECT ${value} FROM messages WHERE ${VISIBLE} ORDER BY messages.id DESC LIMIT 1)`;
}
