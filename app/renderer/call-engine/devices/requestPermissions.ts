/*
 * Tells for each asked device whether it may be used. With a Permissions API, each name gets a
 * query of its own and falls back to a trial capture if that query rejects; without one, a single
 * trial capture answers for all names together. A trial that fails becomes a 'denied' record, so
 * the caller gets no rejection from it.
 */
import type { WebLogger } from '../../core/logging';

export type CaptureKind = 'microphone' | 'camera';

export interface PermissionRecord {
  state: PermissionState;
  /** The text "null" where the platform tells of no changes. */
  onchange: PermissionStatus['onchange'] | string;
}

interface PermissionServices {
  mediaDevices: Pick<MediaDevices, 'getUserMedia'>;
  permissions?: Pick<Permissions, 'query'> | null;
  log: Pick<WebLogger, 'debug' | 'error'>;
}

export async function requestPermissions(
  names: readonly CaptureKind[],
  services: PermissionServices,
): Promise<Record<CaptureKind, PermissionRecord>> {
  const { permissions, log } = services;
  let recordOf: (name: CaptureKind) => Promise<PermissionRecord>;
  if (permissions) {
    recordOf = (name) =>
      permissions.query({ name: name as PermissionName }).catch((error) => {
        log.error(`Permission request error: ${error}`);
        return tryCapture([name], services);
      });
  } else {
    log.debug('Permission object is empty');
    // Shared by all names: with microphone and camera asked together, a capture that fails for one
    // records both as denied.
    const common = tryCapture(names, services);
    recordOf = () => common;
  }
  const records = await Promise.all(names.map(async (name) => [name, await recordOf(name)]));
  return Object.fromEntries(records);
}

/** Where the platform can't be asked, only an attempt tells. */
async function tryCapture(
  names: readonly CaptureKind[],
  { mediaDevices, log }: PermissionServices,
): Promise<PermissionRecord> {
  log.debug(`Trying to get ${names.join(' and ')}  state for unsupported browsers`);
  try {
    const captured = await mediaDevices.getUserMedia({
      audio: names.includes('microphone'),
      video: names.includes('camera'),
    });
    // Only the attempt counted; running tracks would keep the devices on.
    for (const track of captured.getTracks()) track.stop();
    return { state: 'granted', onchange: 'null' };
  } catch (error) {
    log.error(error);
    return { state: 'denied', onchange: 'null' };
  }
}
