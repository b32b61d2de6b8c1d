export { isVast, loseVastPictures } from './vastPictures';
