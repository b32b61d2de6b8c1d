/*
 * Answers each question about devices from a fresh enumeration, so a device that was plugged in or
 * pulled out shows at the next call. The `has` methods and the lists filter by kind, and the `get`
 * methods choose one device from such a list. Requests for permission are passed on with the
 * services that the constructor received. The two public flags are only held here: `Camera` and
 * `Microphone` read them at their first capture.
 */
import type { WebLogger } from '../../core/logging';
import type { PermissionSource } from '../../records/settings';
import type { DeviceRecord } from './DeviceRecord';
import { type CaptureKind, type PermissionRecord, requestPermissions } from './requestPermissions';

/** Tells which media devices there are, which of them to use, and whether they may be used. */
export class DeviceProvider implements PermissionSource {
  /**
   * While this is true, a camera's first capture announces the permission itself, because the
   * platform won't.
   */
  isCameraPermissionOnChangeEventNotSupported = false;
  isMicrophonePermissionOnChangeEventNotSupported = false;

  constructor(
    private readonly mediaDevices: MediaDevices,
    private readonly permissions: Permissions | null | undefined,
    private readonly log: WebLogger,
  ) {}

  requestPermissions(
    names: readonly CaptureKind[] = ['microphone', 'camera'],
  ): Promise<Record<CaptureKind, PermissionRecord>> {
    const { mediaDevices, permissions, log } = this;
    return requestPermissions(names, { mediaDevices, permissions, log });
  }

  async hasAudioInput(): Promise<boolean> {
    // Before permission is granted, browsers may list a device with an empty id and label; it
    // counts here as well.
    return (await this.audioInput()).length > 0;
  }

  async hasAudioOutput(): Promise<boolean> {
    return (await this.audioOutput()).length > 0;
  }

  async hasVideoInput(): Promise<boolean> {
    return (await this.videoInput()).length > 0;
  }

  audioInput(): Promise<DeviceRecord[]> {
    return this.list('audioinput');
  }

  audioOutput(): Promise<DeviceRecord[]> {
    return this.list('audiooutput');
  }

  videoInput(): Promise<DeviceRecord[]> {
    return this.list('videoinput');
  }

  getAudioInput(id?: string | null): Promise<DeviceRecord | null> {
    return this.choose('audioinput', id);
  }

  getVideoInput(id?: string | null): Promise<DeviceRecord | null> {
    return this.choose('videoinput', id);
  }

  getAudioOutput(id?: string | null): Promise<DeviceRecord | null> {
    return this.choose('audiooutput', id);
  }

  addListenerOnDeviceChange(handler: () => void): void {
    this.mediaDevices.addEventListener('devicechange', handler);
  }

  removeListenerOnDeviceChange(handler: () => void): void {
    // Needs the very function that was added; an equal but new closure removes nothing.
    this.mediaDevices.removeEventListener('devicechange', handler);
  }

  private async list(wanted: MediaDeviceKind): Promise<DeviceRecord[]> {
    const devices = await this.mediaDevices.enumerateDevices();
    // The properties are named one by one because a `MediaDeviceInfo` has them as getters on its
    // prototype, where a spread would miss them.
    return devices
      .filter(({ kind }) => kind === wanted)
      .map(({ deviceId, groupId, kind, label }) => ({ deviceId, groupId, kind, label }));
  }

  /** A device that is gone gives way to the system's default, or to any. Settings store the default as null. */
  private async choose(kind: MediaDeviceKind, id: string | null | undefined): Promise<DeviceRecord | null> {
    const wanted = id ?? 'default';
    const devices = await this.list(kind);
    // With 'gone' wanted among 'desk', 'default' and 'hall', the result is 'default'. Without a
    // default among them it is the last, 'hall'.
    const chosen =
      devices.find(({ deviceId }) => deviceId === wanted) ??
      devices.find(({ deviceId }) => deviceId === 'default' || deviceId === '') ??
      devices.at(-1);
    if (!chosen) this.log.debug(`Couldn't find ${kind} device ${wanted}`);
    // Null means that there is no device of this kind at all, since any device would have served.
    return chosen ?? null;
  }
}
