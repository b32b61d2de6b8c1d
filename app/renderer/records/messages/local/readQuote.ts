/*
 * Turns the replied-to message inside a record into the small quote a reply shows: its kind, one
 * preview picture and one line of text. Deleted, absent and malformed quotes are settled first,
 * and only then do the two readers run, both steered by the attachment type worked out from the
 * quoted record.
 */
import * as z from 'zod/mini';
import { beginningOf, parseVcard } from '../../../core/helpers';
import { decipher } from '../decipher';
import { addressOnServer, fileAddress } from '../files/addresses';
import { type AttachmentType, getAllAttachmentTypes } from '../files/attachmentTypes';
import { ATTACHMENT_TYPE } from '../kinds';
import type { MessageRecord } from '../wire/MessageRecord';
import { RepliedMessageDtoSchema } from '../wire/nestedSchemas';
import { isAboutKind } from '../wire/readAnswer';
import type { MessageReplied } from './LocalMessage';

function readPreview({ file, message }: MessageRecord, kind: AttachmentType | null): string | null {
  if (kind === ATTACHMENT_TYPE.STICKER) return message ? addressOnServer(message) : null;
  if (kind === ATTACHMENT_TYPE.PHOTO && file?.thumb?.name) return fileAddress(file.thumb.name);
  if (kind === ATTACHMENT_TYPE.VIDEO && file?.metaData?.videoPreviewUri) {
    return fileAddress(file.metaData.videoPreviewUri);
  }
  return null;
}

/**
 * The order decides which words win. A contact's message is a card and goes to the card parser
 * undeciphered, a caption comes before the name of a file or document, and a sticker gets no line
 * because its message is an address.
 */
function readLine({ message, nerloDocument, file }: MessageRecord, kind: AttachmentType | null): string | undefined {
  if (message && kind === ATTACHMENT_TYPE.CONTACT) return parseVcard(message).fullName;
  if (message && kind !== ATTACHMENT_TYPE.STICKER) return beginningOf(decipher(message));
  if (kind === ATTACHMENT_TYPE.NERLODOCUMENT) return nerloDocument?.name;
  return kind === ATTACHMENT_TYPE.FILE ? file?.file?.originalName : undefined;
}

/** A bad quote costs only the quote. Null: the message is no reply. */
export function readQuote({ repliedMessageId, repliedMessage }: MessageRecord): MessageReplied | null {
  // Only null means deleted; undefined goes on to the next check. Testing it first keeps a copy
  // that still came along from being shown.
  if (repliedMessageId === null) return { deleted: true };
  if (!repliedMessage) return null;

  const { _id, user, type, file } = repliedMessage;
  const empty = { _id, attachmentType: null, preview: null, text: null };
  const issues = z.safeParse(RepliedMessageDtoSchema, repliedMessage).error?.issues;
  // One issue about the kind is enough for "not supported", even when other fields are faulty too.
  if (issues) return issues.some(isAboutKind) ? { ...empty, isNotSupported: true } : { ...empty, isNotValid: true };

  const attachmentType = getAllAttachmentTypes(type, file?.file);
  const preview = readPreview(repliedMessage, attachmentType);
  // An empty line becomes null here, so a quoted text with no words and no attachment ends as not
  // valid.
  const text = readLine(repliedMessage, attachmentType) || null;
  // An attachment without words is named by its kind.
  return attachmentType || text ? { _id, user, attachmentType, preview, text } : { ...empty, isNotValid: true };
}
