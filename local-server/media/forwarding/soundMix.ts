/*
 * Mixes several sound sources into one Opus stream. At each beat the producer brings its voices in
 * line with what `heard` returns, takes at most one waiting packet from each, adds up the decoded
 * samples and publishes the encoded sum. A beat without any packets still publishes a frame, made
 * of zeros.
 */
import { metronome } from './metronome';
import { OpusCodec, SOUND_FRAME_MS, SOUND_FRAME_SAMPLES } from './OpusCodec';
import { Layer, type Producer, type Source } from './Source';

const MOST_WAITING_FRAMES = 10;
/** The codec's memory is fixed and holds about 150 of them. */
const MOST_VOICES = 32;

class Voice {
  private readonly codec = new OpusCodec();
  private readonly waiting: Buffer[] = [];
  private readonly stopListening: () => void;

  constructor(source: Source) {
    this.stopListening = source.listen(({ payload }) => {
      // An eleventh waiting packet pushes out the oldest, so a voice lags by ten frames at most.
      if (this.waiting.push(payload) > MOST_WAITING_FRAMES) this.waiting.shift();
    });
  }

  nextFrame(): Int16Array | undefined {
    const packet = this.waiting.shift();
    return packet && this.codec.decode(packet);
  }

  stop(): void {
    this.stopListening();
    this.codec.release();
  }
}

/** Adds up the sources that `heard` names at each moment. */
export function soundMix(heard: () => Source[]): Producer {
  return (mix) => {
    const layer = new Layer();
    const encoder = new OpusCodec();
    const voices = new Map<Source, Voice>();
    let sequenceNumber = 0;

    const follow = (sources: Source[]) => {
      for (const [source, voice] of voices) {
        if (sources.includes(source)) continue;
        voice.stop();
        voices.delete(source);
      }
      for (const source of sources) if (!voices.has(source)) voices.set(source, new Voice(source));
    };
    const stopBeat = metronome(SOUND_FRAME_MS, (count) => {
      follow(heard().slice(0, MOST_VOICES));
      const payload = encoder.encode(addUp([...voices.values()].flatMap((voice) => voice.nextFrame() ?? [])));
      // Follows the beat's number, so it jumps over beats left out after a stall, while sequence
      // numbers stay consecutive.
      const timestamp = count * SOUND_FRAME_SAMPLES;
      mix.publish({ layer, sequenceNumber: sequenceNumber++, timestamp, marker: false, payload });
    });

    return () => {
      stopBeat();
      // An empty list stops each remaining voice, which ends its listening and releases its codec.
      follow([]);
      encoder.release();
    };
  };
}

function addUp(frames: Int16Array[]): Int16Array {
  return Int16Array.from({ length: SOUND_FRAME_SAMPLES }, (_, index) => {
    const sum = frames.reduce((total, frame) => total + (frame[index] ?? 0), 0);
    // 30000 + 10000 becomes 32767 here; unclamped, the Int16Array would wrap it to -25536.
    return Math.max(-32768, Math.min(32767, sum));
  });
}
