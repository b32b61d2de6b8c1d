/*
 * Builds the HTML of the lines below a chat's name. One content is chosen for the template: a
 * notice, else who is typing, else a draft, else the last message with its icons. The unread count
 * from rowStatus takes part in that choice and in the colours, so preview and counter agree on
 * what is unread.
 */
import {
  SERVICE_MESSAGE_ACTION_TYPE as ACTION,
  ATTACHMENT_TYPES,
  MESSAGE_SENDER_TYPE,
  MESSAGE_TYPE,
  MIN_SERVER_VERSION,
} from '../../core/consts';
import { compareAvailabilityFeatures, escapeHtml } from '../../core/helpers';
import type { ChatModel, ChatRow } from '../../records/chats';
import { draftLine } from './draftLine';
import template from './rowPreview.hbs';
import { unreadCountOf } from './rowStatus';
import { rowTexts } from './rowTexts';

/**
 * The list is typed as unknown so that includes takes any actionType. A service message with one
 * of these actions counts as a call and not as a chat event.
 */
const CALL_ACTIONS: unknown[] = [
  ACTION.GROUP_CALLS,
  ACTION.PRIVATE_CALLS,
  ACTION.LIMIT_ON_DURATION_CALL,
  ACTION.VESKO_LIMIT_PARTICIPANT,
  ACTION.CAll_START,
  ACTION.CAll_END,
];

/** The icon's name, and the class that its modifiers begin with. */
const MEDIA_ICONS = new Map<unknown, [string, string]>([
  [ATTACHMENT_TYPES.PHOTO, ['photo', 'svg-icon__image']],
  [ATTACHMENT_TYPES.FILE, ['file', 'svg-icon__file']],
  [ATTACHMENT_TYPES.NERLODOCUMENT, ['file', 'svg-icon__file']],
  [ATTACHMENT_TYPES.AUDIO, ['audio', 'svg-icon__audio']],
  [ATTACHMENT_TYPES.VIDEO, ['video', 'svg-icon__video']],
  [ATTACHMENT_TYPES.STICKER, ['stickers', 'svg-icon__sticker']],
  [ATTACHMENT_TYPES.LOCATION, ['location', 'svg-icon__location']],
  [ATTACHMENT_TYPES.CONTACT, ['contact', 'svg-icon__contact']],
]);

/**
 * Gives up to three icons in a fixed order: forward, media, call. An entry that does not apply is
 * falsy, and the filter drops it.
 */
function iconsOf(row: ChatRow, isUploading: boolean, isEmphasised: boolean) {
  // Muted wins over unread. The call icon passes its own flag in place of the count, so a missed
  // call is coloured even when nothing is unread.
  const stateClass = (muted: string, unread: string, isUnread = Boolean(unreadCountOf(row))) =>
    row.muted ? muted : isUnread ? unread : '';
  // During an upload the ring stands in for the media icon. The empty array leaves name and block
  // undefined, as does a type without an icon.
  const [name, block] = (!isUploading && MEDIA_ICONS.get(row.attachmentType)) || [];
  const isForwarded = row.privateChat && row.senderType === MESSAGE_SENDER_TYPE.FORWARD && !row.messageIsOutgoing;
  return [
    isForwarded && {
      hook: 'js-message-icon',
      name: 'message-forward',
      namespace: 'chatDetails',
      iconClass: stateClass('svg-icon--muted', 'svg-icon--unread'),
    },
    name && {
      hook: 'js-message-media-icon',
      name,
      namespace: 'media',
      iconClass: stateClass(`${block}--mute`, `${block}--unread`),
    },
    CALL_ACTIONS.includes(row.actionType) && {
      hook: 'js-message-call-icon',
      name: 'message-calls',
      namespace: 'chatDetails',
      iconClass: stateClass('svg-icon--muted', 'svg-icon--active', isEmphasised),
    },
  ].filter(Boolean);
}

/**
 * A text that replaces whatever the row would show, or undefined. The join request is tested
 * first; if its feature is not available, the check for guests still applies.
 */
function noticeOf(chat: ChatModel): string | undefined {
  const { t } = rowTexts();
  if (chat.isWaitingForJoinApprove() && compareAvailabilityFeatures(MIN_SERVER_VERSION.ACCESS_BY_REQUEST))
    return t(`request-submit-modal-success-message-${chat.get('room')?.readOnly ? 'channel' : 'group'}`);
  return chat.hasGuestActionsForbidden() ? t('message-not-valid-last-message') : undefined;
}

/** It stands on one line beside its icon: without blanks to break at, it would begin on the next. */
const isFileName = (row: ChatRow, caption: string | undefined) =>
  !caption && (row.attachmentType === ATTACHMENT_TYPES.FILE || row.attachmentType === ATTACHMENT_TYPES.NERLODOCUMENT);

function lastMessage(chat: ChatModel, row: ChatRow, hasConference: boolean) {
  const isUnread = Boolean(row.missedCall || hasConference || unreadCountOf(row));
  // A chat without a last message counts as not uploading. The ring takes what is left: a progress
  // of 30 gives a rest of 70.
  const { isFileUploading, isFailed, fileUploadProgress = 0, message: caption } = chat.get('lastMessage') ?? {};
  // A failed upload loses its ring and gets its media icon back.
  const isUploading = Boolean(isFileUploading && !isFailed);
  // A sentence that names its person itself. Above it the name would stand twice, and cost the news its second line.
  const isChatEvent = row.lastMessageType === MESSAGE_TYPE.SERVICE && !CALL_ACTIONS.includes(row.actionType);
  // The sender is named where several people may write, so private and personal chats go without.
  const hasSender = !row.privateChat && !chat.hasPersonalChat() && !isChatEvent;
  return {
    header: hasSender && !hasConference && row.lastUpdaterName,
    markup: row.isMessageNotValid ? rowTexts().t('message-not-valid-last-message') : row.lastMessageText,
    icons: iconsOf(row, isUploading, isUnread),
    ring: isUploading && { rest: 100 - fileUploadProgress },
    multiline: (row.privateChat || isChatEvent) && !row.draftMessage && !hasConference && !isFileName(row, caption),
    hasDuration: hasConference,
    isUnread,
  };
}

/** In the order of their precedence. */
function contentOf(chat: ChatModel, row: ChatRow, hasConference: boolean): object {
  const notice = noticeOf(chat);
  if (notice) return { markup: notice, multiline: true };
  // The template takes HTML as markup, so the typing text is escaped first.
  if (chat.typingUsers.length > 0) {
    const { messageHeader: header, messageText, typingTextUsers: others } = chat.getTypingText({});
    return { header, others, markup: escapeHtml(messageText), isTyping: true };
  }
  // A draft gives way to unread messages. In a personal chat the count is 0, so there the draft
  // shows.
  if (row.draftMessage && !unreadCountOf(row)) {
    const header = rowTexts().t('draft-last-message');
    return { header, markup: draftLine(row.draftMessage), isDraft: true };
  }
  return lastMessage(chat, row, hasConference);
}

/** The markup of the two lines below a chat's name. The style sheet clips them, so no text is ever measured. */
export function rowPreview(chat: ChatModel, row: ChatRow, hasConference: boolean): string {
  return template({ muted: row.muted, ...contentOf(chat, row, hasConference) });
}
