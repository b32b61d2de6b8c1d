/*
 * Decides which delivery mark, mention mark and count a chat's row shows, and renders them. The
 * preview uses the same unread count, so both parts of the row change together.
 */
import { CHAT_TYPES, MESSAGE_TYPE } from '../../core/consts';
import type { ChatModel, ChatRow } from '../../records/chats';
import template from './rowStatus.hbs';
import { rowTexts } from './rowTexts';

/**
 * The keys also end the text keys: read is labelled by mark-read in rowTexts, so a new mark needs
 * an entry there.
 */
const MARKS = {
  read: { icon: 'read-message', iconClass: 'svg-icon__read-msg--active' },
  unread: { icon: 'unread-message' },
  sending: { icon: 'message-load' },
  failed: { icon: 'message-failed' },
};

/**
 * 99 stays a number, 100 becomes '99+'.
 */
export const cappedCount = (count: number): number | string => (count > 99 ? '99+' : count);

/** What the counter shows; 0 hides it. */
export function unreadCountOf({ chatType, unreadCount }: ChatRow): number | string {
  return chatType === CHAT_TYPES.PERSONAL ? 0 : cappedCount(unreadCount ?? 0);
}

/**
 * The order counts: failure and sending come before the reasons for no mark, so a failed message
 * keeps its mark beside a draft or unread messages.
 */
function markOf(row: ChatRow, hasConference: boolean): keyof typeof MARKS | undefined {
  if (row.chatType === CHAT_TYPES.PERSONAL) return undefined;
  if (row.lastMessageIsFailed) return 'failed';
  if (row.lastMessageIsSending) return row.lastMessageType === MESSAGE_TYPE.FILE ? 'sending' : undefined;
  if (hasConference || !row.messageIsOutgoing || row.draftMessage || unreadCountOf(row)) return undefined;
  return row.lastOutgoingMessageSeenBy ? 'read' : 'unread';
}

/** The markup of the delivery mark, the mention mark and the counter. */
export function rowStatus(chat: ChatModel, row: ChatRow, hasConference: boolean): string {
  // Such a guest gets no count either, however many messages are unread.
  if (chat.hasGuestActionsForbidden()) return '';
  const { t } = rowTexts();
  const mark = markOf(row, hasConference);
  return template({
    mark: mark && MARKS[mark],
    markLabel: mark && t(`mark-${mark}`),
    count: unreadCountOf(row),
    isMentioned: Boolean(row.unreadMentionsCount) && !row.privateChat,
    mentionLabel: t('mark-mention'),
    muted: row.muted,
    hasConference,
  }).trim();
}
