export { decodeBeside } from './decodeBeside';
export { readAsDataUrl } from './readAsDataUrl';
export { toLoadable } from './toLoadable';
export { isVast, loseVastPictures, mayBePainted } from './vastPictures';
