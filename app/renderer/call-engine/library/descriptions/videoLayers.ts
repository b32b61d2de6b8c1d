/*
 * Decides how many layers of a video are sent, and at which size and rate. With VP9 one encoding
 * holds them all through its scalability mode; otherwise each of three encodings is a layer. Both
 * ways count layers from a bitrate per unit and end in activate(). The encodings are changed in
 * place, and handing them to the sender is left to the caller.
 */
import type { VideoBuffer } from '../streams/buffers';
import type { MediaStream } from '../streams/MediaStream';

export type Encoding = RTCRtpEncodingParameters & { scalabilityMode?: string };

/** Each layer has four times the pixels of the one below, and gets four times its bits. */
const CUMULATIVE_UNITS = [1, 5, 21];
const RESOLUTION_DIVISORS = [4, 2, 1];

const unitsUpTo = (layer: number) => CUMULATIVE_UNITS[layer] ?? 1;

/** Sets a sender's encodings to the layers that the buffer intends and the stream's limits allow. */
export function configureEncodings(encodings: Encoding[], buffer: VideoBuffer, limits: MediaStream, useVP9: boolean) {
  if (useVP9) configureSpatialLayers(encodings, buffer, limits);
  else configureSimulcast(encodings, buffer, limits);
}

function configureSpatialLayers([encoding]: Encoding[], buffer: VideoBuffer, limits: MediaStream): void {
  if (!encoding) return;
  const maxBitrate = limits.getMaxVideoBitrate();
  const layers = countLayers(buffer, limits, buffer.getBitrate() / unitsUpTo(buffer.getAdaptivity() - 1));
  // If one of three layers doesn't fit, 2 ** (3 - 2) halves the picture and the mode becomes
  // L2T3_KEY.
  activate(encoding, limits, {
    scaleResolutionDownBy: buffer.getScale() * 2 ** (buffer.getAdaptivity() - layers),
    maxBitrate: Math.min(buffer.getBitrate(), maxBitrate),
    scalabilityMode: layers === 1 ? 'L1T3' : `L${layers}T3_KEY`,
  });
}

function configureSimulcast(encodings: Encoding[], buffer: VideoBuffer, limits: MediaStream): void {
  // All go off first, so layers beyond the count stay off, and so does everything unless there are
  // exactly three encodings.
  for (const encoding of encodings) Object.assign(encoding, { active: false, scaleResolutionDownBy: 1, maxBitrate: 0 });
  if (encodings.length !== CUMULATIVE_UNITS.length) return;

  const topLayer = buffer.getAdaptivity() - 1;
  // With 2,100,000 bits and adaptivity 3 a unit is 100,000, so the layers get 100,000, 400,000 and
  // 1,600,000.
  const unitBitrate = Math.trunc(buffer.getBitrate() / unitsUpTo(topLayer));
  for (const [layer, encoding] of encodings.slice(0, countLayers(buffer, limits, unitBitrate)).entries()) {
    activate(encoding, limits, {
      scaleResolutionDownBy: buffer.getScale() * 2 ** (topLayer - layer),
      maxBitrate: unitBitrate * 4 ** layer,
      scalabilityMode: 'L1T3',
    });
  }
}

/** The lowest layer is always sent. */
function countLayers(buffer: VideoBuffer, limits: MediaStream, unitBitrate: number): number {
  // Compares the sum up to this layer: at 100,000 a unit and a limit of 600,000, layer 1 needs
  // 500,000 and fits, layer 2 needs 2,100,000 and doesn't.
  const fits = (layer: number) =>
    unitBitrate * unitsUpTo(layer) <= limits.getMaxVideoBitrate() &&
    (buffer.getWidth() * buffer.getHeight()) / (RESOLUTION_DIVISORS[layer] ?? 1) ** 2 <= limits.getMaxVideoFrameArea();
  let layers = 1;
  while (layers < buffer.getAdaptivity() && fits(layers)) layers++;
  return layers;
}

function activate(encoding: Encoding, limits: MediaStream, settings: Encoding): void {
  Object.assign(encoding, settings, { active: true, maxFramerate: limits.getMaxVideoFrameRate() });
  // Infinity stands for no limit, but WebRTC accepts finite numbers only, so the key is left out.
  for (const limit of ['maxBitrate', 'maxFramerate'] as const) {
    if (!Number.isFinite(encoding[limit])) delete encoding[limit];
  }
}
