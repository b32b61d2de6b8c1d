/*
 * Turns a message's file record into the values that a bubble shows: addresses, size, extension,
 * duration and the room for the picture. `readFileFacts` holds the part that quotes need as well,
 * and `readFileData` adds the shape, the extension and the state of the upload. Nothing is written
 * back to the record.
 */
import { formatFileSize, getColorForFile, parseFileName, prettifyTime } from '../../../core/helpers';
import { filePath } from '../files/addresses';
import { getAttachmentType } from '../files/attachmentTypes';
import { ATTACHMENT_TYPE } from '../kinds';
import { required } from '../required';
import type { FileFrame, FileMetadata, FileRecord } from '../wire/MessageRecord';
import type { MessageAttributes } from './MessageAttributes';

const VIEW_FRAME = { MIN_WIDTH: 130, MIN_HEIGHT: 60, MAX_SIDE: 320 };
const UNKNOWN_FRAME = { width: 'auto', height: 'auto' } as const;

interface Shape {
  thumbFrame?: FileFrame;
  frame?: FileFrame;
  /** The room that the picture takes before it has loaded. */
  viewFrame?: FileFrame | typeof UNKNOWN_FRAME;
  duration?: string;
}

function fitFrame(frame: FileFrame): FileFrame {
  const { MIN_WIDTH, MIN_HEIGHT, MAX_SIDE } = VIEW_FRAME;
  // A side that is missing or not numeric counts as 0 and is raised to the minimum.
  const width = Math.max(MIN_WIDTH, Number(frame.width) || 0);
  const height = Math.max(MIN_HEIGHT, Number(frame.height) || 0);
  if (width <= MAX_SIDE && height <= MAX_SIDE) return { width, height };
  // Each side is scaled as if the other were 320 and then capped, so the longer one ends at 320.
  // 480 x 640 gives 240 x 320, where the uncapped height would be about 427.
  return {
    width: Math.min((MAX_SIDE * width) / height, MAX_SIDE),
    height: Math.min((MAX_SIDE * height) / width, MAX_SIDE),
  };
}

function readShape({ file, thumb, metaData }: FileRecord): Shape {
  // A preview address may come without a frame; the picture then has no known size and takes
  // `auto`. If both frames exist, the one in `metaData` wins.
  if (metaData?.videoPreviewUri || thumb?.frame) {
    const thumbFrame = metaData?.frame ?? thumb?.frame;
    return { thumbFrame, frame: file?.frame, viewFrame: thumbFrame ? fitFrame(thumbFrame) : UNKNOWN_FRAME };
  }
  const isAudio = getAttachmentType(file) === ATTACHMENT_TYPE.AUDIO;
  return isAudio ? { duration: prettifyTime(metaData?.totalSeconds ?? 0) } : { viewFrame: UNKNOWN_FRAME };
}

function readExtension(fileName = ''): { extension: string; fileExtensions: string } {
  const dotAt = fileName.lastIndexOf('.');
  // The test is for more than 0, so a name that merely starts with a dot has no extension.
  const extension = dotAt > 0 ? fileName.slice(dotAt + 1) : '';
  // More than three letters are cut to the first two and the last two: `jsonld` becomes `jsld`,
  // while `docx` comes out unchanged.
  return { extension, fileExtensions: extension.length > 3 ? extension.slice(0, 2) + extension.slice(-2) : extension };
}

function withPlainPreviewName(metaData: FileMetadata | undefined): FileMetadata | undefined {
  if (!metaData?.videoPreviewUri) return metaData;
  // Works on a copy, so the record keeps its own address. One leading slash goes: `/still` becomes
  // `still`.
  return { ...metaData, videoPreviewUri: metaData.videoPreviewUri.replace(/^\//, '') };
}

/** What a bubble and a quote both show of a file. The addresses are paths: `addressOnServer` completes them. */
export function readFileFacts(attachment: FileRecord | undefined) {
  // A missing file or stored name makes `required` throw. For a quote, `judge` in `replyData.ts`
  // catches that and marks the quote alone.
  const { name, originalName, size, mimeType } = required(attachment?.file, 'file');
  const thumbName = attachment?.thumb?.name;
  return {
    fileName: parseFileName(name),
    fileOriginalName: originalName,
    fileSize: formatFileSize(size ?? 0),
    size,
    mimeType,
    fileUrl: filePath(required(name, 'stored file')),
    thumbUrl: thumbName ? filePath(thumbName) : null,
    metaData: withPlainPreviewName(attachment?.metaData),
  };
}

export function readFileData(attributes: MessageAttributes) {
  const { file = {}, isFileUploading = false, fileUploadProgress, error, hasDragAndDropFile } = attributes;
  const facts = readFileFacts(file);
  // The local address must come after `facts` to replace `fileUrl` during an upload. A stored
  // thumbnail is kept, and the local address stands in only where there is none. Once the upload
  // flag is off, that spread adds nothing.
  return {
    ...facts,
    ...readShape(file),
    ...readExtension(facts.fileOriginalName),
    ...(isFileUploading && file.tempURL && { fileUrl: file.tempURL, thumbUrl: facts.thumbUrl ?? file.tempURL }),
    isCompressedMedia: /^(?:video|image)\//.test(facts.mimeType ?? ''),
    colorFileExtensions: getColorForFile(facts.mimeType),
    isFileUploading,
    fileUploadProgress,
    isError: Boolean(error),
    hasDragAndDropFile,
  };
}
