import type { RNNoiseModule } from '@jitsi/rnnoise-wasm/dist/rnnoise-sync.js';

export const RNNOISE_FRAME_SIZE = 480;

const SAMPLE_BYTES = Float32Array.BYTES_PER_ELEMENT;
/** The library works in the range of 16-bit samples, the engine between -1 and 1. */
const FULL_SCALE = 32768;

/** One channel's denoiser. Its ring of samples lies in the module's memory and is denoised in place. */
export class RNNoise {
  private readonly wasmBuffer: number;
  private readonly context: number;
  private ring: Float32Array = new Float32Array();

  constructor(
    private readonly wasm: RNNoiseModule,
    private readonly ringSize: number,
  ) {
    this.wasmBuffer = wasm._malloc(ringSize * SAMPLE_BYTES);
    if (!this.wasmBuffer) throw new Error("RNNoise can't allocate a buffer");
    this.context = wasm._rnnoise_create();
    this.getBuffer().fill(0);
  }

  getBuffer(): Float32Array {
    // A view is emptied when the module's memory grows.
    if (this.ring.length === 0) {
      const start = this.wasmBuffer / SAMPLE_BYTES;
      this.ring = this.wasm.HEAPF32.subarray(start, start + this.ringSize);
    }
    return this.ring;
  }

  denoise(offset: number): void {
    const address = this.wasmBuffer + offset * SAMPLE_BYTES;
    this.scale(offset, FULL_SCALE);
    this.wasm._rnnoise_process_frame(this.context, address, address);
    this.scale(offset, 1 / FULL_SCALE);
  }

  destroy(): void {
    this.wasm._free(this.wasmBuffer);
    this.wasm._rnnoise_destroy(this.context);
  }

  private scale(offset: number, factor: number): void {
    const ring = this.getBuffer();
    for (let index = offset; index < offset + RNNOISE_FRAME_SIZE; index++) ring[index] = (ring[index] ?? 0) * factor;
  }
}
