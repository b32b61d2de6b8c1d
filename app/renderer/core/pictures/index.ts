export { decodeBeside } from './decodeBeside';
export { isVast, loseVastPictures, mayBePainted } from './vastPictures';
