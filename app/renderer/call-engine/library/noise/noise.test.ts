/*
 * Measures the noise filter in two ways: offline, where rendered samples can be compared with the
 * input, and through a real Microphone whose stream is played. Most tests start with
 * filteringMicrophone, which switches suppression on before anything is captured. They then
 * compare the track that the stream hands out with the raw track: different tracks mean that the
 * filter is in the path, the same track means that sound goes on unfiltered. Loading is steered by
 * replacing AudioWorklet's addModule, so it can fail, hang or bring a broken processor.
 */
import { cdp } from '@vitest/browser/context';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { hearsSound, listenTo, PATIENTLY, play, waitWithoutLimit } from '../../testing/sights';
import { Microphone, VeskoSDK, VeskoSDKOptions } from '..';
import { PROCESSOR_NAME } from './processorName';

const RATE = 48_000;
const WARNING = "VeskoSDK: Noise suppression can't be enabled:";

/**
 * The DevTools session can force a garbage collection, which page script has no standard way to
 * do. The cast declares just the one method used here.
 */
const engine = () => cdp() as unknown as { send(method: string): Promise<unknown> };

// This restores spies but not stubbed globals, so a test that stubs one unstubs it itself.
afterEach(() => void vi.restoreAllMocks());

/**
 * Mean power in decibels, where a constant 1 gives 0. A constant 0.1 has a mean square of 0.01 and
 * gives -20; pure silence gives minus infinity.
 */
function loudnessDb(samples: Float32Array): number {
  return 10 * Math.log10(samples.reduce((sum, sample) => sum + sample ** 2, 0) / samples.length);
}

/**
 * `handedOut` is a function because the stream's track can change during a test; a value taken
 * here would be stale. Capture has not begun when this returns, so a test can still mute the
 * microphone or replace the loader.
 */
async function filteringMicrophone() {
  waitWithoutLimit();
  await VeskoSDK.initialize(new VeskoSDKOptions());
  const microphone = new Microphone(VeskoSDK.getDeviceRegistry(), 'default', '');
  microphone.setNoiseSuppression(true);
  onTestFinished(() => microphone.close());
  const stream = VeskoSDK.createMediaStream(microphone);
  return { microphone, element: play('audio', stream), handedOut: () => stream.audioBuffer?.getTrack() };
}

test('lowers white noise by over 30 dB, and leaves a voice on the other channel', async () => {
  const context = new OfflineAudioContext(2, 3 * RATE, RATE);
  // A node can be created by name only after the module that registers the name has loaded.
  await context.audioWorklet.addModule(Microphone.noiseSuppressionWorkletUrl);
  // A fixed seed makes the noise the same in each run, so the measured decibels don't vary with
  // chance.
  let seed = 1;
  const noise = Float32Array.from({ length: context.length }, () => {
    seed = (seed * 48271) % 2147483647;
    // The seed stays between 1 and 2147483646, so the quotient lies between 0 and 2 and the sample
    // between -0.1 and 0.1.
    return 0.1 * (seed / 2 ** 30 - 1);
  });
  const vowel = Float32Array.from({ length: context.length }, (_, index) => {
    // A tone of 140 Hz whose pitch swings three times a second. The swing adds at most 4 * 3 = 12
    // Hz either way, so it moves between 128 and 152 Hz, as a voice does and a steady hum does
    // not.
    const phase = (2 * Math.PI * 140 * index) / RATE + 4 * Math.sin((2 * Math.PI * 3 * index) / RATE);
    // Nine harmonics of that tone. Their weights sum to 5.2, so the peak can't pass 0.05 * 5.2 =
    // 0.26 and nothing clips.
    return [1, 0.7, 0.5, 0.8, 0.9, 0.4, 0.3, 0.4, 0.2].reduce(
      (sum, part, n) => sum + 0.05 * part * Math.sin((n + 1) * phase),
      0,
    );
  });
  const buffer = context.createBuffer(2, context.length, RATE);
  buffer.copyToChannel(noise, 0);
  buffer.copyToChannel(vowel, 1);
  const source = new AudioBufferSourceNode(context, { buffer });
  source.connect(new AudioWorkletNode(context, PROCESSOR_NAME)).connect(context.destination);
  source.start();

  const filtered = await context.startRendering();
  // Of the output's three seconds the first is left out, so the filter's start does not count. The
  // input is equally loud throughout and is measured whole.
  const change = (channel: number, input: Float32Array) =>
    loudnessDb(filtered.getChannelData(channel).subarray(RATE)) - loudnessDb(input);
  expect(change(0, noise)).toBeLessThan(-30);
  expect(Math.abs(change(1, vowel))).toBeLessThan(6);
  // The first 512 samples, four blocks of 128, must be silent. A channel that is silent to the end
  // fails too, as findIndex then gives -1.
  expect(filtered.getChannelData(1).findIndex((sample) => sample !== 0)).toBeGreaterThanOrEqual(512);
});

