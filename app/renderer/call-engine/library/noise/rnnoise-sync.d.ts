/**
 * Types the RNNoise module as far as it is used: states and buffers are plain numbers, addresses
 * in its own memory.
 */
declare module '@jitsi/rnnoise-wasm/dist/rnnoise-sync.js' {
  export interface RNNoiseModule {
    HEAPF32: Float32Array;
    _malloc(bytes: number): number;
    _free(address: number): void;
    _rnnoise_create(): number;
    _rnnoise_process_frame(state: number, output: number, input: number): number;
    _rnnoise_destroy(state: number): void;
  }

  export default function createModule(): RNNoiseModule;
}
