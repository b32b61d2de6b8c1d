import { getMimeType } from '../../../core/helpers';
import { ATTACHMENT_TYPE } from '../kinds';
import type { FileRecord } from '../wire/MessageRecord';

const VIDEO_WITHOUT_PREVIEW = 'video-not-metadata';

/** A video without preview data is a kind of its own, and is shown as a file. */
export function getMimeKind(mimeType: string | undefined, attachment: FileRecord | undefined): string {
  const kind = getMimeType(mimeType) ?? ATTACHMENT_TYPE.FILE;
  if (kind !== ATTACHMENT_TYPE.VIDEO || !attachment) return kind;
  return !attachment.metaData || attachment.metaData.videoPreviewUri === null ? VIDEO_WITHOUT_PREVIEW : kind;
}
