/*
 * Checks that a release switches a device off at once, whichever step of the acquisition is still
 * awaited, and that the step's late result changes nothing. `holdBack` stops one step, the test
 * releases and acquires again, and then lets the old step go on. `live` tells which captured
 * tracks are still running, while a consumer notes what it was handed. The makers below give the
 * plain and the filtered devices that the table combines with the steps.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { injector } from '../../core/injector';
import { type EffectRecord, EffectType } from '../../records/settings';
import { stageEachTest } from '../../testing';
import { EffectFactory } from '../effects';
import { VeskoSDK, VeskoSDKOptions } from '../library';
import { noteCaptures } from '../testing/noteCaptures';
import { waitWithoutLimit } from '../testing/sights';
import { Camera, Microphone } from '.';
import { VideoStream } from './VideoStream';

stageEachTest();

/**
 * An inline picture, so that the background loads without a network.
 */
const PICTURE = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="64" height="36"/>';
/**
 * An object with a method, so that `holdBack` can replace `get` like any method of the browser.
 */
const pictures = { get: async () => PICTURE };
let live: () => MediaStreamTrack[];

beforeEach(async () => {
  await VeskoSDK.initialize(new VeskoSDKOptions());
  const captures = noteCaptures();
  live = captures.live;
  onTestFinished(captures.stop);
});

// Some spies sit on shared prototypes, such as that of `Worker`, and would otherwise reach into
// the next test.
afterEach(() => void vi.restoreAllMocks());

function camera(effect: EffectRecord): Camera {
  waitWithoutLimit();
  return new Camera(injector.get('device.provider'), new EffectFactory(pictures), { effect });
}

const plain = () => camera({ type: EffectType.Noop });
const blurring = () => camera({ type: EffectType.Bokeh });
const beforePicture = () => camera({ type: EffectType.ChromaKey, background: 'mine', uploaded: true });
const microphone = () => new Microphone(injector.get('device.provider'), {});

function filteringMicrophone(): Microphone {
  const device = microphone();
  // Set before the acquisition, so that this one already has to go through the filter.
  device.setNoiseSuppression(true);
  return device;
}

/** The first call of the method waits until it is let go. */
function holdBack(target: object, method: string) {
  const release = new EventTarget();
  const released = new Promise((resolve) => release.addEventListener('now', resolve));
  const holder = target as Record<string, (...values: unknown[]) => unknown>;
  const original = holder[method];
  let late: Promise<unknown> | undefined;
  // Only the first call is held; the second acquisition gets the original method. A `function` is
  // needed here to pass on the caller's `this`.
  vi.spyOn(holder, method).mockImplementationOnce(function (this: unknown, ...values) {
    late = released.then(() => original?.apply(this, values));
    return late;
  });
  return {
    isReached: () => late !== undefined,
    async letGo() {
      release.dispatchEvent(new Event('now'));
      // The outcome of the late step is of no interest, only its effects. The timer then lets the
      // promise callbacks that follow it run before the test looks.
      await late?.catch(() => {});
      await new Promise((resolve) => setTimeout(resolve));
    },
  };
}

// The target is a function so that it is looked up when the test runs, not when the table is
// built.
test.each<[step: string, make: () => Camera | Microphone, target: () => object, method: string]>([
  ["a camera's capture", plain, () => navigator.mediaDevices, 'getUserMedia'],
  ["a microphone's capture", microphone, () => navigator.mediaDevices, 'getUserMedia'],
  ['the noise filter', filteringMicrophone, () => AudioWorklet.prototype, 'addModule'],
  ["a filtered microphone's capture", filteringMicrophone, () => navigator.mediaDevices, 'getUserMedia'],
  ["the background's picture", beforePicture, () => pictures, 'get'],
  ["a blurred camera's capture", blurring, () => navigator.mediaDevices, 'getUserMedia'],
  ["a blurred camera's own picture", blurring, () => VideoStream.prototype, 'init'],
  ["the background's model", blurring, () => Worker.prototype, 'postMessage'],
])('off is off at once while %s is awaited, and what comes late stays off', async (_step, make, target, method) => {
  const device = make();
  onTestFinished(() => device.close());
  let track: MediaStreamTrack | undefined;
  const take = (buffer: { getTrack(): MediaStreamTrack } | null) => {
    // A null buffer clears the track, so the variable holds what the consumer was told last.
    track = buffer?.getTrack();
  };
  if (device instanceof Camera) device.addVideoConsumer({ onVideoBuffer: take });
  else device.addAudioConsumer({ onAudioBuffer: take });
  // Counted beforehand, so that only canvases added by this test matter at the end.
  const canvases = document.querySelectorAll('canvas').length;
  const step = holdBack(target(), method);

  const acquisition = device.acquire();
  // Without this wait the release could come before the step that the row is about.
  await expect.poll(step.isReached).toBe(true);
  device.release();
  // Nothing is awaited after the release, so both the capture and the consumer must be off by the
  // time it returns.
  expect([live(), track]).toEqual([[], undefined]);
  await expect(acquisition).rejects.toMatchObject({ name: 'AbortError' });

  // Nobody waits for the former acquisition, and its late arrival changes nothing.
  await device.acquire();
  const inUse = live();
  // One track only: the second acquisition is complete although the first step is still held.
  expect(inUse).toHaveLength(1);
  await step.letGo();
  // What arrives late must neither stay on beside the current capture nor stop it.
  expect([live(), track?.readyState]).toEqual([inUse, 'live']);

  device.release();
  expect([live(), track]).toEqual([[], undefined]);
  // Polled because the canvases need not be gone at the moment of the release.
  await expect.poll(() => document.querySelectorAll('canvas').length).toBe(canvases);
});
