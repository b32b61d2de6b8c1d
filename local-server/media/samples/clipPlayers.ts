import { readFileSync } from 'node:fs';
import { metronome } from '../forwarding/metronome';
import { SOUND_FRAME_MS, SOUND_FRAME_SAMPLES } from '../forwarding/OpusCodec';
import { CLOCK_RATE, Layer, type Producer } from '../forwarding/Source';
import { cutVp8Frame } from '../forwarding/vp8';
import { clipAddress, unpackFrames } from './clipFile';

const clips = new Map<string, Buffer[]>();

function framesOf(name: string): Buffer[] {
  const frames = clips.get(name) ?? unpackFrames(readFileSync(clipAddress(name)));
  clips.set(name, frames);
  return frames;
}

/** Plays in a loop. Whoever needs a key frame rewinds it, while numbers and timestamps count on. */
export function pictureClip(name: string, framesPerSecond: number): Producer {
  const frames = framesOf(name);
  const periodMs = 1000 / framesPerSecond;
  return (source) => {
    let [position, pictureId, sequenceNumber] = [0, 0, 0];
    const layer = new Layer(0, () => {
      position = 0;
    });
    return metronome(periodMs, (count) => {
      const timestamp = Math.round(count * periodMs * CLOCK_RATE.video);
      const pieces = cutVp8Frame(frames[position++ % frames.length] as Buffer, pictureId++);
      for (const payload of pieces) {
        const marker = payload === pieces.at(-1);
        source.publish({ layer, sequenceNumber: sequenceNumber++, timestamp, marker, payload });
      }
    });
  };
}

/** Plays in a loop, beginning at a share of its length, so that not everybody speaks at once. */
export function soundClip(name: string, startShare: number): Producer {
  const frames = framesOf(name);
  return (source) => {
    const layer = new Layer();
    let position = Math.floor(startShare * frames.length);
    return metronome(SOUND_FRAME_MS, (count) => {
      const payload = frames[position % frames.length] as Buffer;
      const timestamp = count * SOUND_FRAME_SAMPLES;
      source.publish({ layer, sequenceNumber: position++, timestamp, marker: false, payload });
    });
  };
}
