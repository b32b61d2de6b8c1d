/*
 * Reduces a pinned message to the one line, icon and picture that stand for it. safeTransform
 * checks an unknown entry and passes it to transformMessagePinnedShortDto, which asks describe for
 * the line and shortens it. The line's message is either deciphered text or a key to translate,
 * with textOptions filling the key's placeholder.
 */
import * as z from 'zod/mini';
import { beginningOf } from '../../../core/helpers';
import { decipher } from '../decipher';
import { type AttachmentType, getAttachmentType } from '../files/attachmentTypes';
import { getFieldFromFile } from '../files/getFieldFromFile';
import { ATTACHMENT_TYPE, MESSAGE_TYPE, PIN_STATUS } from '../kinds';
import type { MessageRecord } from '../wire/MessageRecord';
import { isAboutKind } from '../wire/readAnswer';
import { MessagePinnedShortDtoSchema } from './schemas';

/** A short entry as it came, or a whole message with its number. */
export type PinnedEntry = MessageRecord & { _id: string; created: number; serial: number };

interface Line {
  /** The text to show, or a key of `PINNED_MESSAGE_LOCALIZATION`. */
  message?: string;
  /**
   * Absent for plain text, for unsupported kinds and for a file message without its file.
   */
  attachmentType?: AttachmentType;
  /** The stored name of a picture. */
  preview?: string;
  /**
   * Set only beside a key whose wording has a placeholder.
   */
  textOptions?: { fileName: string } | { documentName: string };
}

export interface MessagePinnedShort extends Line {
  _id: string;
  serial: number;
  created: number;
  pinnedForAll: number;
  pinnedForSelf: number;
}

function describeFile({ file, message }: MessageRecord): Line {
  if (!file) return {};
  const attachmentType = getAttachmentType(file.file);
  // Only an absent caption is replaced by the key; an empty one goes through decipher and stays a
  // caption.
  const captionOr = (key: string) => ({ attachmentType, message: message === undefined ? key : decipher(message) });
  switch (attachmentType) {
    case ATTACHMENT_TYPE.PHOTO:
      return { ...captionOr('photo-message'), preview: getFieldFromFile(file, 'name') ?? undefined };
    case ATTACHMENT_TYPE.AUDIO:
      return captionOr('audio-message');
    case ATTACHMENT_TYPE.VIDEO:
      return { ...captionOr('video-message'), preview: file.metaData?.videoPreviewUri ?? undefined };
    default: {
      // Here an empty caption counts as none, unlike in captionOr, and the file's name takes its
      // place.
      if (message) return { attachmentType, message: decipher(message) };
      const fileName = getFieldFromFile(file, 'originalName') ?? '';
      return { attachmentType, message: 'file-message', textOptions: { fileName } };
    }
  }
}

function describe(entry: MessageRecord): Line {
  const { type, message, nerloDocument } = entry;
  switch (type) {
    case MESSAGE_TYPE.TEXT:
      return message ? { message: decipher(message) } : {};
    case MESSAGE_TYPE.FILE:
      return describeFile(entry);
    case MESSAGE_TYPE.LOCATION:
      // The fallback is tested after deciphering, so an address that comes out empty also gives
      // the key.
      return { attachmentType: ATTACHMENT_TYPE.LOCATION, message: decipher(message) || 'geolocation-message' };
    case MESSAGE_TYPE.CONTACT:
      // The card's text is not used, so the line is the same for each contact.
      return { attachmentType: ATTACHMENT_TYPE.CONTACT, message: 'contact-message' };
    case MESSAGE_TYPE.NERLODOCUMENT: {
      const attachmentType = ATTACHMENT_TYPE.NERLODOCUMENT;
      if (message) return { attachmentType, message: decipher(message) };
      return { attachmentType, message: 'document-message', textOptions: { documentName: nerloDocument?.name ?? '' } };
    }
    default:
      return { message: 'unsupported-message' };
  }
}

export function transformMessagePinnedShortDto(entry: PinnedEntry): MessagePinnedShort {
  // The defaults replace undefined only; a null status would pass through.
  const { _id, serial, created, pinnedForAll = PIN_STATUS.UNPINNED, pinnedForSelf = PIN_STATUS.UNPINNED } = entry;
  const { message, ...line } = describe(entry);
  // The message is left out rather than set to undefined. Keys go through beginningOf as well, and
  // must come out unchanged for isPinnedMessageKey to recognise them.
  return {
    _id,
    serial,
    created,
    pinnedForAll,
    pinnedForSelf,
    ...line,
    ...(message !== undefined && { message: beginningOf(message) }),
  };
}

/** Forgives one unknown kind, and throws the schema's error for any other fault. */
export function safeTransform(entry: unknown): MessagePinnedShort {
  const { error } = z.safeParse(MessagePinnedShortDtoSchema, entry);
  // Type 9 alone gives one issue and passes. Type 9 with absent entities gives two, and any single
  // issue about another field is not about the kind, so both of those throw.
  if (error && !(error.issues.length === 1 && error.issues.every(isAboutKind))) throw error;
  // The original entry is passed on, not the parsed copy. Its type may be unknown despite the
  // cast, which describe catches in its default case.
  return transformMessagePinnedShortDto(entry as PinnedEntry);
}
