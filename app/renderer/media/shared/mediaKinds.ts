/*
 * Names the kinds of media a chat can hold and sorts messages into them. The table is the one
 * source: its literal values give the `MediaKind` type, and `kindsOfMessage` filters the table
 * itself, so its answer keeps the table's order. The lists use that answer to decide whether a new
 * message belongs to them, and the counters to decide which counts to raise.
 */
import { CHAT_MEDIA_TYPES } from '../../core/consts';
import { getMessageMediaType, getMimeType, isUrlsInEntities } from '../../core/helpers';
import { MESSAGE_TYPE, type MessageRecord } from '../../records/messages';

/**
 * These constants are compared with what `getMessageMediaType` returns, so an entry matches by
 * `mediaType` and not by its name.
 */
const { PHOTO, FILE, AUDIO, VIDEO, NERLODOCUMENT, LINK } = CHAT_MEDIA_TYPES;

const TILES = 'info-panel-media__list--auto-fill';
const mediaIcon = (iconType: string) => ({ iconType, iconNamespace: 'media', iconModification: '' });

/** The kinds of a chat's media, in the order in which the info panel offers them. Texts are dictionary keys. */
export const MEDIA_KINDS = [
  {
    mediaType: PHOTO,
    name: 'photo',
    title: 'photos',
    icon: mediaIcon('photo'),
    emptyText: 'group-media-info-no-shared-photos',
    plural: 'photo-plural',
    listClass: `media-photos ${TILES}`,
  },
  {
    mediaType: FILE,
    name: 'files',
    title: 'files',
    icon: mediaIcon('file'),
    emptyText: 'group-media-info-no-shared-files',
    plural: 'file-plural',
    listClass: 'media-files',
  },
  {
    mediaType: AUDIO,
    name: 'audio',
    title: 'group-media-info-audios',
    icon: mediaIcon('audio'),
    emptyText: 'group-media-info-no-shared-audios',
    plural: 'audiofile-plural',
    listClass: 'media-audios',
  },
  {
    mediaType: VIDEO,
    name: 'video',
    title: 'group-media-info-videos',
    icon: mediaIcon('video'),
    emptyText: 'group-media-info-no-shared-videos',
    plural: 'videofile-plural',
    listClass: `media-videos ${TILES}`,
  },
  {
    mediaType: NERLODOCUMENT,
    name: 'nerloDocs',
    title: 'documents',
    icon: { iconType: 'nerlo-document-extension', iconNamespace: 'documents', iconModification: 'stroke' },
    emptyText: 'group-media-info-no-shared-nerlodocuments',
    plural: 'document-plural',
    listClass: 'media-nerloDocuments',
  },
  {
    mediaType: LINK,
    name: 'link',
    title: 'group-media-info-links',
    icon: mediaIcon('link'),
    emptyText: 'group-media-info-no-shared-links',
    plural: 'link-plural',
    listClass: 'media-link',
  },
] as const;

/**
 * The counters build their keys from `name`, as in `photoCount`, so a renamed kind would look for
 * another key in the server's answer.
 */
export type MediaKind = (typeof MEDIA_KINDS)[number];

/** A file with a link in its caption is of two kinds. */
export function kindsOfMessage({ type, file, entities }: MessageRecord): MediaKind[] {
  // Without an attachment `attached` is false, which equals no `mediaType`, so a plain text can be
  // of the link kind at most.
  const hasAttachment = type === MESSAGE_TYPE.FILE || type === MESSAGE_TYPE.NERLODOCUMENT;
  const attached = hasAttachment && getMessageMediaType(getMimeType(file?.file?.mimeType, type));
  // A PDF with a link in its caption gives files and then link; a text without links gives an
  // empty array.
  return MEDIA_KINDS.filter(({ mediaType }) =>
    mediaType === LINK ? isUrlsInEntities(entities) : mediaType === attached,
  );
}
