import { VeskoSDK, VeskoSDKOptions } from '../call-engine';
import { LocalIsVeskoSDKInitialized } from '../core/consts';
import { log } from '../core/logging';
import { localStorageManager } from '../core/storage';

/** The messenger starts also where calls cannot work; the verdict is left for the banner that warns of it. */
export function startConferenceLibrary(): void {
  let isInitialized = true;
  try {
    VeskoSDK.initialize(new VeskoSDKOptions()).catch((error) => log.error('The devices cannot be listed', error));
  } catch (error) {
    log.error('VeskoSDK cannot be initialized', error);
    isInitialized = false;
  }
  localStorageManager.set(LocalIsVeskoSDKInitialized, JSON.stringify(isInitialized));
}
