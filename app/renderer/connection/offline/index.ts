export { OfflineProvider } from './OfflineProvider';
export { offlineManager } from './offlineManager';
