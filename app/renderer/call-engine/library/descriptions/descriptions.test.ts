/*
 * Tests the rewriting of SDP, the choice of codecs and the limits on video layers with made-up
 * input. `description` builds an SDP text with a fixed order of sections, and `planWithCamera` a
 * plan whose only sender sits in section 3. The fixers run on these, and `linesOf` picks out the
 * section to look at.
 */
import { expect, test, vi } from 'vitest';
import { VideoBuffer } from '../streams/buffers';
import { MediaStream } from '../streams/MediaStream';
import { preferredAudioCodecs, preferredVideoCodecs } from './codecs';
import { fixLocalSdpBeforeSending } from './fixLocalSdpBeforeSending';
import { fixLocalSdpBeforeSetting } from './fixLocalSdpBeforeSetting';
import { fixRemoteSdp } from './fixRemoteSdp';
import { getSsrcs, type SectionPlan, type SendSection, splitSections } from './sections';
import { configureEncodings, type Encoding } from './videoLayers';

// What our engine and the local service say to each other is tried with real media. These are the other dialects.

const CAMERA_SECTION = 3;
const VIDEO_FORMATS = ['a=rtpmap:96 VP8/90000', 'a=rtpmap:98 VP9/90000', 'a=rtpmap:102 H264/90000'];

const trackOf = (kind: string) => ({ id: 'track', kind }) as MediaStreamTrack;
/**
 * Index 0 is the part before the first `m=` line, so a section's index is one higher than its mid.
 * Without `trimEnd` the final line break would add an empty line.
 */
const linesOf = (sdp: string, index: number) => splitSections(sdp)[index]?.trimEnd().split('\r\n') ?? [];

/** Every video section gets these lines. */
function description(formats: string, ...videoLines: string[]): string {
  const audio = (mid: number) => ['m=audio 9 RTP 111', `a=mid:${mid}`];
  const video = (mid: number) => [`m=video 9 RTP ${formats}`, `a=mid:${mid}`, ...videoLines];
  // By index: 1 is data, 2 and 4 are audio, 3, 5 and 6 are video. The tests expect 3 and 5 to be
  // treated as send slots and 6 as a section that receives.
  const lines = ['v=0', 'm=application 9 SCTP x', ...audio(1), ...video(2), ...audio(3), ...video(4), ...video(5)];
  return `${lines.join('\r\n')}\r\n`;
}

function planWithCamera(slot: Partial<SendSection> = {}, useVP9 = false): SectionPlan {
  const track = trackOf('video');
  const videoBuffer = new VideoBuffer(track, false, 640, 360, 1_000_000);
  // `slot` is spread last, so that a test can replace a default, for example the track by null.
  const camera = { label: 'me#primary', track, videoBuffer, hasEncodings: () => true, configure() {}, ...slot };
  return { useVP9, sent: new Map([[CAMERA_SECTION, camera]]), received: new Map() };
}

test('an offer without simulcast gets three groups of sources on its video send slots', () => {
  const offer = description('96', 'a=ssrc-group:FID 11 112', 'a=ssrc:11 cname:a', 'a=ssrc:112 cname:a');
  const fixed = fixLocalSdpBeforeSetting(offer, { useVP9: false });
  // The first two are the known 11 and 112. The others are made up by the fixer, so the test can
  // only check how they relate.
  const [, , second, secondRepair, third, thirdRepair] = getSsrcs(splitSections(fixed)[CAMERA_SECTION] ?? '');

  expect(linesOf(fixed, CAMERA_SECTION).filter((line) => line.includes('group'))).toEqual([
    'a=ssrc-group:FID 11 112',
    `a=ssrc-group:FID ${second} ${secondRepair}`,
    `a=ssrc-group:FID ${third} ${thirdRepair}`,
    `a=ssrc-group:SIM 11 ${second} ${third}`,
  ]);
  // Six different numbers: a new one may equal neither 11 or 112 nor another new one.
  expect(new Set([11, 112, second, secondRepair, third, thirdRepair]).size).toBe(6);
  expect(linesOf(fixed, 6).join()).not.toContain('SIM');
  // A second pass has to leave the text alone and must not add groups to those already there.
  expect(fixLocalSdpBeforeSetting(fixed, { useVP9: false })).toBe(fixed);
  expect(fixLocalSdpBeforeSetting(offer, { useVP9: true })).not.toContain('SIM');
});

