/*
 * Builds the flat data object that a message's template renders. readTemplateData checks the user
 * first, then lays the common fields, the reply fields, the forward fields and the content of the
 * kind onto one object, in that order, so a later layer overwrites an earlier field of the same
 * name. The readers report a missing field by throwing through required, and the one catch, in
 * readTemplateData, turns that into isMessageNotValid beside whatever was already gathered.
 */
import { CHAT_MEDIA_TYPES, NERLODOCUMENT_TYPES } from '../../../core/consts';
import {
  type ContactCard,
  type DocumentKind,
  getDocFormatForNerloDocument,
  parseUserColor,
  parseVcard,
} from '../../../core/helpers';
import { MESSAGE_DIRECTION, MESSAGE_SENDER_TYPE, MESSAGE_TYPE } from '../kinds';
import { required } from '../required';
import type { MessageDocument, MessageUser } from '../wire/MessageRecord';
import { readFileData } from './fileData';
import type { MessageAttributes } from './MessageAttributes';
import { type Faults, type ReplyData, readReplyData } from './replyData';

/** What the template data ask of a message's model. */
interface Message {
  attributes: MessageAttributes;
  getMessage(): string;
  getIsMine(): boolean;
  getChatType(): number;
  getMediaType(mimeType?: string): number;
}

/**
 * Each kind fills its own few fields, so a template must expect the others to be absent.
 */
interface Content extends Partial<ReturnType<typeof readFileData>>, Faults {
  /** Plain text, deciphered; of a sticker, its path. */
  message?: string;
  messageMediaType?: number;
  vcard?: ContactCard;
  nerloDocument?: MessageDocument & { docType: DocumentKind | null; NERLODOCUMENT_TYPES: typeof NERLODOCUMENT_TYPES };
}

/**
 * Partial, because reading can stop at a fault between two layers, and the reply and forward
 * fields exist only for those sender types. The user is set only when it was itself refused.
 */
export type MessageData = Content &
  Partial<ReturnType<typeof readCommon> & ReplyData & ReturnType<typeof readForward>> & { user?: MessageUser };

/**
 * Whatever is not INCOMING counts as outgoing, an undefined direction included.
 */
export function directionClassName(direction: number | undefined): 'incoming' | 'outgoing' {
  return direction === MESSAGE_DIRECTION.INCOMING ? 'incoming' : 'outgoing';
}

function readCommon(message: Message, user: MessageUser) {
  const { attributes } = message;
  const { type, direction, senderType, selected, seenByCount, location, pinnedForAll, pinnedForSelf } = attributes;
  // isFailed falls back to false, while messageIsFailed keeps undefined. A pin status is copied
  // whenever it is a number, 0 included; otherwise its key is left out altogether, since spreading
  // false adds nothing.
  return {
    id: attributes._id,
    chatType: message.getChatType(),
    type,
    direction,
    directionClassName: directionClassName(direction),
    timestamp: attributes.created,
    isEdited: Boolean(attributes.lastUpdated),
    isFailed: attributes.isFailed ?? false,
    isReply: senderType === MESSAGE_SENDER_TYPE.REPLY,
    isForward: senderType === MESSAGE_SENDER_TYPE.FORWARD,
    selected,
    messageIsSending: attributes.isSending,
    messageIsFailed: attributes.isFailed,
    seenByCount,
    name: user.name,
    location,
    isMine: message.getIsMine(),
    color: parseUserColor(user.color),
    // A copy: formatting adds the addresses that it finds, and those must not travel with an edit.
    entities: [...(attributes.entities ?? [])],
    reactions: attributes.reactions ?? [],
    ...(typeof pinnedForAll === 'number' && { pinnedForAll }),
    ...(typeof pinnedForSelf === 'number' && { pinnedForSelf }),
  };
}

/**
 * Only the author's id is mandatory. Without the author's record the name becomes null and the
 * message still counts as valid.
 */
function readForward({ forwardFromCreatedAt, forwardFromUserId, forwardFromUser }: MessageAttributes) {
  return {
    forwardedCreated: forwardFromCreatedAt,
    forwardedUserId: required(forwardFromUserId, 'first author'),
    forwardedUserName: forwardFromUser?.name ?? null,
    forwardedUserColor: parseUserColor(forwardFromUser?.color),
  };
}

function readContent(message: Message): Content {
  const { attributes } = message;
  switch (attributes.type) {
    case MESSAGE_TYPE.TEXT:
      // An empty text throws as well, because required tests for truthiness and not just for null.
      return { message: required(message.getMessage(), 'text') };
    // Its address may be unknown: the map says enough.
    case MESSAGE_TYPE.LOCATION:
      // Called for its check alone; the value itself reaches the data through readCommon.
      required(attributes.location, 'location');
      return { message: message.getMessage() };
    case MESSAGE_TYPE.FILE: {
      const file = readFileData(attributes);
      // The message comes after the spread, so it wins over a field of that name in the file's
      // data.
      return { ...file, message: message.getMessage(), messageMediaType: message.getMediaType(file.mimeType) };
    }
    case MESSAGE_TYPE.STICKER:
      // Taken straight from the attributes and not through getMessage(), unlike the texts and
      // captions here.
      return { message: required(attributes.message, 'sticker') };
    case MESSAGE_TYPE.CONTACT:
      return { vcard: parseVcard(required(attributes.message, 'card')) };
    case MESSAGE_TYPE.NERLODOCUMENT: {
      const record = required(attributes.nerloDocument, 'document');
      return {
        nerloDocument: { ...record, docType: getDocFormatForNerloDocument(record.mimeType), NERLODOCUMENT_TYPES },
        message: message.getMessage(),
        messageMediaType: CHAT_MEDIA_TYPES.NERLODOCUMENT,
      };
    }
    default:
      // An unknown kind is no fault: the common fields stay and isMessageNotValid is not set.
      return { isMessageNotSupported: true };
  }
}

/** Never throws: a fault marks the data, which keep what was read before it. */
export function readTemplateData(message: Message): MessageData {
  const { attributes } = message;
  const { user } = attributes;
  // A user can also be a bare value such as an id, which has no name or color to read.
  if (!user || typeof user !== 'object') return { user, isMessageNotValid: true };

  const data: MessageData = {};
  try {
    Object.assign(data, readCommon(message, user));
    if (data.isReply) Object.assign(data, readReplyData(attributes));
    if (data.isForward) Object.assign(data, readForward(attributes));
    // Each reader finishes before its result is assigned, so a layer goes in whole or not at all.
    // A forwarded text without forwardFromUserId keeps its common fields, gains no forwarded ones
    // and is marked not valid.
    return Object.assign(data, readContent(message));
  } catch {
    return { ...data, isMessageNotValid: true };
  }
}
