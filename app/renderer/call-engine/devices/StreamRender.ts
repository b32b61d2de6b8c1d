/*
 * Drives a preview from capture to drawing: `init` opens the devices and builds the stream,
 * `render` starts the picture, and `destroy` ends everything. `queue` chains the operations on
 * `lastOperation` and ties each to the `lifetime` that was current at its call.
 */
import type { AbstractEffect } from '../effects';
import { holdUntil, orAbort } from '../library';
import { AudioStream } from './AudioStream';
import type { MediaStreamService, PreviewDevices } from './MediaStreamService';
import { VideoStream } from './VideoStream';

interface PreviewOptions extends PreviewDevices {
  effect?: AbstractEffect | null;
}

/**
 * Shows one preview at a time. Its operations run in the order of the calls, also after one has failed; only `destroy`
 * waits for none, and ends those before it.
 */
export class StreamRender {
  private stream: VideoStream | AudioStream | null = null;
  private lastOperation: Promise<unknown> = Promise.resolve();
  /** Aborts at the next `destroy`. */
  private lifetime = new AbortController();

  constructor(private readonly mediaStreamService: MediaStreamService) {}

  init(options: PreviewOptions): Promise<void> {
    return this.queue(async (signal) => {
      // The former preview is dropped only after this, so it stays on when the new capture fails.
      const captured = holdUntil(signal, await this.mediaStreamService.getMediaStream(options));
      this.drop();
      try {
        // With both devices, the `VideoStream` carries the sound too.
        await (options.video ? this.startVideo(captured, options.effect) : this.startAudio(captured));
      } catch (error) {
        // After an abort, `destroy` has dropped this stream already, and `this.stream` may belong
        // to a newer `init`.
        if (!signal.aborted) this.drop();
        throw error;
      }
    });
  }

  render(): Promise<void> {
    // Thrown at once, not as a rejection, and judged at the call: a first `init` has to be awaited
    // before.
    if (!this.stream) throw new Error('Stream not present');
    // The stream may have gone by the time its turn comes.
    return this.queue(async () => this.stream?.render());
  }

  async destroy(): Promise<void> {
    this.lifetime.abort();
    this.lifetime = new AbortController();
    this.drop();
  }

  private async startVideo(captured: MediaStream, effect: PreviewOptions['effect']): Promise<void> {
    const stream = new VideoStream(this.mediaStreamService.fps, captured);
    this.stream = stream;
    await stream.init();
    // A plain picture needs an effect too, of type `Noop`. `init` catches this error and drops the
    // stream.
    if (!effect) throw new Error('Effect for VideoStream not present');
    stream.withEffect(effect);
  }

  private async startAudio(captured: MediaStream): Promise<void> {
    this.stream = new AudioStream(captured);
    await this.stream.init();
  }

  private queue(operation: (signal: AbortSignal) => Promise<void>): Promise<void> {
    // Taken at the call, not at its turn, so whatever was queued before a `destroy` is refused
    // afterwards.
    const { signal } = this.lifetime;
    const done = this.lastOperation.then(() => {
      signal.throwIfAborted();
      return orAbort(operation(signal), signal);
    });
    // Only the chain forgets the failure; the caller still gets it through `done`.
    this.lastOperation = done.catch(() => {});
    return done;
  }

  private drop(): void {
    this.stream?.destroy();
    this.stream = null;
  }
}
