export { AvatarCropperView, type CroppedPicture } from './AvatarCropperView';
export { AvatarFieldView } from './AvatarFieldView';
