/**
 * Numbers the kinds of media in a chat and gives each kind its style class and the name of its
 * template. The number is the key that joins the tables, so a new kind needs an entry wherever it
 * is to be shown. Further tables name attachments and link previews by string instead.
 */
export const CHAT_MEDIA_TYPES = {
  FILE_IMG: -3,
  VIDEO_NOT_METADATA: -2,
  FILE_VIDEO: -1,
  PHOTO: 1,
  FILE: 2,
  AUDIO: 3,
  VIDEO: 4,
  NERLODOCUMENT: 5,
  LINK: 6,
} as const;

/**
 * `FILE_VIDEO` has no class here and gives undefined, while `FILE` and `LINK` share one.
 */
export const MEDIA_CLASS_MAP: Readonly<Record<number, string>> = {
  [CHAT_MEDIA_TYPES.PHOTO]: 'media-photos__photo',
  [CHAT_MEDIA_TYPES.FILE]: 'media-files__file',
  [CHAT_MEDIA_TYPES.AUDIO]: 'media-audios__audio',
  [CHAT_MEDIA_TYPES.VIDEO]: 'media-videos__video',
  [CHAT_MEDIA_TYPES.FILE_IMG]: 'media-videos__file-img',
  [CHAT_MEDIA_TYPES.VIDEO_NOT_METADATA]: 'media-videos__not-metadata',
  [CHAT_MEDIA_TYPES.NERLODOCUMENT]: 'media-files__nerlodocument',
  [CHAT_MEDIA_TYPES.LINK]: 'media-files__file',
};

/** By name, because the templates belong to the features above this layer, which look them up. */
export const MEDIA_TEMPLATE_MAP = {
  [CHAT_MEDIA_TYPES.FILE_IMG]: 'mediaFileImageItemTemplate',
  [CHAT_MEDIA_TYPES.VIDEO_NOT_METADATA]: 'mediaVideoNoMetadataItemTemplate',
  [CHAT_MEDIA_TYPES.FILE_VIDEO]: 'mediaFileVideoItemTemplate',
  [CHAT_MEDIA_TYPES.PHOTO]: 'mediaPhotoItemTemplate',
  [CHAT_MEDIA_TYPES.FILE]: 'mediaFileItemTemplate',
  [CHAT_MEDIA_TYPES.AUDIO]: 'mediaAudioItemTemplate',
  [CHAT_MEDIA_TYPES.VIDEO]: 'mediaVideoItemTemplate',
  [CHAT_MEDIA_TYPES.NERLODOCUMENT]: 'mediaDocumentItemTemplate',
  [CHAT_MEDIA_TYPES.LINK]: 'mediaLinkItemTemplate',
} as const;

/**
 * Only the kinds 1 to 4 have a template for a reply; for any other the lookup gives undefined.
 */
export const MEDIA_TEMPLATE_MAP_REPLIED = {
  [CHAT_MEDIA_TYPES.PHOTO]: 'repliedPhotoMediaTemplate',
  [CHAT_MEDIA_TYPES.FILE]: 'repliedFileMediaTemplate',
  [CHAT_MEDIA_TYPES.AUDIO]: 'repliedAudioMediaTemplate',
  [CHAT_MEDIA_TYPES.VIDEO]: 'repliedVideoMediaTemplate',
} as const;

/**
 * A photo is "image" here but "photo" in `METADATA_MEDIA_TYPES`, so the strings of the two tables
 * cannot be compared.
 */
export const ATTACHMENT_TYPES = {
  AUDIO: 'audio',
  VIDEO: 'video',
  PHOTO: 'image',
  FILE: 'file',
  LOCATION: 'location',
  STICKER: 'stickers',
  CONTACT: 'contact',
  NERLODOCUMENT: 'nerloDocument',
  LINK: 'link',
} as const;

/**
 * `OTHER` has no list in the map below, being what remains when neither list contains the page
 * type.
 */
export const METADATA_MEDIA_TYPES = { VIDEO: 'video', PHOTO: 'photo', OTHER: 'other' } as const;

/** The page types of a link preview by kind; every other page type is "other". */
export const METADATA_MEDIA_TYPES_MAP = {
  video: ['video', 'video.movie', 'video.episode', 'video.tv_show', 'video.other', 'player'],
  photo: ['photo'],
} as const;
