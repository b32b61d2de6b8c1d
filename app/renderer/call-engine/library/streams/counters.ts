import type { StreamKind } from './kinds';

type Figure =
  | 'ssrc'
  | 'port'
  | 'currentRoundTripTime'
  | 'roundTripTime'
  | 'bytesSent'
  | 'bytesReceived'
  | 'responsesReceived'
  | 'packetsSent'
  | 'packetsReceived'
  | 'packetsLost'
  | 'totalPacketSendDelay'
  | 'jitterBufferDelay'
  | 'jitterBufferEmittedCount'
  | 'audioLevel'
  | 'totalSamplesDuration'
  | 'totalSamplesReceived'
  | 'concealedSamples'
  | 'frameWidth'
  | 'frameHeight'
  | 'framesSent'
  | 'framesEncoded'
  | 'framesReceived'
  | 'framesDecoded'
  | 'framesDropped';
type Word = 'id' | 'kind' | 'mediaType' | 'mid' | 'trackIdentifier' | 'protocol' | 'address' | 'ip';
type Reference = 'trackId' | 'localId' | 'selectedCandidatePairId' | 'localCandidateId' | 'remoteCandidateId';

/** A statistics report of a peer connection. Engines differ in which figures they give, and in which report. */
export interface StatsReport extends Partial<Record<Figure, number>>, Partial<Record<Word | Reference, string>> {
  type: string;
  selected?: boolean;
}

/** Totals of one kind, in the stream's own direction: sent by a local stream, received by any other. */
export interface FlowCounters {
  bytes: number;
  packets: number;
  packetsLost: number;
  /** Time spent waiting to be sent or played, and by how many packets, samples or frames. */
  delayMs: number;
  delayedCount: number;
  /** Samples or frames. */
  units: number;
}

export interface Counters extends Record<StreamKind, FlowCounters> {
  time: number;
  roundTripTime: number;
  audioLevel: number;
  videoWidth: number;
  videoHeight: number;
  framesSentBySsrc: Map<number, number>;
}

type Find = (type: string) => StatsReport[];

const SAMPLES_PER_MS = 48;
const NO_REPORT: StatsReport = { type: 'none' };

const times = (factor: number, value = 0) => Math.trunc(factor * value);
const last = (reports: StatsReport[]) => reports.at(-1) ?? NO_REPORT;

export function freshCounters(): Counters {
  const flow = () => ({ bytes: 0, packets: 0, packetsLost: 0, delayMs: 0, delayedCount: 0, units: 0 });
  return {
    time: Date.now(),
    roundTripTime: 0,
    audio: flow(),
    audioLevel: 0,
    video: flow(),
    videoWidth: 0,
    videoHeight: 0,
    framesSentBySsrc: new Map(),
  };
}

export function readCounters(
  reports: StatsReport[],
  before: Counters,
  isSending: boolean,
  videoTrack?: MediaStreamTrack,
): Counters {
  const now = freshCounters();
  const finder = (kind?: StreamKind): Find => {
    return (type) => reports.filter((report) => report.type === type && (report.kind ?? report.mediaType) === kind);
  };
  now.roundTripTime = times(1000, last(finder()('candidate-pair')).currentRoundTripTime);
  if (isSending) {
    readSentAudio(finder('audio'), before, now);
    readSentVideo(finder('video'), before, now);
  } else {
    readReceivedAudio(finder('audio'), before, now);
    readReceivedVideo(finder('video'), now);
  }
  if (videoTrack && now.videoWidth === 0 && now.videoHeight === 0) {
    const { width, height } = videoTrack.getSettings();
    setSize(now, { frameWidth: width, frameHeight: height });
  }
  return now;
}

function readSentAudio(find: Find, before: Counters, now: Counters): void {
  const outbound = last(find('outbound-rtp'));
  const source = last(find('media-source'));
  now.audio.bytes = outbound.bytesSent ?? 0;
  now.audio.packets = outbound.packetsSent ?? 0;
  readRemoteInbound(find('remote-inbound-rtp').slice(-1), now.audio, now);
  now.audioLevel = times(100, source.audioLevel);
  now.audio.units = times(1000 * SAMPLES_PER_MS, source.totalSamplesDuration) || estimateSamples(before, now);
}

