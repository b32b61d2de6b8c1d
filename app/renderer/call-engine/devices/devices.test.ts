/*
 * Tests the choice, the switching and the permissions of devices, and the preview, largely against
 * the browser's own media devices. Where the outcome depends on which devices exist or what the
 * platform can do, `plugIn` or a handmade set of services takes their place. Tables of cases cover
 * the rules of choosing and naming. Devices and previews that a test opens are registered for
 * cleanup, so that a failed test doesn't leave a camera on for the next one.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { APP_EVENTS, channel } from '../../core/bus';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { EffectType } from '../../records/settings';
import { stageEachTest } from '../../testing';
import { EffectFactory } from '../effects';
import { VeskoSDK, VeskoSDKOptions } from '../library';
import { Camera, type DeviceChoice, Microphone } from '.';
import { DeviceProvider } from './DeviceProvider';
import { requestPermissions } from './requestPermissions';

stageEachTest();

/**
 * The source of pictures has none to give, which is enough because these tests use no effect but
 * `Noop`.
 */
const effects = new EffectFactory({ get: () => undefined });

// The promise is returned so that no test starts before the library is ready.
beforeEach(() => VeskoSDK.initialize(new VeskoSDKOptions()));

/**
 * Registers the cleanup with the running test, also for the case that it fails, so it can be
 * called only inside a test.
 */
function used<Device extends { destroy(): void }>(device: Device): Device {
  onTestFinished(() => device.destroy());
  return device;
}

/**
 * Builds a provider that can do nothing but list. The order of the arguments is kept, which
 * matters to the rule that the last device is chosen, and each device is labelled with its id.
 */
function plugIn(...devices: [kind: MediaDeviceKind, deviceId: string][]): DeviceProvider {
  const listed = devices.map(([kind, deviceId]) => ({ kind, deviceId, label: deviceId, groupId: '' }));
  return new DeviceProvider({ enumerateDevices: async () => listed } as unknown as MediaDevices, null, log);
}

test('the chosen camera is the one that is opened, in a call and in a preview', async () => {
  const provider = injector.get('device.provider');
  const [first, second] = await provider.videoInput();
  if (!first || !second) throw new Error('Two cameras are needed');
  const camera = used(new Camera(provider, effects, second));
  await camera.acquire();
  expect(camera.videoTrack?.getSettings()).toMatchObject({ deviceId: second.deviceId, width: 640, height: 360 });

  camera.setDevice(first);
  // A new choice is read only at an acquisition, so the camera has to go off and on again.
  camera.release();
  await camera.acquire();
  expect(camera.videoTrack?.getSettings().deviceId).toBe(first.deviceId);

  const service = injector.get('media.stream.service');
  // The two methods build their constraints differently, one with a size and one without, and both
  // have to respect the id.
  const previews = [await service.getMediaStream({ video: second }), await service.getVideoStream(second)];
  expect(previews.map((stream) => stream.getVideoTracks()[0]?.getSettings().deviceId)).toEqual([
    second.deviceId,
    second.deviceId,
  ]);
  for (const stream of previews) service.close(stream);
});

test.each<[string, ('acquire' | 'release')[], 'on' | 'off']>([
  ['on', ['acquire'], 'on'],
  ['on, off', ['acquire', 'release'], 'off'],
  ['on, off, on', ['acquire', 'release', 'acquire'], 'on'],
  ['on, off, on, off', ['acquire', 'release', 'acquire', 'release'], 'off'],
])('the last of quick clicks decides: %s', async (_clicks, calls, state) => {
  const provider = injector.get('device.provider');
  for (const device of [new Camera(provider, effects, {}), new Microphone(provider, {})]) {
    used(device);
    // Collects what the consumer is handed; null tells it that the picture is off.
    const handed: unknown[] = [];
    const consumer = { onVideoBuffer: (buffer: unknown) => handed.push(buffer), onAudioBuffer: () => {} };
    if (device instanceof Camera) device.addVideoConsumer(consumer);
    // `map` makes all the calls in one go, before any of them settles, as quick clicks would. An
    // acquisition that a release cuts short rejects, which is no failure here.
    await Promise.allSettled(calls.map((call) => device[call]()));
    const track = device instanceof Camera ? device.videoTrack : device.audioTrack;
    // Off means that there is no track at all: one that is left behind as 'ended' fails the test
    // too.
    expect(track?.readyState ?? 'off').toBe(state === 'on' ? 'live' : 'off');
    // When off, the last thing handed over has to be null. A consumer that was told nothing fails
    // here, since undefined is not null.
    if (device instanceof Camera) expect(handed.at(-1) !== null).toBe(state === 'on');
  }
});

test('a capture that was refused fails, and the next one may succeed', async () => {
  const camera = used(new Camera(injector.get('device.provider'), effects, {}));
  const refusal = new DOMException('Denied', 'NotAllowedError');
  // Only the first request is refused; the second reaches the real method.
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValueOnce(refusal);
  // The same error object has to arrive, so that a caller can still tell a refusal by its name.
  await expect(camera.acquire()).rejects.toBe(refusal);
  await camera.acquire();
  expect(camera.videoTrack?.readyState).toBe('live');
});

