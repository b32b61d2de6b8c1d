/*
 * Captures a call's camera, bare or drawn through an effect. `setDevice` stores the device and the
 * effect, and `capture` reads them: with `Noop` it leaves the work to the library, otherwise it
 * loads the effect, opens the camera and returns the stream that a `VideoStream` draws. `adopt`
 * announces the permission after the first capture, and `dropTracks` ends the `VideoStream` before
 * the library drops its tracks.
 */
import { log } from '../../core/logging';
import { type EffectRecord, EffectType } from '../../records/settings';
import { type AbstractEffect, type EffectFactory, EffectFailure } from '../effects';
import { holdUntil, Camera as LibraryCamera, orAbort, VeskoSDK } from '../library';
import { announcePermission } from './announcePermission';
import type { DeviceProvider } from './DeviceProvider';
import { completeChoice, type DeviceChoice } from './DeviceRecord';
import { VideoStream } from './VideoStream';

/** On a busy machine the first picture has taken nine seconds. */
const EFFECT_LIMIT_MS = 20_000;

interface CameraChoice extends DeviceChoice {
  effect?: EffectRecord;
}

/**
 * With an effect, nobody ever gets the bare picture: what can't be filtered is not captured, and the acquisition fails
 * with an `EffectFailure`.
 */
export class Camera extends LibraryCamera {
  /**
   * `declare` only narrows the type. A plain field could overwrite with undefined what the
   * library's constructor has set.
   */
  declare id: string;
  declare label: string;
  groupId = '';
  effect: EffectRecord = { type: EffectType.Noop };
  private videoStream: VideoStream | null = null;
  private isFirstAcquire = true;

  constructor(
    private readonly deviceProvider: DeviceProvider,
    private readonly effectFactory: EffectFactory,
    choice: CameraChoice,
  ) {
    super(VeskoSDK.getDeviceRegistry(), '', '');
    // Must follow `super`: the field initializers run as soon as that returns, and would reset
    // `groupId` and `effect` if these were set before.
    this.setDevice(choice);
  }

  /** Takes effect at the next acquisition. */
  setDevice({ effect = { type: EffectType.Noop }, ...choice }: CameraChoice): void {
    // A choice without an effect switches the former effect off, since the default applies at
    // every call.
    const { deviceId, groupId, label } = completeChoice(choice, 'Default Camera');
    Object.assign(this, { id: deviceId, groupId, label, effect });
  }

  override release(): void {
    this.letGo();
  }

  destroyVideoStream(): void {
    if (!this.videoStream) return;
    log.debug("Destroying the video stream and terminating the camera's background web worker");
    this.videoStream.destroy();
    this.videoStream = null;
  }

  override getConstraints(): MediaStreamConstraints {
    // Without an id the browser chooses. A bare id is only a preference to `getUserMedia`, so it
    // doesn't insist on that camera.
    const device = this.id === 'default' ? {} : { deviceId: this.id };
    return { audio: false, video: { facingMode: this.facing, ...this.getPictureConstraints(), ...device } };
  }

  protected override async capture(signal: AbortSignal, constraints = this.getConstraints()): Promise<MediaStream> {
    const { effect: choice } = this;
    if (choice.type === EffectType.Noop) return super.capture(signal, constraints);
    // The effect is loaded before the camera is opened, so a failure here leaves the camera off.
    const effect = await inTime(this.effectFactory.getEffect(choice)).catch((error) => {
      throw new EffectFailure(error);
    });
    // Loading knows nothing of the signal, so a release during it takes effect here, before the
    // device is opened.
    signal.throwIfAborted();
    const captured = holdUntil(signal, await super.capture(signal, constraints));
    const track = this.watch(captured.getVideoTracks()[0]);
    const filtered = await inTime(this.startEffect(captured, effect)).catch((error) => {
      // A live track means that the effect is to blame. If the camera itself has ended, its error
      // passes unchanged.
      throw track.readyState === 'live' ? new EffectFailure(error) : error;
    });
    // The canvas's track can outlive the camera's, and would then show a picture that stands
    // still.
    if (track.readyState === 'ended') throw new Error('The camera ended');
    return filtered;
  }

  protected override adopt(captured: MediaStream): void {
    super.adopt(captured);
    if (this.isFirstAcquire && this.deviceProvider.isCameraPermissionOnChangeEventNotSupported) {
      announcePermission('camera');
    }
    this.isFirstAcquire = false;
  }

  protected override dropTracks(): void {
    this.destroyVideoStream();
    super.dropTracks();
  }

  /** Resolves with the first picture. */
  private async startEffect(captured: MediaStream, effect: AbstractEffect): Promise<MediaStream> {
    const stream = new VideoStream(this.fps, captured);
    // Stored before the first await, so that `destroyVideoStream` can also end a start that is
    // still under way.
    this.videoStream = stream;
    stream.onFailure = (error) => {
      log.error("The camera's effect broke down", error);
      this.destroy();
    };
    await stream.init();
    await stream.withEffect(effect).render();
    return stream.getStream();
  }
}

/** A picture or a model may never come. */
const inTime = <Result>(step: Promise<Result>) => orAbort(step, AbortSignal.timeout(EFFECT_LIMIT_MS));
