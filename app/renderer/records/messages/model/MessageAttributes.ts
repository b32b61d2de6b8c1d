import type { MessageRecord } from '../wire/MessageRecord';

/** The server's record, and what only this client knows of the message. */
export interface MessageAttributes extends MessageRecord {
  direction?: number;
  selected?: boolean;
  isSending?: boolean;
  isFailed?: boolean;
  isFileUploading?: boolean;
  /** Percent. */
  fileUploadProgress?: number;
  error?: unknown;
  hasDragAndDropFile?: boolean;
  /** The local id that it had in the composer, before it was sent. */
  attachmentID?: string;
  tempFile?: File;
  tempThumb?: unknown;
  repliedMessageTemplate?: string;
  /** The link preview. */
  metadata?: unknown;
}
