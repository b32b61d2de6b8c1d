import type { Counters, FlowCounters } from './counters';
import { AudioStatistics, type FlowFigures, VideoStatistics } from './statistics';

export function measureAudio(before: Counters, now: Counters): AudioStatistics {
  return new AudioStatistics({ ...measureFlow('audio', before, now), level: now.audioLevel });
}

export function measureVideo(before: Counters, now: Counters): VideoStatistics {
  return new VideoStatistics({ ...measureFlow('video', before, now), width: now.videoWidth, height: now.videoHeight });
}

function measureFlow(kind: 'audio' | 'video', before: Counters, now: Counters): FlowFigures {
  const seconds = (now.time - before.time) / 1000;
  // The engine's counters start again with every new source, which is no negative flow.
  const growth = (counter: keyof FlowCounters) => Math.max(now[kind][counter] - before[kind][counter], 0);
  return {
    rtt: now.roundTripTime || 1,
    bitrate: (8 * growth('bytes')) / seconds,
    delay: growth('delayMs') / growth('delayedCount'),
    losses: (100 * growth('packetsLost')) / (growth('packets') + growth('packetsLost')),
    rate: growth('units') / seconds,
  };
}
