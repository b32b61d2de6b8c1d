/*
 * Checks how a stream registers at its suppliers and what it computes from lists of statistics
 * reports. Fake suppliers answer at once with buffers around one shared fake track. For the
 * figures, a consumed stream is fed one list per simulated second, so the growth of a counter
 * between two lists is directly its rate per second.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AudioBuffer, VideoBuffer } from './buffers';
import type { StatsReport } from './counters';
import { MediaStream } from './MediaStream';

const track = { getSettings: () => ({ width: 160, height: 90 }) } as MediaStreamTrack;

// Only Date is faked and it starts at 0, which is why two lists end in a timestamp of 2000.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: 0 }));
afterEach(() => void vi.useRealTimers());

/**
 * Each registration delivers a new buffer object, so that registering again reaches the consumers
 * as a change.
 */
function supplier() {
  return {
    addAudioConsumer: (stream: MediaStream) => stream.onAudioBuffer(new AudioBuffer(track, false)),
    removeAudioConsumer: (stream: MediaStream) => stream.onAudioBuffer(null),
    addVideoConsumer: vi.fn((stream: MediaStream) => stream.onVideoBuffer(new VideoBuffer(track, false))),
    removeVideoConsumer: vi.fn((stream: MediaStream) => stream.onVideoBuffer(null)),
  };
}

/** A consumed stream that has had these reports, one list a second. */
function measured(label: string, ...seconds: StatsReport[][]): MediaStream {
  const stream = new MediaStream(label, supplier(), supplier());
  stream.addAudioConsumer({ onAudioBuffer() {} });
  stream.addVideoConsumer({ onVideoBuffer() {} });
  stream.resetStatistics();
  for (const reports of seconds) {
    vi.setSystemTime(Date.now() + 1000);
    stream.updateStatistics(reports);
  }
  return stream;
}

test('is registered at its supplier while it has consumers, and again when a limit changes', () => {
  const [camera, screen] = [supplier(), supplier()];
  const stream = new MediaStream('local', null, camera);
  const [first, second] = [{ onVideoBuffer: vi.fn() }, { onVideoBuffer: vi.fn() }];
  stream.setMaxVideoFrameRate(15);
  for (const consumer of [first, first, second]) stream.addVideoConsumer(consumer);
  expect(camera.addVideoConsumer).toHaveBeenCalledOnce();

  stream.setMaxVideoBitrate(480_000);
  stream.setMaxVideoBitrate(480_000);
  expect(() => stream.setMaxVideoBitrate(0)).toThrow("Can't change max video bitrate to `0`");
  // One call came from the first consumer and one from the new bitrate. The repeated value and the
  // refused 0 add none.
  expect(camera.addVideoConsumer).toHaveBeenCalledTimes(2);

  stream.setVideoSupplier(screen);
  stream.removeVideoConsumer(first);
  expect(screen.removeVideoConsumer).not.toHaveBeenCalled();
  stream.removeVideoConsumer(second);
  expect(screen.removeVideoConsumer).toHaveBeenCalledOnce();
  // In order: the buffer on joining, a new one after the bitrate change, null as the camera is
  // dropped, the screen's buffer, and null on removal.
  expect(second.onVideoBuffer.mock.calls.map(([buffer]) => buffer !== null)).toEqual([true, true, false, true, false]);
});

test('measures received sound by what was really played', () => {
  // The totals grow by the same amount each second: 125,000 bytes are 1,000,000 bits, or 976
  // kbit/s at 1024 bits each. 5 of 50 packets are lost, 2880 / 48,000 s is a delay of 60 ms, and
  // 48,000 samples less 4800 concealed leave 43,200.
  const inbound = (seconds: number, concealedSamples: number): StatsReport[] => [
    { type: 'candidate-pair', currentRoundTripTime: 0.0309 },
    {
      ...{ type: 'inbound-rtp', kind: 'audio', bytesReceived: 125_000 * seconds, audioLevel: 0.257 },
      ...{ packetsReceived: 45 * seconds, packetsLost: 5 * seconds, totalSamplesReceived: 48_000 * seconds },
      ...{ concealedSamples, jitterBufferDelay: 2880 * seconds, jitterBufferEmittedCount: 48_000 * seconds },
    },
  ];
  expect(String(measured('ben#primary', inbound(1, 0), inbound(2, 4800)).getAudioStatistics())).toBe(
    '{\n  timestamp: 2000,\n  rtt: 30ms,\n  bitrate: 976kbit/s,\n  delay: 60ms,\n  losses: 10%,\n  level: 25%,\n  rate: 43200sps\n}',
  );
});

test('measures a sent picture on the largest layer that still makes frames', () => {
  const layer = (ssrc: number, frameWidth: number, framesSent: number): StatsReport => ({
    ...{ type: 'outbound-rtp', kind: 'video', ssrc, framesSent, bytesSent: 1000 * framesSent },
    ...{ frameWidth, frameHeight: frameWidth / 2 },
  });
  const both = [layer(2, 640, 20), layer(1, 320, 30)];
  const smallOnly = [layer(2, 640, 20), layer(1, 320, 55)];
  // Size and rate come from the 640 layer alone, but the bitrate adds up both: (20 + 30) * 1000
  // bytes * 8 = 400,000.
  expect(measured('local', both).getVideoStatistics()).toMatchObject({ width: 640, rate: 20, bitrate: 400_000 });
  // The 640 layer stays at 20 frames in the second list, so the 320 one counts, with 55 - 30 = 25.
  expect(measured('local', both, smallOnly).getVideoStatistics()).toMatchObject({ width: 320, rate: 25 });
  // No layer has made a frame since the first list, so the width is the 160 of the track's own
  // settings.
  expect(measured('local', both, both).getVideoStatistics()).toMatchObject({ width: 160, rate: 0, rtt: 1, delay: 0 });
});

test('takes from the reports of older engines what the inbound ones lack', () => {
  const stream = measured('ben#primary', [
    { type: 'inbound-rtp', mediaType: 'audio', packetsReceived: 50 },
    { type: 'inbound-rtp', mediaType: 'video', packetsReceived: 90 },
    { type: 'track', kind: 'video', frameWidth: 320, frameHeight: 180, framesReceived: 30, framesDropped: 2 },
  ]);
  // Without sample counts the packets serve instead: 50 of them stand for 48,000 samples, 960
  // each.
  expect(stream.getAudioStatistics().getRate()).toBe(48_000);
  // The size comes from the track report, and the rate is 30 frames received less 2 dropped.
  expect(stream.getVideoStatistics()).toMatchObject({ width: 320, height: 180, rate: 28 });
});
