/*
 * Runs the effects through a `Camera`, from a fake device to the video element that shows the
 * result. `film` replaces `getUserMedia` by the stream of a canvas with a known scene; the tests
 * then judge the brightness along rows of the output, or how `acquire` fails. `captured` holds the
 * track of the latest `film` call, so it may be read only after that call.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { drawPicture } from '../../../../local-server/people/pictures';
import { injector } from '../../core/injector';
import { type EffectRecord, EffectType } from '../../records/settings';
import { stageEachTest } from '../../testing';
import { Camera } from '../devices';
import { VeskoSDK, VeskoSDKOptions } from '../library';
import { PATIENTLY, play, waitWithoutLimit } from '../testing/sights';
import { EffectFactory, EffectFailure } from '.';
import { TFLiteVirtualBackgroundModel } from './TFLiteVirtualBackground';

stageEachTest();

const WHITE =
  'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="64" height="36"><path fill="white" d="M0 0h64v36H0z"/></svg>';
const BLUR = { type: EffectType.Bokeh };

let captured: MediaStreamTrack;

beforeEach(() => {
  waitWithoutLimit();
  return VeskoSDK.initialize(new VeskoSDKOptions());
});
afterEach(() => void vi.restoreAllMocks());

/** A camera that films a sample person, swaying a little, before a wall with stripes. */
async function film(effect: EffectRecord): Promise<Camera> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 360 });
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  const person = new Image();
  person.src = `data:image/svg+xml,${encodeURIComponent(drawPicture('benjamin', 'user').replace(/<path [^>]*>/, ''))}`;
  await person.decode();
  const draw = () => {
    for (let x = 0; x < 640; x += 10) {
      // Stripes ten pixels wide: blue at 0, white at 10, blue again at 20. `look` sees them as 212
      // and 255, a spread of 43.
      context.fillStyle = x % 20 ? '#ffffff' : '#3b6fd4';
      context.fillRect(x, 0, 10, 360);
    }
    context.drawImage(person, 140 + 4 * Math.sin(Date.now() / 300), 0, 360, 360);
  };
  draw();
  // A canvas stream gives a new picture only after the canvas was painted, so the scene is drawn
  // again every 40 ms, about 25 times a second.
  const timer = setInterval(draw, 40);
  const stream = canvas.captureStream(30);
  captured = stream.getVideoTracks()[0] as MediaStreamTrack;
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValue(stream);

  const factory = new EffectFactory({ get: (id) => (id === 'mine' ? WHITE : undefined) });
  const camera = new Camera(injector.get('device.provider'), factory, { effect });
  onTestFinished(() => {
    clearInterval(timer);
    camera.destroy();
  });
  return camera;
}

/** The brightness along a row of the picture, from 0 to 255. */
function look(video: HTMLVideoElement, [x, y, width]: readonly [x: number, y: number, width: number]): number[] {
  const context = new OffscreenCanvas(640, 360).getContext('2d') as OffscreenCanvasRenderingContext2D;
  context.drawImage(video, 0, 0);
  const { data } = context.getImageData(x, y, width, 1);
  // The strongest of red, green and blue counts; the fourth byte, alpha, is left out.
  return Array.from({ length: width }, (_, index) => Math.max(...data.slice(index * 4, index * 4 + 3)));
}

const spread = (values: number[]) => Math.max(...values) - Math.min(...values);

/**
 * Columns 20 to 119 stay clear of the person, whose picture never starts further left than 136.
 */
const WALL = [20, 60, 100] as const;
const EYES = [270, 165, 100] as const;

test('blurs the stripes and not the person, from the first picture on, also without animation frames', async () => {
  // A minimised window gets none.
  vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(0);
  const camera = await film(BLUR);
  const video = play('video', VeskoSDK.createMediaStream(null, camera));
  const pictures: { wall: number; eyes: number }[] = [];
  let [startedAt, endedAt] = [0, 0];
  const note = (now: number) => {
    startedAt ||= now;
    endedAt = now;
    pictures.push({ wall: spread(look(video, WALL)), eyes: spread(look(video, EYES)) });
    video.requestVideoFrameCallback(note);
  };
  // Registered before the camera starts, so that the first picture is noted too. A registration
  // serves one frame only, hence the renewal inside `note`.
  video.requestVideoFrameCallback(note);
  await camera.acquire();
  await expect.poll(() => pictures.length, PATIENTLY).toBeGreaterThan(20);
  // Stripes without blur would spread by about 43.
  expect(Math.max(...pictures.map(({ wall }) => wall))).toBeLessThan(25);
  // On a busy machine the empty canvas, from before the first drawing, may come late enough to be seen.
  const drawn = pictures.slice(pictures.findIndex(({ eyes }) => eyes > 0));
  // If no picture shows the eyes, `findIndex` gives -1, the slice holds just the last picture with
  // its 0, and this check fails.
  expect(Math.min(...drawn.map(({ eyes }) => eyes))).toBeGreaterThan(70);
  // The camera's scene changes about 25 times a second; a much higher rate here would point to
  // frames drawn more than once.
  expect(pictures.length / ((endedAt - startedAt) / 1000)).toBeLessThan(33);
});

