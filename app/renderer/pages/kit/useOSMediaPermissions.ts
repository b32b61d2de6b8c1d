/*
 * Reports the system's permission for each media device and keeps it fresh by asking the bridge
 * again and again. Where the bridge has no `mediaAccess`, the statuses stay 'unknown' and no timer
 * starts.
 */
import { useEffect, useState } from 'react';
import { findHostBridge } from '../../../shared/HostBridge';
import type { MediaAccessStatus, MediaKind } from '../../../shared/records';
import { useSteady } from './ipcHooks';

export const MEDIA_DEVICES: MediaKind[] = ['microphone', 'camera', 'screen'];

type Permissions = Record<MediaKind, MediaAccessStatus>;

/** The system tells nobody when the user changes a permission, so it is asked every `interval` milliseconds. */
export function useOSMediaPermissions({ interval = 10_000, device = MEDIA_DEVICES } = {}): Permissions {
  const [permissions, setPermissions] = useState<Permissions>({
    microphone: 'unknown',
    camera: 'unknown',
    screen: 'unknown',
  });
  // A caller may write the list inline; without a steady copy each rendering would restart the
  // timer.
  const devices = useSteady(device);

  useEffect(() => {
    const mediaAccess = findHostBridge()?.mediaAccess;
    if (!mediaAccess) return;
    const ask = () => {
      const answers = devices.map((kind) => [kind, mediaAccess.getMediaAccessStatus(kind) ?? 'unknown'] as const);
      setPermissions((known) => {
        const changes = answers.filter(([kind, status]) => known[kind] !== status);
        // The same object when nothing has changed, so that a round without news gives React
        // nothing to update.
        return changes.length > 0 ? { ...known, ...Object.fromEntries(changes) } : known;
      });
    };
    // The timer's first call comes only after a full interval.
    ask();
    const timer = setInterval(ask, interval);
    return () => clearInterval(timer);
  }, [interval, devices]);

  return permissions;
}
