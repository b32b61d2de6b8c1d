/*
 * Chooses the text and the kind of attachment that stand for a message in one line. Whatever a
 * person wrote is escaped first, because the result is markup; fixed words come from the
 * translations. Service events are handed to serviceMessageLine, whose silence is taken as an
 * invalid message.
 */
import { ATTACHMENT_TYPES, MESSAGE_TYPE } from '../../../core/consts';
import { beginningOf, escapeHtml } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import type { ChatMessage } from '../record/attributes';
import { serviceMessageLine } from './serviceMessageLine';

export interface LastMessagePreview {
  /** Markup. */
  lastMessageText: string;
  attachmentType: string | null;
  isMessageNotValid?: boolean;
  missedCall?: boolean;
  actionType?: number;
}

/**
 * The keys are compared with the part of the MIME type before the slash.
 */
const MEDIA_WORDS = new Map<unknown, string>([
  [ATTACHMENT_TYPES.AUDIO, 'audio-file'],
  [ATTACHMENT_TYPES.VIDEO, 'video-file'],
  [ATTACHMENT_TYPES.PHOTO, 'photo-file'],
]);

const preview = (attachmentType: string | null, lastMessageText: string) => ({ attachmentType, lastMessageText });

export function lastMessagePreview(message: ChatMessage, isChannel: boolean): LastMessagePreview {
  const text = escapeHtml(beginningOf(message.message));
  // The file's name counts only when there is no text.
  const textOrName = text || escapeHtml(message.originalName ?? message.name);
  switch (message.type) {
    case MESSAGE_TYPE.FILE: {
      // "image/png" gives "image" and so the word for a photo. "application/pdf" or a missing type
      // finds no word and is shown as a file.
      const kind = message.mimeType?.split('/')[0] ?? '';
      const word = MEDIA_WORDS.get(kind);
      return word
        ? preview(kind, text || localizationManager.get(word))
        : preview(ATTACHMENT_TYPES.FILE, textOrName || localizationManager.get('file'));
    }
    case MESSAGE_TYPE.LOCATION:
      return preview(ATTACHMENT_TYPES.LOCATION, localizationManager.get('location'));
    case MESSAGE_TYPE.CONTACT:
      return preview(ATTACHMENT_TYPES.CONTACT, localizationManager.get('contact'));
    case MESSAGE_TYPE.STICKER:
      return preview(ATTACHMENT_TYPES.STICKER, localizationManager.get('sticker'));
    case MESSAGE_TYPE.NERLODOCUMENT:
      return preview(
        ATTACHMENT_TYPES.NERLODOCUMENT,
        textOrName || localizationManager.getPluralisation('document-plural', 1),
      );
    case MESSAGE_TYPE.SERVICE: {
      const service = message.serviceMessage ?? {};
      const { message: line = '', missedCall } = serviceMessageLine(service, isChannel);
      // An event without words leaves the line empty, and that is what marks it as not valid.
      return { ...preview(null, line), missedCall, actionType: service.actionType, isMessageNotValid: !line };
    }
    default:
      // Empty text is an error only for a text message. A message of no known type, or none at
      // all, may be empty.
      return { ...preview(null, text), isMessageNotValid: message.type === MESSAGE_TYPE.TEXT && !text };
  }
}
