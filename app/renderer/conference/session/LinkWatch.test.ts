import { page } from '@vitest/browser/context';
import { expect, onTestFinished, test, vi } from 'vitest';
import { type Conference, ConferenceModel, ConferenceStateModel } from '../../call-engine';
import { stageEachTest } from '../../testing';
import { LinkWatch } from './LinkWatch';

const stage = stageEachTest();
const SECONDS = 1000;

function watch(typeUnion: number) {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const model = new ConferenceModel({ _id: 'call', typeUnion });
  const state = new ConferenceStateModel();
  const call = new AbortController();
  stage.onClose(() => {
    call.abort();
    model.destroy();
  });
  const sound = { bitrate: 32_000 };
  const stream = {
    ...{ audioBuffer: {} as object | null, getAudioStatistics: () => sound },
    ...{ videoBuffer: null, getVideoStatistics: () => ({ bitrate: 0 }) },
  };
  const others = [{ getMediaStream: () => stream }];
  const link = new LinkWatch({ model, state, signal: call.signal });
  link.start({ getParticipants: () => others } as unknown as Conference);
  const isConnecting = () => Boolean(state.get('isConnecting'));
  return { link, call, sound, stream, others, isConnecting };
}

test('a private call says within 5 seconds that nothing comes from the other one, and no longer than that', async () => {
  const { sound, stream, others, call, isConnecting } = watch(1);
  vi.advanceTimersByTime(10 * SECONDS);
  expect(isConnecting()).toBe(false);
  for (const [lose, regain] of [
    [() => Object.assign(sound, { bitrate: 0 }), () => Object.assign(sound, { bitrate: 32_000 })],
    [() => others.pop(), () => others.push({ getMediaStream: () => stream })],
  ] as const) {
    lose();
    vi.advanceTimersByTime(5 * SECONDS);
    expect(isConnecting()).toBe(true);
    regain();
    vi.advanceTimersByTime(SECONDS);
    expect(isConnecting()).toBe(false);
  }
  // The microphone is off, or on again and its sound still on the way.
  Object.assign(sound, { bitrate: 0 });
  for (const buffer of [null, {}]) {
    stream.audioBuffer = buffer;
    vi.advanceTimersByTime(10 * SECONDS);
    expect(isConnecting()).toBe(false);
  }
  others.pop();
  vi.advanceTimersByTime(5 * SECONDS);
  call.abort();
  expect(isConnecting()).toBe(false);
});

test('a group goes on without one of its members, and not without the service', async () => {
  const { link, others, isConnecting } = watch(3);
  others.pop();
  vi.advanceTimersByTime(10 * SECONDS);
  expect(isConnecting()).toBe(false);
  link.handleSilence(true);
  vi.useRealTimers();
  await expect.element(page.getByText('Connecting to the call')).toBeVisible();
  link.handleSilence(false);
  await expect.poll(() => page.getByText('Connecting to the call').query()).toBeNull();
});
