/*
 * Captures a call's microphone through the library's class. `setDevice` stores the choice for a
 * later acquisition, and `adopt` announces the permission after the first capture where the
 * platform doesn't.
 */
import { Microphone as LibraryMicrophone, VeskoSDK } from '../library';
import { announcePermission } from './announcePermission';
import type { DeviceProvider } from './DeviceProvider';
import { completeChoice, type DeviceChoice } from './DeviceRecord';

export class Microphone extends LibraryMicrophone {
  declare id: string;
  declare label: string;
  /**
   * Declared without a field of its own, which could wipe the value that the library's constructor
   * has set.
   */
  declare noiseSuppression: boolean;
  groupId = '';
  private isFirstAcquiring = true;

  constructor(
    private readonly deviceProvider: DeviceProvider,
    choice: DeviceChoice,
  ) {
    super(VeskoSDK.getDeviceRegistry(), '', '');
    this.setDevice(choice);
  }

  /** Takes effect at the next acquisition. */
  setDevice(choice: DeviceChoice): void {
    const { deviceId, groupId, label } = completeChoice(choice, 'Default Microphone');
    Object.assign(this, { id: deviceId, groupId, label });
  }

  override release(): void {
    this.letGo();
  }

  protected override adopt(captured: MediaStream): void {
    super.adopt(captured);
    if (this.isFirstAcquiring && this.deviceProvider.isMicrophonePermissionOnChangeEventNotSupported) {
      announcePermission('microphone');
    }
    // Cleared on every platform, so a flag that is set after the first capture no longer causes an
    // announcement.
    this.isFirstAcquiring = false;
  }
}
