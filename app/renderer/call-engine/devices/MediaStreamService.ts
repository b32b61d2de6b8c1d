/*
 * Opens microphones and cameras for previews without the library's device classes. Each method
 * turns the chosen devices into constraints for `requestCapture`; only `getMediaStream` also asks
 * for a size, a rate and a shape. The caller owns the stream and has to end it, through `close` or
 * by stopping its tracks.
 */
import { requestCapture } from '../library';
import type { DeviceRecord } from './DeviceRecord';

type Device = Pick<DeviceRecord, 'deviceId' | 'groupId'>;

export interface PreviewDevices {
  audio?: Device | null;
  video?: Device | null;
}

/** Captures for previews: plain streams of the engine, with the size that a call's camera has. */
export class MediaStreamService {
  readonly width = 640;
  readonly height = 360;
  readonly fps = 30;
  readonly bitrate = 1_000_000;
  readonly adaptivity = 2;
  readonly scale = 1;

  constructor(private readonly mediaDevices: MediaDevices) {}

  getAudioStream(device: Device): Promise<MediaStream> {
    return requestCapture({ video: false, audio: constraintsOf(device) }, { mediaDevices: this.mediaDevices });
  }

  getVideoStream(device: Device): Promise<MediaStream> {
    return requestCapture({ audio: false, video: constraintsOf(device) }, { mediaDevices: this.mediaDevices });
  }

  getMediaStream({ audio, video }: PreviewDevices): Promise<MediaStream> {
    // Where the ratio is supported, width and ratio give the height: 640 / (640 / 360) = 360.
    // Elsewhere the height is asked for directly.
    const hasAspectRatio = this.mediaDevices.getSupportedConstraints().aspectRatio;
    const picture = {
      resizeMode: 'crop-and-scale',
      width: this.width,
      ...(!hasAspectRatio && { height: this.height }),
      frameRate: this.fps,
      advanced: [{ aspectRatio: this.width / this.height }],
    };
    return requestCapture(
      {
        audio: audio ? constraintsOf(audio) : false,
        video: video ? { ...picture, ...constraintsOf(video) } : false,
      },
      { mediaDevices: this.mediaDevices },
    );
  }

  close(stream: MediaStream): void {
    for (const track of stream.getTracks()) track.stop();
  }
}

function constraintsOf({ deviceId, groupId }: Device): MediaTrackConstraints {
  // Bare values are preferences to `getUserMedia`, not demands, so another device may be opened
  // when this one is gone.
  return { deviceId, groupId };
}
