/*
 * Extension numbers need both a server version that supports them and telephony.
 */
import { appStateManager } from '../../core/app-state';
import { MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';

export function areExtNumbersAvailable(): boolean {
  return compareAvailabilityFeatures(MIN_SERVER_VERSION.EXTENSION_NUMBER) && appStateManager.hasTelephony();
}
