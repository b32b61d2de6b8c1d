/*
 * Runs a camera with the bokeh effect and counts the frames a video element presents from it.
 * `startBlur` must have finished before `countPictures`, because the two share the module's
 * `camera`.
 */
import { log } from '../../core/logging';
import { EffectType } from '../../records/settings';
import { Camera, VeskoSDK, VeskoSDKOptions } from '..';
import { DeviceProvider } from '../devices/DeviceProvider';
import { EffectFactory } from '../effects';

let camera: Camera;

/** The page's half of the blur's benchmark. */
export async function startBlur(): Promise<void> {
  await VeskoSDK.initialize(new VeskoSDKOptions());
  const provider = new DeviceProvider(navigator.mediaDevices, navigator.permissions, log);
  camera = new Camera(provider, new EffectFactory({ get: () => undefined }), { effect: { type: EffectType.Bokeh } });
  await camera.acquire();
}

/** How many pictures the camera gives within the time. */
export async function countPictures(durationMs: number): Promise<number> {
  const video = document.createElement('video');
  let count = 0;
  const note = () => {
    count++;
    // The callback fires once per request, so it has to ask again for each frame; without this the
    // count would stop at 1.
    video.requestVideoFrameCallback(note);
  };
  video.requestVideoFrameCallback(note);
  video.srcObject = new MediaStream(camera.videoTrack ? [camera.videoTrack] : []);
  await video.play();
  await new Promise((resolve) => setTimeout(resolve, durationMs));
  return count;
}
