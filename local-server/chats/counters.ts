import type { ServerState } from '../core';
import { MENTIONS_READER, ofLastMessage, UNREAD } from '../messages/visibility';

/** The one source of every total. A muted chat counts only while its last message mentions the user. */
export function countersOf(state: ServerState, userId: string) {
  const [counters] = state.store.all<{ chatCount: number; messageCount: number }>(
    `SELECT count(*) AS chatCount, coalesce(sum(unreadCount), 0) AS messageCount
     FROM entries INDEXED BY entriesWithUnread
     WHERE userId = ? AND unreadCount > 0 AND (NOT isMuted OR ${ofLastMessage(MENTIONS_READER)})`,
    userId,
  );
  return { chatCount: 0, messageCount: 0, ...counters };
}

export function sendCounters(state: ServerState, userIds: string[]): void {
  for (const userId of userIds.filter((id) => state.lines.isOnline(id))) {
    const { chatCount, messageCount } = countersOf(state, userId);
    state.sendTo(userId, 'updateCounters', { historyUnreadCount: chatCount, messageUnreadCount: messageCount });
  }
}

/** Counts the unread anew for one reader of a chat or for all, and dates each entry by its draft or last message. */
export function recount(state: ServerState, roomID: string, userId?: string): void {
  state.store.run(
    `UPDATE entries SET
       unreadCount = (SELECT count(*) FROM messages WHERE ${UNREAD}),
       unreadMentionsCount = (SELECT count(*) FROM messages WHERE ${UNREAD} AND ${MENTIONS_READER}),
       lastUpdate = iif(draft IS NULL, coalesce(${ofLastMessage('created')}, lastUpdate), lastUpdate)
     WHERE roomID = ? ${userId ? 'AND userId = ?' : ''}`,
    ...(userId ? [roomID, userId] : [roomID]),
  );
}
