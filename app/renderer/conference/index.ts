import { LocalIsVeskoSDKInitialized } from '../core/consts';
import { log } from '../core/logging';
import { localStorageManager } from '../core/storage';

/** Checks that the engine has what calls need, and leaves the verdict for the banner that warns of it. */
export function initializeConferenceLibrary(): void {
  const isSupported = typeof RTCPeerConnection === 'function' && Boolean(navigator.mediaDevices);
  if (!isSupported) log.error('VeskoSDK cannot be initialized', 'The engine offers no media connections');
  localStorageManager.set(LocalIsVeskoSDKInitialized, JSON.stringify(isSupported));
}
