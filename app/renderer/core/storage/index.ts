export { broadcastChannelManager } from './broadcastChannelManager';
export { canKeyLinkRecord } from './canKeyLinkRecord';
export { cookieJarShim } from './cookieJarShim';
export { type LocalStorageManager, localStorageManager } from './localStorageManager';
