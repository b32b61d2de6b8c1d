import { isLocalCopy, type MessageModel } from '../../records/messages';

/** The server has no id for it yet, so no request can name it. */
export function isUnsent({ attributes }: MessageModel): boolean {
  return Boolean(isLocalCopy(attributes) || attributes.isFailed || attributes.isFileUploading);
}
