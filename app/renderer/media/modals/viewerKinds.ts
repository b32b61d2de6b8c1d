/*
 * Gathers, for photos and for videos, the store, queries, cache hook and type codes that belong
 * together, so that shared viewer code takes one ViewerKind and never asks which of the two it
 * has.
 */
import { ATTACHMENT_TYPE, LOCAL_MESSAGE_TYPES } from '../../records/messages';
import { mediaImageQueries, mediaVideoQueries, useMediaImageCache, useMediaVideoCache } from './mediaQueries';
import { MediaImageModalStore, MediaVideoModalStore } from './viewerStores';

/** All in which the two viewers' data differ. */
export interface ViewerKind {
  /**
   * The types are taken from the photo side, so a video counterpart of another shape fails to
   * compile.
   */
  store: typeof MediaImageModalStore;
  baseKey: string;
  recordOptions: typeof mediaImageQueries.getMediaImage;
  useCache: typeof useMediaImageCache;
  attachmentType: string;
  localType: number;
}

export const PHOTOS: ViewerKind = {
  store: MediaImageModalStore,
  baseKey: mediaImageQueries.baseKey,
  recordOptions: mediaImageQueries.getMediaImage,
  useCache: useMediaImageCache,
  attachmentType: ATTACHMENT_TYPE.PHOTO,
  localType: LOCAL_MESSAGE_TYPES.IMAGE,
};

export const VIDEOS: ViewerKind = {
  store: MediaVideoModalStore,
  baseKey: mediaVideoQueries.baseKey,
  recordOptions: mediaVideoQueries.getMediaVideo,
  useCache: useMediaVideoCache,
  attachmentType: ATTACHMENT_TYPE.VIDEO,
  localType: LOCAL_MESSAGE_TYPES.VIDEO,
};