function readSentVideo(find: Find, before: Counters, now: Counters): void {
  for (const layer of find('outbound-rtp')) {
    now.video.bytes += layer.bytesSent ?? 0;
    now.video.packets += layer.packetsSent ?? 0;
    now.video.delayMs += times(1000, layer.totalPacketSendDelay);
    if (layer.ssrc !== undefined) {
      readLayer(layer, layer.ssrc, before, now);
    } else {
      const track = last(find('track'));
      now.videoWidth = track.frameWidth || now.videoWidth;
      now.videoHeight = track.frameHeight || now.videoHeight;
      now.video.units = track.framesSent ?? now.video.units;
    }
  }
  now.video.delayedCount = now.video.packets;
  readRemoteInbound(find('remote-inbound-rtp'), now.video, now);
}

/** Size and rate are those of the largest layer that is producing frames. */
function readLayer(layer: StatsReport, ssrc: number, before: Counters, now: Counters): void {
  const frames = layer.framesSent || layer.framesEncoded || 0;
  const formerFrames = before.framesSentBySsrc.get(ssrc) ?? 0;
  now.framesSentBySsrc.set(ssrc, frames);
  const isLargest = (layer.frameWidth ?? 0) > now.videoWidth && (layer.frameHeight ?? 0) > now.videoHeight;
  if (frames <= formerFrames || !isLargest) return;
  setSize(now, layer);
  now.video.units = frames;
  before.video.units = formerFrames;
}

function readRemoteInbound(reports: StatsReport[], flow: FlowCounters, now: Counters): void {
  for (const { packetsLost = 0, roundTripTime } of reports) {
    flow.packetsLost += packetsLost;
    now.roundTripTime ||= times(1000, roundTripTime) || 1;
  }
}

function readReceivedAudio(find: Find, before: Counters, now: Counters): void {
  const sources = readInbound(find, now.audio);
  now.audioLevel = times(100, sources.find(({ audioLevel }) => audioLevel)?.audioLevel);
  const played = sources.find((report) => report.totalSamplesReceived && (report.concealedSamples ?? -1) >= 0);
  now.audio.units = played
    ? (played.totalSamplesReceived ?? 0) - (played.concealedSamples ?? 0)
    : estimateSamples(before, now);
}

function readReceivedVideo(find: Find, now: Counters): void {
  const [inbound, track] = readInbound(find, now.video);
  setSize(now, inbound.frameWidth && inbound.frameHeight ? inbound : track);
  const shown = ({ framesReceived = 0, framesDropped = 0 }: StatsReport) => framesReceived - framesDropped;
  now.video.units =
    inbound.framesReceived && inbound.framesDropped ? shown(inbound) : inbound.framesDecoded || shown(track);
}

/** Returns the two reports that may hold a figure: older engines keep some in the track's. */
function readInbound(find: Find, flow: FlowCounters): [inbound: StatsReport, track: StatsReport] {
  const inbound = last(find('inbound-rtp'));
  const track = last(find('track'));
  const buffered = inbound.jitterBufferDelay && inbound.jitterBufferEmittedCount ? inbound : track;
  flow.bytes = inbound.bytesReceived ?? 0;
  flow.packets = inbound.packetsReceived ?? 0;
  flow.packetsLost = inbound.packetsLost ?? 0;
  flow.delayMs = times(1000, buffered.jitterBufferDelay);
  flow.delayedCount = buffered.jitterBufferEmittedCount ?? 0;
  return [inbound, track];
}

/** For an engine that counts no samples: while packets move, sound is taken to flow at its full rate. */
function estimateSamples(before: Counters, now: Counters): number {
  return now.audio.packets > before.audio.packets ? before.audio.units + SAMPLES_PER_MS * (now.time - before.time) : 0;
}

function setSize(now: Counters, { frameWidth = 0, frameHeight = 0 }: Partial<StatsReport>): void {
  now.videoWidth = frameWidth;
  now.videoHeight = frameHeight;
}
