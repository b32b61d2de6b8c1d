/*
 * Puts a make-believe device provider into the injector and returns the object behind it. The
 * provider reads that object at each call, so a caller can replace a list or the permissions and
 * then announce the change to the subscribed listeners.
 */
import { injector } from '../../core/injector';

export const device = (kind: string, deviceId: string) => ({
  kind,
  deviceId,
  groupId: '',
  label: `${kind} ${deviceId}`,
});

/** Binds devices that can be unplugged, and permissions that can be taken. */
export function plugInDevices() {
  const listed = {
    camera: [device('Camera', 'default'), device('Camera', 'desk')],
    microphone: [device('Microphone', 'default'), device('Microphone', 'headset')],
    speaker: [device('Speaker', 'default')],
  };
  const listeners = new Set<() => void>();
  // A missing id means 'default'. An unknown one falls back to the last device, so 'gone' among
  // the cameras gives 'desk'. An empty list gives null.
  const choose = async (devices: ReturnType<typeof device>[], id = 'default') =>
    devices.find(({ deviceId }) => deviceId === id) ?? devices.at(-1) ?? null;
  const devices = {
    ...listed,
    permissions: { camera: { state: 'granted' }, microphone: { state: 'granted' } } as object | undefined,
    listeners,
    announceChange() {
      for (const listener of listeners) listener();
    },
  };
  injector.set('device.provider', {
    // Setting permissions to undefined makes the request fail, which exercises the caller's error
    // path.
    requestPermissions: async () => devices.permissions ?? Promise.reject(new Error('no permissions')),
    videoInput: async () => devices.camera,
    audioInput: async () => devices.microphone,
    audioOutput: async () => devices.speaker,
    getVideoInput: (id?: string) => choose(devices.camera, id),
    getAudioInput: (id?: string) => choose(devices.microphone, id),
    getAudioOutput: (id?: string) => choose(devices.speaker, id),
    hasVideoInput: async () => true,
    hasAudioInput: async () => true,
    hasAudioOutput: async () => true,
    // The set compares functions by identity: adding one twice calls it once, and removing needs
    // the same reference.
    addListenerOnDeviceChange: (listener: () => void) => listeners.add(listener),
    removeListenerOnDeviceChange: (listener: () => void) => listeners.delete(listener),
  } as never);
  return devices;
}