test('a filtered microphone that began muted is silent, and heard once it is not', async () => {
  const { microphone, element, handedOut } = await filteringMicrophone();
  // Muting comes before acquire, so the filtered track has to be born disabled and can't just
  // follow a later change.
  microphone.setMuted(true);
  await microphone.acquire();
  const track = handedOut();
  // Without this check the test would also pass with the filter left out.
  expect(track).not.toBe(microphone.audioTrack);
  expect([track?.enabled, microphone.audioTrack?.enabled]).toEqual([false, false]);

  microphone.setMuted(false);
  await hearsSound(element);
  microphone.release();
  // Releasing must end the filter's own output track too, not only the captured one.
  expect(track?.readyState).toBe('ended');
});

test('closed while the filter loads, a microphone captures and builds nothing', async () => {
  const { microphone, handedOut } = await filteringMicrophone();
  // Closes the microphone at the point where the module would load, then resolves as if loading
  // had worked. What acquire does next has to notice the closing.
  vi.spyOn(AudioWorklet.prototype, 'addModule').mockImplementation(async () => microphone.close());
  const capture = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  const built = vi.spyOn(AudioContext.prototype, 'createMediaStreamSource');
  const warn = vi.spyOn(console, 'warn');
  await expect(microphone.acquire()).rejects.toMatchObject({ name: 'AbortError' });
  expect([handedOut(), microphone.audioTrack]).toEqual([undefined, null]);
  for (const call of [capture, built, warn]) expect(call).not.toHaveBeenCalled();
});

test('the filter is loaded once, sleeps while nobody speaks, and is gone after the call', async () => {
  const { microphone, element } = await filteringMicrophone();
  const contexts: AudioContext[] = [];
  // Kept before the spy takes its place, so the spy can count calls and still load the real
  // module.
  const { addModule } = AudioWorklet.prototype;
  const load = vi.spyOn(AudioWorklet.prototype, 'addModule').mockImplementation(addModule);
  const Context = AudioContext;
  // Each context that the engine creates is recorded, so that its number and state can be checked
  // from outside.
  vi.stubGlobal(
    'AudioContext',
    class extends Context {
      constructor() {
        super();
        contexts.push(this);
      }
    },
  );
  onTestFinished(() => void vi.unstubAllGlobals());
  for (let mute = 0; mute < 5; mute++) {
    await microphone.acquire();
    microphone.release();
  }
  // Five rounds of acquire and release share one context and one load.
  expect([contexts.length, load.mock.calls.length]).toEqual([1, 1]);
  await expect.poll(() => contexts[0]?.state, PATIENTLY).toBe('suspended');

  // The stub is still in place here, so a second context would be recorded and the final check
  // would find two states instead of one.
  await microphone.acquire();
  vi.unstubAllGlobals();
  await hearsSound(element);
  microphone.close();
  await expect.poll(() => contexts.map(({ state }) => state), PATIENTLY).toEqual(['closed']);
});

