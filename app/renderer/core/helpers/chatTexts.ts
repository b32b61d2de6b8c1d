import { ATTACHMENT_TYPES, MESSAGE_TYPE, TYPING_STATE } from '../consts';
import { dayjs } from '../formats';
import { localizationManager } from '../i18n';
import { escapeHtml } from './escaping';
import { getMimeType } from './files';

interface PinnedMessage {
  isDeleted?: boolean | number | null;
  type?: number;
  message?: string | null;
  file?: { file?: { mimeType?: string | null } | null } | null;
}

const SENDING_KEYS = new Map<unknown, string>([
  [TYPING_STATE.SEND_IMAGE, 'photo'],
  [TYPING_STATE.SEND_VIDEO, 'keyboard-input-view-reply-video'],
  [TYPING_STATE.SEND_AUDIO, 'audio-file'],
]);

const ATTACHMENT_KEYS = new Map<unknown, string>([
  [ATTACHMENT_TYPES.PHOTO, 'picture'],
  [ATTACHMENT_TYPES.VIDEO, 'video-file'],
  [ATTACHMENT_TYPES.AUDIO, 'audio-file'],
]);

/** A sentence with "group" or "channel" put in, in the grammatical case that the sentence needs. */
export function getFormattedStrWithChatTypeCase(isChannel: unknown, key: string, caseIndex: number): string {
  const noun = localizationManager.getCase(isChannel ? 'channel-case' : 'group-case', caseIndex);
  return localizationManager.getFormatting(key, noun);
}

export function getSendTypeName(typingState: string | number | null | undefined): string {
  return localizationManager.get(SENDING_KEYS.get(typingState) ?? 'file').toLowerCase();
}

export function generateDefaultGroupName(): string {
  return `${localizationManager.get('meeting')}_${dayjs().format('LL_LT')}`;
}

function nameKind({ type, file }: PinnedMessage): string {
  switch (type) {
    case MESSAGE_TYPE.FILE:
      return localizationManager.get(ATTACHMENT_KEYS.get(getMimeType(file?.file?.mimeType)) ?? 'file');
    case MESSAGE_TYPE.LOCATION:
      return localizationManager.get('location-accusative');
    case MESSAGE_TYPE.CONTACT:
      return localizationManager.get('contact');
    case MESSAGE_TYPE.NERLODOCUMENT:
      return localizationManager.getPluralisation('document-plural', 1);
    default:
      return localizationManager.get('message');
  }
}

/** Markup for what follows "Anna pinned". */
export function getPinServiceMessageLocalization(message: PinnedMessage): string {
  if (message.isDeleted) return localizationManager.get('message-deleted');
  const kind = nameKind(message).toLowerCase();
  return message.type === MESSAGE_TYPE.TEXT ? `${kind} ${escapeHtml(message.message)}` : kind;
}

/** A parsed service message can be shown when it has a text. */
export function checkValidObjectData(record: unknown): boolean {
  if (typeof record !== 'object' || record === null || !('message' in record)) return false;
  return typeof record.message === 'string' && record.message !== '';
}
