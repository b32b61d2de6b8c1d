import { ATTACHMENT_TYPE, LOCAL_MESSAGE_TYPES } from '../../records/messages';
import { mediaImageQueries, mediaVideoQueries } from './mediaQueries';
import { MediaImageModalStore, MediaVideoModalStore } from './viewerStores';

/** All in which the two viewers' data differ. */
export interface ViewerKind {
  store: typeof MediaImageModalStore;
  queries: typeof mediaImageQueries;
  attachmentType: string;
  localType: number;
}

export const PHOTOS: ViewerKind = {
  store: MediaImageModalStore,
  queries: mediaImageQueries,
  attachmentType: ATTACHMENT_TYPE.PHOTO,
  localType: LOCAL_MESSAGE_TYPES.IMAGE,
};

export const VIDEOS: ViewerKind = {
  store: MediaVideoModalStore,
  queries: mediaVideoQueries,
  attachmentType: ATTACHMENT_TYPE.VIDEO,
  localType: LOCAL_MESSAGE_TYPES.VIDEO,
};
