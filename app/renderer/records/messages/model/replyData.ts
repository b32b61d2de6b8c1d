/*
 * Prepares the quoted message that a reply shows above its own text. `readReplyData` first settles
 * whether there is still a quote, then has `judge` read its content by type, and merges the result
 * with the author's name, colour and id. A quote that can't be read yields empty content and a
 * fault instead of an error, so the reply around it still renders.
 */
import _ from 'underscore';
import { CHAT_MEDIA_TYPES, NERLODOCUMENT_TYPES } from '../../../core/consts';
import {
  type ContactCard,
  type DocumentKind,
  getDocFormatForNerloDocument,
  getMessageMediaType,
  parseUserColor,
  parseVcard,
} from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { decipher } from '../decipher';
import { MESSAGE_TYPE } from '../kinds';
import { required } from '../required';
import type { LocationRecord, MessageRecord } from '../wire/MessageRecord';
import { readFileFacts } from './fileData';
import type { MessageAttributes } from './MessageAttributes';
import { getMimeKind } from './mimeKinds';
import { templateOfKind } from './templateOfKind';

export interface Faults {
  isMessageNotValid?: boolean;
  isMessageNotSupported?: boolean;
}

/**
 * All fields are optional, because each type of message fills in only its own.
 */
interface QuotedContent extends Partial<ReturnType<typeof readFileFacts>> {
  messageMediaType?: number;
  vcard?: ContactCard;
  location?: LocationRecord;
  message?: string;
  docType?: DocumentKind | null;
  NERLODOCUMENT_TYPES?: typeof NERLODOCUMENT_TYPES;
}

export interface ReplyData {
  replied: QuotedContent & { hasDeleted: boolean; created?: number };
  repliedMessageId?: string;
  repliedMessageData?: MessageRecord & Faults;
  /** Plain text, deciphered. */
  repliedMessage: string;
  repliedMessageTemplate?: string;
  repliedUserName: string | undefined;
  repliedUserColor?: string | null;
  repliedUserId?: string;
  repliedType: number | undefined;
}

/**
 * Typed as `unknown[]` so that `includes` accepts whatever type the server sent, `undefined`
 * included.
 */
const KNOWN_KINDS: unknown[] = Object.values(MESSAGE_TYPE);

function readContent({ type, file, message, location, nerloDocument }: MessageRecord): QuotedContent {
  switch (type) {
    case MESSAGE_TYPE.FILE:
      return { ...readFileFacts(file), messageMediaType: getMessageMediaType(getMimeKind(file?.file?.mimeType, file)) };
    case MESSAGE_TYPE.CONTACT:
      return { vcard: parseVcard(required(message, 'card')) };
    case MESSAGE_TYPE.LOCATION:
      // An empty text adds no `message` key at all, so the quote has just the place.
      return { location, ...(message && { message: decipher(message) }) };
    case MESSAGE_TYPE.NERLODOCUMENT:
      return {
        docType: getDocFormatForNerloDocument(required(nerloDocument, 'document').mimeType),
        NERLODOCUMENT_TYPES,
        message: decipher(message),
        messageMediaType: CHAT_MEDIA_TYPES.NERLODOCUMENT,
      };
    default:
      // Text and unknown types both end here. A missing type or an empty message throws, which
      // `judge` turns into a fault; the text itself is left to `repliedMessage`.
      required(type && message, 'text');
      return {};
  }
}

/** A bad quote marks only the quote. */
function judge(quoted: MessageRecord): { content: QuotedContent; faults: Faults } {
  // Judged apart from the content, so a quote of type 9 without a text carries both faults, and
  // one with a text only this one.
  const faults = KNOWN_KINDS.includes(quoted.type) ? {} : { isMessageNotSupported: true };
  try {
    required(quoted.user, 'author');
    return { content: readContent(quoted), faults };
  } catch {
    return { content: {}, faults: { ...faults, isMessageNotValid: true } };
  }
}

export function readReplyData(attributes: MessageAttributes): ReplyData {
  const { repliedMessageId, repliedMessage: quoted, repliedMessageTemplate } = attributes;
  // A missing id is enough, even if the quoted record is still there: a reply whose
  // `repliedMessageId` is null shows the words for a deleted message.
  if (!repliedMessageId || !quoted || _.isEmpty(quoted)) {
    return {
      replied: { hasDeleted: true },
      repliedUserName: '',
      repliedMessage: localizationManager.get('message-model-deleted-message'),
      repliedType: MESSAGE_TYPE.DELETED,
    };
  }

  const { content, faults } = judge(quoted);
  const template = templateOfKind(quoted.type);
  // The quote's text is deciphered here for every type, even if its content had a fault. A
  // template already set on the message wins; otherwise it is formed from the type, as
  // `textMessage` gives `textMessageReplied`, and a type without a template leaves it undefined.
  return {
    replied: { created: quoted.created, hasDeleted: false, ...content },
    repliedMessageId,
    repliedMessageData: { ...quoted, ...faults },
    repliedMessage: decipher(quoted.message),
    repliedMessageTemplate: repliedMessageTemplate ?? (template && `${template}Replied`),
    repliedUserName: quoted.user?.name,
    repliedUserColor: parseUserColor(quoted.user?.color),
    repliedUserId: quoted.user?._id,
    repliedType: quoted.type,
  };
}
