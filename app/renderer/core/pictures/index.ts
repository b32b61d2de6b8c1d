export { decodeBeside } from './decodeBeside';
export { mayBeLoaded } from './mayBeLoaded';
export { readAsDataUrl } from './readAsDataUrl';
export { isVast, loseVastPictures, mayBePainted } from './vastPictures';
