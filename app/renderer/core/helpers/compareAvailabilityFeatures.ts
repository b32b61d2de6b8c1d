import { appStateManager } from '../app-state';
import { isVersionAtLeast } from './isVersionAtLeast';

/** Whether the running server has a feature. Every gate is closed until the system information has arrived. */
export function compareAvailabilityFeatures(requiredVersion: string): boolean {
  const runningInstance = appStateManager.getSpecifiedSystemInfo()?.find(({ status }) => status === 'UP');
  return isVersionAtLeast(runningInstance?.version, requiredVersion);
}
