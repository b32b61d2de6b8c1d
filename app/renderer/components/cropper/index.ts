export { AvatarCropperView, type CroppedPicture } from './AvatarCropperView';