test('where the platform tells of no changes, the first capture announces the permission, once', async () => {
  const provider = injector.get('device.provider');
  await expect.poll(() => provider.isCameraPermissionOnChangeEventNotSupported).toBe(false);
  // Only the camera's flag is set. Both events share one listener, so an announcement by the
  // microphone would show up as a second call.
  provider.isCameraPermissionOnChangeEventNotSupported = true;
  const changed = vi.fn();
  channel('app-channel').on(APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED, changed);
  channel('app-channel').on(APP_EVENTS.APP_MEDIA_PERMISSION_MICROPHONE_CHANGED, changed);
  const [camera, microphone] = [used(new Camera(provider, effects, {})), used(new Microphone(provider, {}))];
  // The second round captures again and must add no announcement.
  for (let round = 0; round < 2; round++) {
    await Promise.all([camera.acquire(), microphone.acquire()]);
    for (const device of [camera, microphone]) device.release();
  }
  expect(changed.mock.calls).toEqual([['granted']]);
});

// Each row gives the rule, the id that is asked for, the devices in their listed order and the id
// expected. The 'videoinput' default in the fourth row shows that devices of another kind don't
// count.
test.each<[string, string | undefined, [MediaDeviceKind, string][], string | undefined]>([
  [
    'the one with the id',
    'desk',
    [
      ['audioinput', 'default'],
      ['audioinput', 'desk'],
    ],
    'desk',
  ],
  [
    'else the default',
    'gone',
    [
      ['audioinput', 'desk'],
      ['audioinput', 'default'],
      ['audioinput', 'hall'],
    ],
    'default',
  ],
  [
    'else one without an id',
    'gone',
    [
      ['audioinput', 'desk'],
      ['audioinput', ''],
    ],
    '',
  ],
  [
    'else the last',
    undefined,
    [
      ['audioinput', 'desk'],
      ['audioinput', 'hall'],
      ['videoinput', 'default'],
    ],
    'hall',
  ],
  ['else none', 'desk', [['audiooutput', 'desk']], undefined],
])('chooses a microphone: %s', async (_rule, id, devices, chosen) => {
  // The provider answers null when there is no device, which `?.` turns into the undefined of the
  // last row.
  expect((await plugIn(...devices).getAudioInput(id))?.deviceId).toBe(chosen);
});

// Without an id the device gets the default name, but a label that was given wins over it, even
// for the id 'default'.
test.each<[DeviceChoice, string, string]>([
  [{}, 'default', 'Default Microphone'],
  [{ deviceId: 'default', label: 'Headset' }, 'default', 'Headset'],
  [{ deviceId: 'desk', label: 'Desk' }, 'desk', 'Desk'],
])('names a microphone after the choice %o', (choice, id, label) => {
  const microphone = new Microphone(injector.get('device.provider'), choice);
  expect([microphone.getId(), microphone.getLabel()]).toEqual([id, label]);
});

// The last column counts captures: none where the query answers, two where the query fails for
// both kinds, and one where there is no service to ask.
test.each([
  ['can be asked', { query: async () => ({ state: 'prompt', onchange: null }) }, 'prompt', 0],
  ['fails when asked', { query: () => Promise.reject(new TypeError('camera?')) }, 'granted', 2],
  ['cannot be asked', undefined, 'granted', 1],
])('learns the permissions where the platform %s', async (_case, permissions, state, captures) => {
  const getUserMedia = vi.fn(async () => new MediaStream());
  // Holds only what the request needs; `never` gets the incomplete services past the type check.
  const services = { mediaDevices: { getUserMedia }, permissions, log: { debug: () => {}, error: () => {} } };
  const records = await requestPermissions(['microphone', 'camera'], services as never);
  expect([records.microphone.state, records.camera.state]).toEqual([state, state]);
  expect(getUserMedia).toHaveBeenCalledTimes(captures);
});

test('a preview goes off when it fails, and the next one works', async () => {
  const [camera] = await injector.get('device.provider').videoInput();
  const previews = injector.get('media.stream.render');
  onTestFinished(() => previews.destroy());
  const capture = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  // Wrapped in a function because `render` throws at once instead of rejecting.
  expect(() => previews.render()).toThrow('Stream not present');
  await expect(previews.init({ video: camera })).rejects.toThrow('Effect for VideoStream not present');
  // The failed preview keeps no stream, so the captured one is taken from the spy, whose result is
  // the promise that the browser gave.
  const captured: MediaStream = await capture.mock.results[0]?.value;
  expect(captured.getTracks().map(({ readyState }) => readyState)).toEqual(['ended']);

  const effect = await effects.getEffect({ type: EffectType.Noop });
  // Follows the failure without a `destroy` between, which shows that a failed operation doesn't
  // block the queue.
  await previews.init({ video: camera, effect });
  await previews.render();
  const shown = vi.spyOn(CanvasRenderingContext2D.prototype, 'drawImage');
  // More than three drawings show that the preview keeps running after its first picture.
  await expect.poll(() => shown.mock.calls.length).toBeGreaterThan(3);
});