test('puts an uploaded picture behind the person, without a dark rim', async () => {
  const camera = await film({ type: EffectType.ChromaKey, background: 'mine', uploaded: true });
  // Counted after `film`, whose own canvas never enters the document, and before the effect adds
  // its layers.
  const canvases = document.querySelectorAll('canvas').length;
  const video = play('video', VeskoSDK.createMediaStream(null, camera));
  await camera.acquire();
  // A blue stripe still showing would read about 212.
  await expect.poll(() => Math.min(...look(video, WALL)), PATIENTLY).toBeGreaterThan(245);
  // A white shirt before a white picture.
  expect(Math.min(...look(video, [20, 340, 600]))).toBeGreaterThan(200);

  camera.release();
  await expect.poll(() => document.querySelectorAll('canvas').length).toBe(canvases);
  expect([captured.readyState, video.srcObject]).toEqual(['ended', null]);
});

test.each<[string, EffectRecord, string]>([
  ['of an unknown kind', { type: 'sepia' as EffectType }, 'sepia is not defined'],
  ['whose picture is broken', { type: EffectType.ChromaKey, background: 'gone', uploaded: true }, 'cannot be decoded'],
])('an effect %s fails before the camera is on', async (_kind, effect, text) => {
  const camera = await film(effect);
  const failure = await camera.acquire().catch((error) => error);
  expect(failure).toBeInstanceOf(EffectFailure);
  expect(failure.message).toContain(text);
  expect(navigator.mediaDevices.getUserMedia).not.toHaveBeenCalled();
});

test('a model that never comes keeps the camera off, and it says why', async () => {
  const camera = await film(BLUR);
  // The request to load never reaches the worker, so no answer comes and the model stays pending.
  vi.spyOn(Worker.prototype, 'postMessage').mockReturnValue();
  const passed = AbortSignal.abort(new DOMException('Too late', 'TimeoutError'));
  // This needs `AbortSignal.timeout` to be a mock already. The first limit asked for never ends,
  // the second has passed from the start.
  vi.mocked(AbortSignal.timeout).mockReturnValueOnce(new AbortController().signal).mockReturnValueOnce(passed);
  await expect(camera.acquire()).rejects.toMatchObject({ name: 'EffectFailure', cause: { name: 'TimeoutError' } });
  expect([captured.readyState, camera.acquiringPromise]).toEqual(['ended', null]);
});

test('without the model the camera goes off again, and can be tried anew', async () => {
  const camera = await film(BLUR);
  const consumer = { onVideoBuffer: vi.fn() };
  camera.addVideoConsumer(consumer);
  const { selfie_segmentation_landscape: address } = TFLiteVirtualBackgroundModel;
  // Registered before the address changes, so that it comes back even when the test fails.
  onTestFinished(() => void Object.assign(TFLiteVirtualBackgroundModel, { selfie_segmentation_landscape: address }));
  Object.assign(TFLiteVirtualBackgroundModel, { selfie_segmentation_landscape: '/no-model' });
  await expect(camera.acquire()).rejects.toThrow(/^An error occurred while trying to segment, TFLiteModule error$/);
  expect([captured.readyState, camera.acquiringPromise]).toEqual(['ended', null]);
  // One call with null and no other: no picture reached the consumer.
  expect(consumer.onVideoBuffer.mock.calls).toEqual([[null]]);
});

// The steps are functions because `captured` has no value yet when this table is built.
test.each<[string, () => void]>([
  ['is unplugged', () => captured.dispatchEvent(new Event('ended'))],
  [
    'loses its segmentation',
    () =>
      vi.spyOn(Worker.prototype, 'postMessage').mockImplementation(() => {
        // Thrown while `ask` builds its promise, this rejects the mask; `drawNextFrame` catches it
        // and calls `onFailure`.
        throw new Error('Out of memory');
      }),
  ],
])('a filtered camera that %s is released, and its user is told', async (_case, happen) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const camera = await film(BLUR);
  const onCameraReleasedForcibly = vi.fn();
  camera.setListener({ onCameraReleasedForcibly });
  await camera.acquire();
  happen();
  await expect.poll(() => onCameraReleasedForcibly.mock.calls, PATIENTLY).toEqual([[camera]]);
  // An event dispatched by hand leaves `readyState` alone, so 'ended' shows that the track was
  // really stopped.
  expect([captured.readyState, camera.videoTrack]).toEqual(['ended', null]);
});
