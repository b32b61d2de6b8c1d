import { appStateManager } from '../app-state';

/** Lets the page believe that it has heard from a server of this version, behind an instance that is down. */
export function runServerVersion(version: string): void {
  const instanceList = [
    { status: 'DOWN', version: '99.0.0' },
    { status: 'UP', version },
  ];
  appStateManager.setSystemInfo([{ name: 'ss', instanceList }]);
}
