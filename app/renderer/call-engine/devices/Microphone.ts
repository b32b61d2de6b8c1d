import { Microphone as LibraryMicrophone, VeskoSDK } from '../library';
import { announcePermission } from './announcePermission';
import type { DeviceProvider } from './DeviceProvider';
import { completeChoice, type DeviceChoice } from './DeviceRecord';
import { SwitchOrder } from './SwitchOrder';

export class Microphone extends LibraryMicrophone {
  declare id: string;
  declare label: string;
  declare noiseSuppression: boolean;
  groupId = '';
  private isFirstAcquiring = true;
  private readonly order = new SwitchOrder({
    acquire: () => super.acquire(),
    release: () => super.release(),
    pending: () => (this.heldTrack ? null : this.acquiringPromise),
  });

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

  override acquire(): Promise<void> {
    return this.order.acquire();
  }

  override release(): Promise<void> {
    return this.order.release();
  }

  protected override async adopt(captured: MediaStream): Promise<void> {
    await super.adopt(captured);
    if (this.isFirstAcquiring && this.deviceProvider.isMicrophonePermissionOnChangeEventNotSupported) {
      announcePermission('microphone');
    }
    this.isFirstAcquiring = false;
  }
}