test('error correction loses its own retransmission format, and no other does', () => {
  const kept = ['a=rtpmap:11 ulpfec/90000', 'a=rtpmap:120 rtx/90000', 'a=fmtp:120 apt=116'];
  // Format 12 repeats format 11, the error correction, and has to go. Format 120 repeats 116 and
  // has to stay: `apt=116` begins with `apt=11`, so comparing only the beginning would remove it
  // as well.
  const offer = description('11 120 12', ...kept, 'a=rtpmap:12 rtx/90000', 'a=fmtp:12 apt=11');
  expect(linesOf(fixLocalSdpBeforeSetting(offer, { useVP9: false }), 6)).toEqual([
    ...['m=video 9 RTP 11 120', 'a=mid:5', ...kept],
    'a=rtcp-fb:* rrtr',
  ]);
});

test('the service hears of three layers on every video send slot, in the form that the engine knows', () => {
  const local = description(
    '96',
    'a=msid:- own',
    'a=candidate:1 1 udp 1 10.0.0.2 9 typ host',
    'a=candidate:2 typ relay',
  );
  // The layers are announced even without a track. A `~` marks a layer as paused at first, so only
  // `h` counts as running. The host candidate is gone, and the relay one remains.
  expect(linesOf(fixLocalSdpBeforeSending(local, planWithCamera({ track: null })), CAMERA_SECTION).slice(1)).toEqual([
    ...['a=mid:2', 'a=msid:- 2', 'a=candidate:2 typ relay'],
    ...['a=rid:l send', 'a=rid:m send', 'a=rid:h send', 'a=simulcast:send ~l;~m;h'],
  ]);

  const configure = vi.fn();
  // With no encodings in the engine, the layers are told apart by SSRC and not by rid, and the
  // slot has to be configured once.
  const sent = fixLocalSdpBeforeSending(local, planWithCamera({ hasEncodings: () => false, configure }));
  const ssrcs = getSsrcs(splitSections(sent)[CAMERA_SECTION] ?? '');
  // Three layers with eight numbers each: the SIM group names the first of each, at 0, 8 and 16.
  expect(ssrcs).toHaveLength(24);
  expect(linesOf(sent, CAMERA_SECTION).at(-1)).toBe(`a=ssrc-group:SIM ${ssrcs[0]} ${ssrcs[8]} ${ssrcs[16]}`);
  expect(configure).toHaveBeenCalledOnce();
});

// Format 102 is H264 and 98 is VP9; the chosen one moves to the front and the others keep their
// order. The start bitrate gets an `fmtp` line of its own or joins the one that exists. In the
// third case, with `transport-cc`, no such line follows.
test.each([
  [false, [], 'm=video 9 RTP 102 96 98', 'a=fmtp:102 x-google-start-bitrate=1000'],
  [false, ['a=fmtp:102 mode=1'], 'm=video 9 RTP 102 96 98', 'a=fmtp:102 mode=1; x-google-start-bitrate=1000'],
  [false, ['a=rtcp-fb:102 transport-cc'], 'm=video 9 RTP 102 96 98', 'a=rtcp-fb:102 transport-cc'],
  [true, [], 'm=video 9 RTP 98 96 102', 'a=fmtp:98 x-google-start-bitrate=1000'],
])('an answer gets our codec first and a start bitrate (VP9: %s, with %j)', (useVP9, more, first, last) => {
  const answer = description('96 98 102', ...VIDEO_FORMATS, ...more);
  const lines = linesOf(fixRemoteSdp(answer, description('96'), planWithCamera({}, useVP9)), CAMERA_SECTION);
  expect([lines[0], lines.at(-1)]).toEqual([first, last]);
});