test('a filter that has served is freed with all that hangs on it', async () => {
  // Weak references, as a plain list would itself keep the filters alive.
  const filters: WeakRef<object>[] = [];
  class Watched extends AudioWorkletNode {
    constructor(context: BaseAudioContext, name: string) {
      super(context, name);
      filters.push(new WeakRef(this));
    }
  }
  vi.stubGlobal('AudioWorkletNode', Watched);
  onTestFinished(() => void vi.unstubAllGlobals());
  const { microphone } = await filteringMicrophone();
  for (let count = 0; count < 4; count++) {
    await microphone.acquire();
    microphone.release();
  }
  // Without four recorded filters, a count of 0 below would prove nothing.
  expect(filters).toHaveLength(4);
  const countLeft = async () => {
    // Collects anew at each poll, since a filter may become unreachable only some time after
    // release.
    await engine().send('HeapProfiler.collectGarbage');
    return filters.filter((filter) => filter.deref()).length;
  };
  await expect.poll(countLeft, PATIENTLY).toBe(0);
});

test('goes on unfiltered when the filter does not load', async () => {
  const { microphone, handedOut } = await filteringMicrophone();
  vi.spyOn(AudioWorklet.prototype, 'addModule').mockRejectedValue(new Error('Not found'));
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  await microphone.acquire();
  expect(handedOut()).toBe(microphone.audioTrack);
  expect(warn).toHaveBeenCalledExactlyOnceWith(WARNING, new Error('Not found'));
});

test('waits a moment for the filter, then goes on unfiltered until it comes', async () => {
  const { microphone, handedOut } = await filteringMicrophone();
  const { addModule } = AudioWorklet.prototype;
  let letGo = () => {};
  // The promise's resolver is carried outside, so the test decides when loading may go on.
  const held = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  vi.spyOn(AudioWorklet.prototype, 'addModule').mockImplementation(async function (this: AudioWorklet, url) {
    await held;
    return addModule.call(this, url);
  });
  // The limit has already run out when it is handed over, so the wait ends at once.
  // mockReturnValue needs AbortSignal.timeout to be a mock by now; vi.mocked changes only its
  // type.
  const limit = vi.mocked(AbortSignal.timeout).mockReturnValue(AbortSignal.abort());
  for (let mute = 0; mute < 2; mute++) {
    microphone.release();
    await microphone.acquire();
    expect(handedOut()).toBe(microphone.audioTrack);
  }
  // The second acquire found the filter still loading and did not wait for it again.
  expect(limit).toHaveBeenCalledOnce();

  letGo();
  // The filtered track arrives without another acquire.
  await expect.poll(handedOut, PATIENTLY).not.toBe(microphone.audioTrack);
  expect(handedOut()?.readyState).toBe('live');
});

test('goes on unfiltered when the processor fails', async () => {
  const { microphone, handedOut } = await filteringMicrophone();
  // It registers under the expected name, so the node is created as usual and the failure comes
  // only when sound is processed.
  const failing = `registerProcessor('${PROCESSOR_NAME}', class extends AudioWorkletProcessor { process() { throw 0 } })`;
  const { addModule } = AudioWorklet.prototype;
  vi.spyOn(AudioWorklet.prototype, 'addModule').mockImplementation(function (this: AudioWorklet) {
    return addModule.call(this, `data:text/javascript,${encodeURIComponent(failing)}`);
  });
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  await microphone.acquire();

  // Polled, because the processor throws on the audio thread, possibly after acquire has returned.
  await expect.poll(() => warn.mock.calls[0]?.[0], PATIENTLY).toBe(WARNING);
  expect(handedOut()).toBe(microphone.audioTrack);
  // The right track is not enough; sound must really come through it.
  await expect.poll(listenTo(handedOut()), PATIENTLY).toBeGreaterThan(0.02);
});
