import type { FileObject, MessageFile } from '../wire/MessageRecord';

/** The thumbnail's field, else the file's own. */
export function getFieldFromFile<Field extends keyof FileObject>(
  attachment: MessageFile | null | undefined,
  field: Field,
): NonNullable<FileObject[Field]> | null {
  if (!attachment?.file) return null;
  return attachment.thumb?.[field] ?? attachment.file[field] ?? null;
}