test('an answer keeps its layers only where we offered some, and no limit on what we receive', () => {
  const answer = description('96', 'b=TIAS:480000', 'a=rid:l recv', 'a=simulcast:recv l');
  // `slice(2)` takes off the `m=` and mid lines, so at most the three lines given to the answer
  // remain.
  const fixed = (local: string, index: number) =>
    linesOf(fixRemoteSdp(answer, local, planWithCamera()), index).slice(2);
  // The local offer has no simulcast here, so the rid and simulcast lines go and the bandwidth
  // limit stays. With simulcast offered, all three stay.
  expect(fixed(description('96'), 5)).toEqual(['b=TIAS:480000']);
  expect(fixed(description('96', 'a=simulcast:send l'), 5)).toHaveLength(3);
  expect(fixed(description('96'), 6)).not.toContain('b=TIAS:480000');
});

test('offers name one profile of each codec, and no telephone codecs', () => {
  const codecs = (...names: string[]) =>
    names.map((name) => ({ mimeType: name.split(' ')[0] ?? '', sdpFmtpLine: name.split(' ')[1], clockRate: 1 }));
  // The level is in capitals on purpose: the match has to ignore case.
  const h264 = 'video/H264 packetization-mode=1;profile-level-id=42E01F';
  const video = ['video/VP8', 'video/VP9 profile-id=0', h264, 'video/rtx'];
  const unwanted = ['video/VP9 profile-id=2', h264.replace('mode=1', 'mode=0'), 'video/AV1', 'video/AV1X'];
  // `video/rtx` has no profile to choose by and has to pass. Comparing whole lists also checks
  // that the order is kept.
  expect(preferredVideoCodecs(codecs(...unwanted, ...video))).toEqual(codecs(...video));
  // `audio/red` comes last in the input and has to move to the front, ahead of the codec that it
  // can repeat.
  expect(preferredAudioCodecs(codecs('audio/opus', 'audio/PCMU', 'audio/CN', 'audio/red'))).toEqual(
    codecs('audio/red', 'audio/opus'),
  );
});

// Each layer gets four times the bitrate of the one below: 1000 is split into 200 and 800, and
// 2100 into 100, 400 and 1600. A limit of 500 just fits the lower two, 100 + 400. A limit of 50
// fits none, yet the lowest is still sent. Half of 640 by 360 is exactly the area of 320 by 180,
// so that layer passes too. With VP9 one encoding carries the sum, and 499 is just too little for
// a second spatial layer.
test.each([
  { layers: 2, bitrate: 1000, sent: ['200 at 1/2', '800 at 1/1'] },
  { layers: 3, bitrate: 2100, maxBitrate: 500, sent: ['100 at 1/4', '400 at 1/2'] },
  { layers: 3, bitrate: 2100, maxBitrate: 50, sent: ['100 at 1/4'] },
  { layers: 3, bitrate: 2100, maxArea: 320 * 180, sent: ['100 at 1/4', '400 at 1/2'] },
  { layers: 3, bitrate: 2100, mode: 'L3T3_KEY', sent: ['2100 at 1/1'] },
  { layers: 3, bitrate: 2100, maxBitrate: 499, mode: 'L1T3', sent: ['499 at 1/4'] },
])('sends the layers that the limits allow: %j', ({ layers, bitrate, maxBitrate, maxArea, mode, sent }) => {
  const stream = new MediaStream('local', null, null);
  stream.setMaxVideoBitrate(maxBitrate ?? Infinity);
  stream.setMaxVideoFrameArea(maxArea ?? Infinity);
  // The values set beforehand have to be overwritten: the frame rate limit must be gone
  // afterwards, and the third encoding, active at the start, must be switched off where the limits
  // exclude it.
  const encodings: Encoding[] = mode ? [{ maxFramerate: 5 }] : [{ maxFramerate: 5 }, {}, { active: true }];
  const buffer = new VideoBuffer(trackOf('video'), false, 640, 360, bitrate, layers);
  configureEncodings(encodings, buffer, stream, Boolean(mode));

  const active = encodings.filter((encoding) => encoding.active);
  expect(active.map((layer) => `${layer.maxBitrate} at 1/${layer.scaleResolutionDownBy}`)).toEqual(sent);
  // Cases without a `mode` run without VP9 and expect L1T3, one spatial layer per encoding.
  expect([active[0]?.scalabilityMode, active[0]?.maxFramerate]).toEqual([mode ?? 'L1T3', undefined]);
});
