/*
 * Reads one field of an attachment; without a `file` the answer is null even when there is a
 * thumbnail.
 */
import type { FileObject, FileRecord } from '../wire/MessageRecord';

/** The thumbnail's field, else the file's own. */
export function getFieldFromFile<Field extends keyof FileObject>(
  attachment: FileRecord | null | undefined,
  field: Field,
): NonNullable<FileObject[Field]> | null {
  if (!attachment?.file) return null;
  return attachment.thumb?.[field] ?? attachment.file[field] ?? null;
}
