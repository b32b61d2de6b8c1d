import OpusScript from 'opusscript';

export const SOUND_FRAME_MS = 20;
export const SOUND_FRAME_SAMPLES = 960;

type Scratch = Record<`${'in' | 'out'}PCM`, Uint16Array> & Record<`${'in' | 'out'}PCM${'Pointer' | 'Length'}`, number>;

/** Encodes or decodes one voice, in frames of 20 ms. */
export class OpusCodec {
  private readonly codec = new OpusScript(48000, 1, OpusScript.Application.AUDIO);

  constructor() {
    // The package puts its sample views at twice the address that it allocated, where other voices' states lie.
    const scratch = this.codec as unknown as Scratch;
    for (const view of ['inPCM', 'outPCM'] as const) {
      scratch[view] = new Uint16Array(scratch[view].buffer, scratch[`${view}Pointer`], scratch[`${view}Length`] / 2);
    }
  }

  encode(samples: Int16Array): Buffer {
    return this.codec.encode(Buffer.from(samples.buffer), SOUND_FRAME_SAMPLES);
  }

  /** Nothing for a packet that is broken or holds anything but one frame of 20 ms. */
  decode(packet: Buffer): Int16Array | undefined {
    if (!holdsOneFrame(packet[0] ?? 0)) return undefined;
    try {
      return new Int16Array(Uint8Array.from(this.codec.decode(packet)).buffer);
    } catch {
      return undefined;
    }
  }

  release(): void {
    this.codec.delete();
  }
}

/** Reads a packet's first byte (RFC 6716, 3.1): speech, hybrid and music modes each number their frame sizes. */
function holdsOneFrame(tableOfContents: number): boolean {
  const configuration = tableOfContents >> 3;
  const is20Ms = configuration < 12 ? configuration % 4 === 1 : configuration === 13 || configuration % 4 === 3;
  return is20Ms && (tableOfContents & 3) === 0;
}
