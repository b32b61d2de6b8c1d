import videoFileDef from '../../../../assets/images/videoFileDef.svg';
import { CHAT_MEDIA_TYPES, IMAGE_FILTER } from '../../core/consts';
import { prettifyTime, safeHref } from '../../core/helpers';
import { canOpenDocument } from '../../documents';
import { addressOnServer, downloadLink, fileAddress, MESSAGE_TYPE, type MessageData } from '../../records/messages';
import { mediaLabels } from '../mediaTexts';

const { PHOTO, VIDEO, FILE, FILE_IMG, FILE_VIDEO, LINK } = CHAT_MEDIA_TYPES;
const MISSING_PREVIEW = '/assets/images/icDocument@2x.png';
const UNCUT_NAME_LENGTH = 20;
const KEPT_TAIL_LENGTH = 8;

/** As the message has it: not fit to be drawn. */
export interface LinkOfText {
  text: string;
  href: string;
}

/** What the records of a list of links add. */
interface LinkFields {
  title?: string | null;
  decription?: string | null;
  description?: string;
  image?: string | null;
  urls?: LinkOfText[];
}

export type ItemRecord = MessageData & LinkFields;

interface ItemPlace {
  mediaType: number;
  isReplied?: boolean;
  isLocal?: boolean;
  isChatMedia?: boolean;
  isSafeChat?: boolean;
  /** The server does not have the message yet. */
  isUnsent?: boolean;
}

/** A picture or a video that was sent as a plain file. */
export function refineFileKind({ fileOriginalName = '', metaData, messageMediaType }: ItemRecord): number {
  if (IMAGE_FILTER.test(`image/${fileOriginalName.split('.').at(-1)}`)) return FILE_IMG;
  return metaData && messageMediaType === FILE ? FILE_VIDEO : FILE;
}

function previewAddress({ extension, fileUrl, thumbUrl, metaData }: ItemRecord, kind: number): string {
  if (kind === PHOTO) return addressOnServer((extension === 'gif' ? fileUrl : thumbUrl) ?? MISSING_PREVIEW);
  if (kind !== VIDEO && kind !== FILE_VIDEO) return '';
  return metaData?.videoPreviewUri ? fileAddress(metaData.videoPreviewUri) : videoFileDef;
}

/** The head gives way when room is short, so that the extension stays in sight. */
function splitName(name: string): { head: string; tail: string } {
  const characters = [...name];
  const cutAt = characters.length > UNCUT_NAME_LENGTH ? -KEPT_TAIL_LENGTH : characters.length;
  return { head: characters.slice(0, cutAt).join(''), tail: characters.slice(cutAt).join('') };
}

function frameStyle({ viewFrame }: ItemRecord): string | undefined {
  if (typeof viewFrame?.width !== 'number' || typeof viewFrame.height !== 'number') return undefined;
  const [width, height] = [Math.round(viewFrame.width), Math.round(viewFrame.height)];
  return `--frame-width: ${width}px; --frame-ratio: ${width} / ${height}`;
}

function linkFields({ title, decription, description, image }: ItemRecord) {
  return {
    title: title || null,
    decription: decription || description || null,
    image: safeHref(image),
  };
}

/** What the item templates draw: the record's own data, and what follows from the item's place. */
export function itemData(record: ItemRecord, place: ItemPlace) {
  const { mediaType, isReplied = false, isLocal = false, isChatMedia = false, isSafeChat = false } = place;
  const { fileOriginalName = '', fileUrl = '', mimeType, fileSize, size, metaData } = record;
  return {
    ...record,
    ...((mediaType === LINK || record.messageMediaType === LINK) && linkFields(record)),
    ...(record.type === MESSAGE_TYPE.NERLODOCUMENT && { canOpenDocument: canOpenDocument(record.nerloDocument) }),
    ...((mediaType === FILE || mediaType === FILE_IMG) && {
      fileName: fileOriginalName.slice(0, Math.max(0, fileOriginalName.lastIndexOf('.'))),
    }),
    MESSAGE_TYPE,
    MIME_TYPE: CHAT_MEDIA_TYPES,
    previewUrl: previewAddress(record, mediaType),
    isBlob: fileUrl.startsWith('blob:'),
    fileUrlTemp: fileUrl,
    mediaTools: isChatMedia,
    isSafeChat,
    isReply: isReplied,
    isLocal,
    canOpen: !isLocal && !place.isUnsent && !(mediaType === PHOTO && record.extension === 'gif'),
    // A drop on another chat sends the file there.
    isDraggable: !isSafeChat,
    dragDropInfo: JSON.stringify({ fileOriginalName, url: fileUrl, mimeType, fileSize, size }),
    downloadUrl: downloadLink(fileUrl, fileOriginalName),
    shownName: splitName(fileOriginalName),
    frameStyle: isLocal ? undefined : frameStyle(record),
    duration: record.duration ?? prettifyTime(metaData?.totalSeconds ?? 0),
    labels: mediaLabels(),
  };
}

export type ItemData = ReturnType<typeof itemData>;
