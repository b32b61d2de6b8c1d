/*
 * Builds the local form of a message that carries a file, as a sound, picture, video or plain
 * download. The stored file is required first, then the fields common to all four are read, and
 * the attachment type picks the branch that adds its own part. Pictures and videos share a framed
 * variant with bubble options, while sounds and downloads take everything the text reader returns.
 */
import { downloadLink, fileAddress, filePath, soundPath } from '../files/addresses';
import { getAttachmentType } from '../files/attachmentTypes';
import { ATTACHMENT_TYPE, LOCAL_MESSAGE_TYPES, VIDEO_MESSAGE_FRAME_SIZES } from '../kinds';
import { required } from '../required';
import type { FileFrame, FileObject, MessageRecord } from '../wire/MessageRecord';
import { hasHeader, readBase, readText } from './commonFields';
import type { LocalUserMessage } from './LocalMessage';

/**
 * Each side is replaced on its own when missing or zero, so a thumbnail of 400 x 0 gets 400 x 100.
 */
const DEFAULT_PICTURE_FRAME = { width: 150, height: 100 };

/**
 * Scales to the full width first, then caps the height and takes the width back from the ratio.
 * The minimums come last and can break the ratio: 1920 x 1080 becomes 303 x 170, but 100 x 1000
 * becomes 170 x 539. A missing or zero side falls back to a limit, so the division never meets a
 * zero.
 */
function fitVideoFrame(frame: FileFrame | undefined): FileFrame {
  const { MIN_WIDTH, MAX_WIDTH, MIN_HEIGHT, MAX_HEIGHT } = VIDEO_MESSAGE_FRAME_SIZES;
  const ratio = (frame?.width || MAX_WIDTH) / (frame?.height || MIN_HEIGHT);
  const height = Math.min(MAX_WIDTH / ratio, MAX_HEIGHT);
  return { width: Math.round(Math.max(MIN_WIDTH, height * ratio)), height: Math.round(Math.max(MIN_HEIGHT, height)) };
}

/**
 * The stored name is a separate argument because a picture may have to offer its thumbnail instead
 * of the file itself.
 */
function readDownload({ originalName, size }: FileObject, storedName: string | undefined) {
  const path = filePath(required(storedName, 'stored file'));
  return { downloadUrl: downloadLink(path, originalName), name: originalName ?? '', fileSize: size ?? 0 };
}

const addressOf = (storedName: string | null | undefined) => (storedName ? fileAddress(storedName) : null);

/** Throws when the record lacks what its kind of file needs. */
export function toFileMessage(record: MessageRecord): LocalUserMessage<'AUDIO' | 'IMAGE' | 'VIDEO' | 'FILE'> {
  const file = required(record.file?.file, 'file');
  const { thumb, metaData } = record.file ?? {};
  const base = readBase(record);
  const text = readText(record);
  const framed = {
    ...base,
    formattedMessageText: text.formattedMessageText,
    bubbleOptions: {
      hasFooter: Boolean(text.formattedMessageText || base.messageForwarded),
      hasHeader: hasHeader(base),
    },
  };

  switch (getAttachmentType(file)) {
    case ATTACHMENT_TYPE.AUDIO: {
      const soundSource = {
        messageId: base._id,
        soundId: file.id,
        soundPath: soundPath(required(file.name, 'stored file')),
        soundName: file.originalName ?? '',
      };
      const audio = { soundSource, totalSeconds: required(metaData?.totalSeconds, 'play time') };
      return { ...base, ...text, localType: LOCAL_MESSAGE_TYPES.AUDIO, audio };
    }
    case ATTACHMENT_TYPE.PHOTO: {
      // With no stored original the thumbnail's name serves for the download too; with neither
      // name the record is refused.
      const image = {
        ...readDownload(file, file.name || thumb?.name),
        thumbSrc: addressOf(thumb?.name),
        frame: {
          width: thumb?.frame?.width || DEFAULT_PICTURE_FRAME.width,
          height: thumb?.frame?.height || DEFAULT_PICTURE_FRAME.height,
        },
      };
      return { ...framed, localType: LOCAL_MESSAGE_TYPES.IMAGE, image };
    }
    case ATTACHMENT_TYPE.VIDEO: {
      const video = {
        ...readDownload(file, file.name),
        previewSrc: addressOf(metaData?.videoPreviewUri),
        duration: metaData?.duration || '00:00',
        frame: fitVideoFrame(metaData?.frame),
      };
      return { ...framed, localType: LOCAL_MESSAGE_TYPES.VIDEO, video };
    }
    // Also takes files without a MIME type.
    default: {
      const download = { ...readDownload(file, file.name), mimeType: file.mimeType };
      return { ...base, ...text, localType: LOCAL_MESSAGE_TYPES.FILE, file: download };
    }
  }
}
