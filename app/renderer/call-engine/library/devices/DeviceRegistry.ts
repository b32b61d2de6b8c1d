/*
 * Keeps the lists of microphones and cameras in step with what the engine reports, and holds the
 * one screen. Each update first removes entries whose device is gone, then adds new ones, and
 * tells the listener at most once. Entries stay the same objects from update to update, so their
 * settings and consumers survive. The entries get the registry itself and ask it for an update
 * once a capture may have revealed names.
 */
import { Camera } from './Camera';
import { Microphone } from './Microphone';
import { DEFAULT_DEVICE_ID } from './requestCapture';
import { Screen } from './Screen';

type Entry = Camera | Microphone;

export class DeviceRegistryListener {
  onDeviceRegistryChanged(): void {}
}

/** The machine's microphones and cameras. A list that is not empty starts with the default entry. */
export class DeviceRegistry {
  private readonly cameras: Camera[] = [];
  private readonly microphones: Microphone[] = [];
  /**
   * Null where the engine can't capture a screen, so callers have to check.
   */
  private readonly screen = 'getDisplayMedia' in navigator.mediaDevices ? new Screen() : null;
  private listener: DeviceRegistryListener | null = null;

  getCameras(): Camera[] {
    return this.cameras;
  }

  getMicrophones(): Microphone[] {
    return this.microphones;
  }

  getScreen(): Screen | null {
    return this.screen;
  }

  setListener(listener: DeviceRegistryListener | null): void {
    this.listener = listener;
  }

  /**
   * An arrow function in a field keeps `this` and is the same object each time, so adding it again
   * as a listener in update() has no effect.
   */
  readonly updateInBackground = (): void => {
    this.update().catch((error) => console.warn("VeskoSDK: The devices can't be listed:", error));
  };

  async update(): Promise<void> {
    // Only now, and once: already for this the engine starts a process.
    navigator.mediaDevices.addEventListener('devicechange', this.updateInBackground);
    const devices = await navigator.mediaDevices.enumerateDevices();
    const microphones = devices.filter(({ kind }) => kind === 'audioinput');
    const cameras = devices.filter(({ kind }) => kind === 'videoinput');

    const removed = removeMissing(this.microphones, microphones) + removeMissing(this.cameras, cameras);
    const addedMicrophones = this.addNew(this.microphones, microphones, Microphone, 'Default Microphone');
    const addedCameras = this.addNew(this.cameras, cameras, Camera, 'Default Camera');

    // A new device may be the system's new default; whoever acquires again follows it.
    if (addedMicrophones > 0) this.microphones[0]?.destroy();
    if (addedCameras > 0) this.cameras[0]?.destroy();
    if (removed + addedMicrophones + addedCameras > 0) this.listener?.onDeviceRegistryChanged();
  }

  /** Returns how many entries were added, the default one not counted. */
  private addNew<Kind extends Entry>(
    entries: Kind[],
    devices: MediaDeviceInfo[],
    Device: new (registry: DeviceRegistry, id: string, label: string) => Kind,
    defaultLabel: string,
  ): number {
    if (devices.length > 0 && entries.length === 0) entries.push(new Device(this, DEFAULT_DEVICE_ID, defaultLabel));
    const countBefore = entries.length;
    for (const { deviceId, label } of devices) {
      const isKnown = entries.some((entry) => entry.getId() === deviceId);
      // Devices without a label are skipped, as engines hide names until capture is permitted.
      // Into an empty list, three devices of which two have labels bring three entries, the
      // default included, and the result is 2.
      if (label && label !== DEFAULT_DEVICE_ID && !isKnown) entries.push(new Device(this, deviceId, label));
    }
    return entries.length - countBefore;
  }
}

function removeMissing(entries: Entry[], devices: MediaDeviceInfo[]): number {
  // The default entry, at index 0, stays as long as there is any device of its kind; the others
  // need their own id in the list.
  const missing = entries.filter(
    (entry, index) => !devices.some(({ deviceId }) => index === 0 || deviceId === entry.getId()),
  );
  // Backwards, so that the default entry goes last and a shrinking list still starts with it. Each
  // entry leaves the list before destroy(), whose listener may look at the list.
  for (const entry of missing.toReversed()) {
    entries.splice(entries.indexOf(entry), 1);
    entry.destroy();
  }
  return missing.length;
}
