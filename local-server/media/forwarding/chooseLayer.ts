import type { Layer } from './Source';

export interface Limits {
  bitrate: number;
  area: number;
}

/** Measured against the liveliest layer, not the clock: a still screen pauses all of them. */
const SILENCE_MS = 1500;

/** The largest living layer within the viewer's limits, or else the smallest. */
export function chooseLayer(layers: Iterable<Layer>, limits: Limits): Layer | undefined {
  const all = [...layers].sort((a, b) => a.bitrate - b.bitrate);
  const newestAt = Math.max(...all.map(({ lastPacketAt }) => lastPacketAt));
  const living = all.filter(({ lastPacketAt }) => newestAt - lastPacketAt < SILENCE_MS);
  return living.findLast(({ bitrate, area }) => bitrate <= limits.bitrate && area <= limits.area) ?? living[0];
}
