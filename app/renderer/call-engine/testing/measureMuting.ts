/*
 * Mutes and unmutes one microphone a hundred times and reports what is left open and how long each
 * step took. The capture notes and the context counter replace browser functions, so both must be
 * in place before the SDK and the microphone are made. Each round also times a bare capture, as
 * the measure for unmuting.
 */
import { type Figure, median } from '../../../shared/Figure';
import { log } from '../../core/logging';
import { Microphone, VeskoSDK, VeskoSDKOptions } from '..';
import { DeviceProvider } from '../devices/DeviceProvider';
import { noteCaptures } from './noteCaptures';

const MUTES = 100;

/** Counts the audio contexts, made from now on, that are not closed. */
function countContexts(): () => number {
  const contexts: AudioContext[] = [];
  // The `extends` clause is evaluated before the assignment, so the new class builds on the
  // browser's own and not on itself.
  window.AudioContext = class extends AudioContext {
    constructor(options?: AudioContextOptions) {
      super(options);
      contexts.push(this);
    }
  };
  return () => contexts.filter(({ state }) => state !== 'closed').length;
}

async function timeMs(work: () => unknown): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/** One call, with the noise filter on. */
export async function measureMuting(): Promise<Figure[]> {
  const { capture, live } = noteCaptures();
  const openContexts = countContexts();
  await VeskoSDK.initialize(new VeskoSDKOptions());
  const microphone = new Microphone(new DeviceProvider(navigator.mediaDevices, navigator.permissions, log), {});
  microphone.setNoiseSuppression(true);
  VeskoSDK.createMediaStream(microphone);
  const times = { capture: [] as number[], unmute: [] as number[], mute: [] as number[] };
  for (let mute = 0; mute < MUTES; mute++) {
    let bare: MediaStream | undefined;
    // Uses the unnoted `capture`, so these tracks don't appear in `live()`. They are stopped
    // before the microphone is acquired.
    times.capture.push(await timeMs(async () => (bare = await capture({ audio: true }))));
    for (const track of bare?.getTracks() ?? []) track.stop();
    times.unmute.push(await timeMs(() => microphone.acquire()));
    times.mute.push(await timeMs(() => microphone.release()));
  }
  // Read before the microphone is closed: this is the state of a call that is still on but muted.
  const [tracks, contexts] = [live().length, openContexts()];
  microphone.close();
  // Contexts close asynchronously, so this looks once per frame for up to 5 s. Whatever is still
  // open then goes into the figure; nothing is thrown.
  const deadline = performance.now() + 5000;
  while (openContexts() > 0 && performance.now() < deadline) await new Promise(requestAnimationFrame);

  const left = (name: string, value: number, against = 0) => ({ name, value, unit: 'left', against, limit: 1 });
  return [
    left(`Live tracks after ${MUTES} mutes`, tracks),
    left(`Open audio contexts after ${MUTES} mutes, against the one of the filter`, contexts, 1),
    left('Open audio contexts after the call', openContexts()),
    { name: 'Muting, against a frame', value: median(times.mute), unit: 'ms', against: 1000 / 60, limit: 1 },
    {
      name: 'Unmuting with the filter, against a bare capture',
      value: median(times.unmute),
      unit: 'ms',
      against: median(times.capture),
      limit: 1.5,
    },
  ];
}
