export { OfflineProvider, offlineContext } from './OfflineProvider';
export { type OfflineManager, offlineManager } from './offlineManager';
