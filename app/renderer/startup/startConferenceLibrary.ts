import { VeskoSDK, VeskoSDKOptions } from '../call-engine';
import { LocalIsVeskoSDKInitialized } from '../core/consts';
import { log } from '../core/logging';
import { localStorageManager } from '../core/storage';

/**
 * The messenger starts also where calls cannot work; the verdict is left for the banner that warns of it. A call may come
 * before the first page does, so only the list of the devices waits for that.
 */
export function startConferenceLibrary(firstPage: Promise<void>): void {
  let isInitialized = true;
  // Measured: the engine starts a process to list them, which would hold up the first page by a tenth of its start.
  const idle = firstPage.then(() => new Promise((resolve) => requestIdleCallback(resolve, { timeout: 1000 })));
  try {
    VeskoSDK.initialize(new VeskoSDKOptions(), idle).catch((error) => log.error('The devices cannot be listed', error));
  } catch (error) {
    log.error('VeskoSDK cannot be initialized', error);
    isInitialized = false;
  }
  localStorageManager.set(LocalIsVeskoSDKInitialized, JSON.stringify(isInitialized));
}
