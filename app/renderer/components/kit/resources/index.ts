export { AvatarContainer } from './AvatarContainer';
export {
  FILE_EXTENSION_TYPE,
  FileTypeIcon,
  fileIconByMimeTypeStyles,
  useGetFileExtension,
  useGetMimeCategory,
} from './FileTypeIcon';
export { PublicResourceImg } from './PublicResourceImg';
export { useDelayedAppearance } from './useDelayedAppearance';
export { useFormatFileSize } from './useFormatFileSize';
export { type ResourceClient, useLoadResource } from './useLoadResource';
export { useLostPicture } from './useLostPicture';
export { useMediaLoadingState } from './useMediaLoadingState';
export { VideoPlayer } from './VideoPlayer';
