// All that is loaded when the first viewer opens.
export { ImageModalView } from './photo/ImageModalView';
export { VideoModalView } from './video/VideoModalView';
