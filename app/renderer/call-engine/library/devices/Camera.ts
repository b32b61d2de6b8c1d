/*
 * Captures video from one camera and lets its facing, resolution and adaptivity change while it
 * runs. The settings are kept in fields, from which the constraints are built anew at each
 * capture, so they outlast an acquisition. A new facing needs a new acquisition, a new resolution
 * goes through constrain(), and a new adaptivity is just handed out to the consumers. The base
 * class drives capture() and then adopt().
 */
import { CameraFacing } from '../constants';
import { isRelease } from './CaptureDevice';
import { requestCapture } from './requestCapture';
import { VideoDevice } from './VideoDevice';

declare global {
  interface MediaTrackConstraintSet {
    resizeMode?: ConstrainDOMString;
  }
}

interface CameraRegistry {
  getCameras(): Camera[];
  updateInBackground(): void;
}

export class CameraListener {
  onCameraReleasedForcibly(_camera: Camera): void {}
}

export class Camera extends VideoDevice {
  protected readonly noun = 'camera';
  protected width = 640;
  protected height = 360;
  protected adaptivity = 2;
  protected facing = CameraFacing.USER;
  private listener: CameraListener | null = null;

  constructor(
    protected readonly deviceRegistry: CameraRegistry,
    protected id: string,
    protected label: string,
  ) {
    super();
  }

  getId(): string {
    return this.id;
  }

  getLabel(): string {
    return this.label;
  }

  setListener(listener: CameraListener | null): void {
    this.listener = listener;
  }

  setFacing(facing: CameraFacing): void {
    if (!Object.values(CameraFacing).includes(facing)) throw new Error(`Invalid facing value: ${facing}`);
    const formerFacing = this.facing;
    if (facing === formerFacing) return;
    this.facing = facing;
    // Without a track there is nothing to switch, and the new facing waits for the next
    // acquisition.
    if (!this.videoTrack) return;

    // Consumers keep the old buffer meanwhile, so that the others don't see the camera go off.
    this.videoTrack = null;
    // acquire() would return the old promise if this didn't clear it first.
    this.endAcquisition();
    this.acquire()
      .catch((error) => {
        // The camera was released in the meantime. Rethrowing skips the second attempt, and the
        // next handler then ends quietly.
        if (isRelease(error)) throw error;
        // One attempt with the former facing, so that a missing front or back camera doesn't cost
        // the user the picture.
        this.facing = formerFacing;
        return this.acquire();
      })
      .catch((error) => {
        if (isRelease(error)) return;
        console.warn("VeskoSDK: The camera can't be acquired again:", error);
        // Both attempts failed, and acquire() has already let the device go, so only the listener
        // remains to be told.
        this.tellOfForcedRelease();
      });
  }

  setResolution(width: number, height: number): void {
    // Written as a negation so that NaN is refused, too.
    if (!(width > 0 && height > 0)) throw new Error(`Can't change resolution to \`${width}x${height}\``);
    if (width === this.width && height === this.height) return;
    this.width = width;
    this.height = height;
    this.constrain();
  }

  setAdaptivity(adaptivity: number): void {
    if (![1, 2, 3].includes(adaptivity)) throw new Error(`Can't change adaptivity to \`${adaptivity}\``);
    if (adaptivity === this.adaptivity) return;
    this.adaptivity = adaptivity;
    if (this.videoTrack) this.videoConsumers.handOut();
  }

  getConstraints(): MediaStreamConstraints {
    // Facing and device are both wishes, not demands: a bare value counts as ideal, so another
    // camera may answer instead of an error.
    const video = { facingMode: this.facing, ...this.getPictureConstraints(), deviceId: { ideal: this.id } };
    return { audio: false, video };
  }

  protected getPictureConstraints(): MediaTrackConstraints {
    // The height is given only where the engine doesn't know aspectRatio. Elsewhere it follows
    // from the width and the ratio: 640 with 640 / 360 makes 360.
    return {
      resizeMode: 'crop-and-scale',
      width: this.width,
      ...(!navigator.mediaDevices.getSupportedConstraints().aspectRatio && { height: this.height }),
      frameRate: this.fps,
      advanced: [{ aspectRatio: this.width / this.height }],
    };
  }

  protected async capture(signal: AbortSignal, constraints = this.getConstraints()): Promise<MediaStream> {
    const captured = await requestCapture(constraints, { signal });
    // The engine names its devices only once capture has been granted.
    if (this.deviceRegistry.getCameras().length === 1) this.deviceRegistry.updateInBackground();
    return captured;
  }

  protected adopt(captured: MediaStream): void {
    this.keepVideoTrack(captured.getVideoTracks()[0]);
  }

  protected tellOfForcedRelease(): void {
    this.listener?.onCameraReleasedForcibly(this);
  }
}
