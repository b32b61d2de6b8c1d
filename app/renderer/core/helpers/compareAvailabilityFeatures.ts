import { appStateManager } from '../app-state';
import { isVersionAtLeast } from './isVersionAtLeast';

/** Whether the running server has a feature. Every gate is closed until the system information has arrived. */
export function compareAvailabilityFeatures(requiredVersion: string): boolean {
  const instances = appStateManager.getSpecifiedSystemInfo();
  const runningInstance = Array.isArray(instances) ? instances.find((each) => each?.status === 'UP') : undefined;
  return isVersionAtLeast(runningInstance?.version, requiredVersion);
}
