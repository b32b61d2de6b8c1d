export { AudioPlayer } from './audio/AudioPlayer';
export { AudioPlaylist } from './audio/AudioPlaylist';
export { GroupMediaAudioService } from './audio/GroupMediaAudioService';
export { SoundPlayer } from './audio/SoundPlayer';
export { SoundPlayerStore } from './audio/SoundPlayerStore';
export { soundSourceOf } from './audio/soundSource';
export { type MediaMessageOptions, MediaMessageView } from './items/MediaMessageView';
export { messageNotSupportedTemplate } from './items/templates';
export { mediaImageQueries, mediaVideoQueries } from './modals/mediaQueries';
export {
  MediaImageModalContext,
  MediaVideoModalContext,
  useMediaImageModal,
  useMediaVideoModal,
} from './modals/providers';
export type { FileMessage } from './modals/viewerStores';
export { SharedMediaCountersView } from './shared/SharedMediaCountersView';
export { isTall } from './viewers/frame/isTall';
export { ImageGalleryService } from './viewers/photo/ImageGalleryService';
