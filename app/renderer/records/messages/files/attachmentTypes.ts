/*
 * Decides what kind of attachment a message shows, from the message type where that settles it and
 * otherwise from the file's MIME type. The two hooks memoize the same decision for components.
 */
import { useMemo } from 'react';
import { getMimeType } from '../../../core/helpers';
import { ATTACHMENT_TYPE, MESSAGE_TYPE } from '../kinds';
import type { FileObject } from '../wire/MessageRecord';

export type AttachmentType = (typeof ATTACHMENT_TYPE)[keyof typeof ATTACHMENT_TYPE];

type TypedFile = Pick<FileObject, 'mimeType'> | null | undefined;

/**
 * `null` is an answer here: such a message has no attachment. A type without an entry, such as
 * `FILE`, gives `undefined` and leaves the choice to the MIME type.
 */
const BY_MESSAGE_TYPE = new Map<unknown, AttachmentType | null>([
  [MESSAGE_TYPE.TEXT, null],
  [MESSAGE_TYPE.SERVICE, null],
  [MESSAGE_TYPE.LOCATION, ATTACHMENT_TYPE.LOCATION],
  [MESSAGE_TYPE.CONTACT, ATTACHMENT_TYPE.CONTACT],
  [MESSAGE_TYPE.STICKER, ATTACHMENT_TYPE.STICKER],
  [MESSAGE_TYPE.NERLODOCUMENT, ATTACHMENT_TYPE.NERLODOCUMENT],
]);

export function getAttachmentType(file: TypedFile): AttachmentType {
  return getMimeType(file?.mimeType) as AttachmentType;
}

export function getAllAttachmentTypes(type: number | undefined, file: TypedFile): AttachmentType | null {
  const byType = BY_MESSAGE_TYPE.get(type);
  return byType === undefined ? getAttachmentType(file) : byType;
}

/**
 * Knows no message type, so the presence of `nerloDocument` decides before the file is looked at.
 */
export function useGetAttachmentType({ file, nerloDocument }: { file?: TypedFile; nerloDocument?: object | null }) {
  return useMemo(
    () => (nerloDocument ? ATTACHMENT_TYPE.NERLODOCUMENT : getAttachmentType(file)),
    [file, nerloDocument],
  );
}

export function useGetAllAttachmentTypes({ type, file }: { type?: number; file?: TypedFile }) {
  return useMemo(() => getAllAttachmentTypes(type, file), [type, file]);
}
