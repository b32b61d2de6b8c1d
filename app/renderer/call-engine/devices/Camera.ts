import { log } from '../../core/logging';
import { type EffectRecord, EffectType } from '../../records/settings';
import type { EffectFactory } from '../effects';
import { Camera as LibraryCamera, VeskoSDK } from '../library';
import { announcePermission } from './announcePermission';
import type { DeviceProvider } from './DeviceProvider';
import { completeChoice, type DeviceChoice } from './DeviceRecord';
import { SwitchOrder } from './SwitchOrder';
import { VideoStream } from './VideoStream';

interface CameraChoice extends DeviceChoice {
  effect?: EffectRecord;
}

/** With an effect, nobody ever gets the bare picture: what can't be filtered is not captured. */
export class Camera extends LibraryCamera {
  declare id: string;
  declare label: string;
  groupId = '';
  effect: EffectRecord = { type: EffectType.Noop };
  private videoStream: VideoStream | null = null;
  private isFirstAcquire = true;
  private readonly order = new SwitchOrder({
    acquire: () => super.acquire(),
    release: () => super.release(),
    pending: () => (this.heldTrack ? null : this.acquiringPromise),
  });

  constructor(
    private readonly deviceProvider: DeviceProvider,
    private readonly effectFactory: EffectFactory,
    choice: CameraChoice,
  ) {
    super(VeskoSDK.getDeviceRegistry(), '', '');
    this.setDevice(choice);
  }

  /** Takes effect at the next acquisition. */
  setDevice({ effect = { type: EffectType.Noop }, ...choice }: CameraChoice): void {
    const { deviceId, groupId, label } = completeChoice(choice, 'Default Camera');
    Object.assign(this, { id: deviceId, groupId, label, effect });
  }

  override acquire(): Promise<void> {
    return this.order.acquire();
  }

  override release(): Promise<void> {
    return this.order.release();
  }

  destroyVideoStream(): void {
    if (!this.videoStream) return;
    log.debug("Destroying the video stream and terminating the camera's background web worker");
    this.videoStream.destroy();
    this.videoStream = null;
  }

  override getConstraints(): MediaStreamConstraints {
    const device = this.id === 'default' ? {} : { deviceId: this.id };
    return { audio: false, video: { facingMode: this.facing, ...this.getPictureConstraints(), ...device } };
  }

  protected override async capture(constraints = this.getConstraints()): Promise<MediaStream> {
    const isFiltered = this.effect.type !== EffectType.Noop;
    const effect = await this.effectFactory.getEffect(this.effect);
    const captured = await super.capture(constraints);
    if (!isFiltered) return captured;

    this.destroyVideoStream();
    const stream = new VideoStream(this.fps, captured);
    this.videoStream = stream;
    stream.onFailure = (error) => {
      log.error("The camera's effect broke down", error);
      this.destroy();
    };
    await stream.init();
    await stream.withEffect(effect).render();
    if (this.watch(captured.getVideoTracks()[0]).readyState === 'ended') throw new Error('The camera ended');
    return stream.getStream();
  }

  protected override async adopt(captured: MediaStream): Promise<void> {
    await super.adopt(captured);
    if (this.isFirstAcquire && this.deviceProvider.isCameraPermissionOnChangeEventNotSupported) {
      announcePermission('camera');
    }
    this.isFirstAcquire = false;
  }

  protected override dropTracks(): void {
    this.destroyVideoStream();
    super.dropTracks();
  }
}
