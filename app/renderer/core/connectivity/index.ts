export { connectivityChecker } from './connectivityChecker';
export { askAgainForLostPictures } from './lostPictures';
export { pageReload } from './pageReload';
