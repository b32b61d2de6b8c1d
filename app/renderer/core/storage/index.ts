export { broadcastChannelManager } from './broadcastChannelManager';
export { canKeyLinkRecord } from './canKeyLinkRecord';
export { cookieJarShim } from './cookieJarShim';
export { createDatabase } from './database';
export { createFileDatabase } from './fileDatabase';
export { type LocalStorageManager, localStorageManager } from './localStorageManager';
export { OwnedRecord } from './OwnedRecord';
