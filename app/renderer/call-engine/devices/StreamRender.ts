import type { AbstractEffect } from '../effects';
import { AudioStream } from './AudioStream';
import type { MediaStreamService, PreviewDevices } from './MediaStreamService';
import { VideoStream } from './VideoStream';

export interface PreviewOptions extends PreviewDevices {
  effect?: AbstractEffect | null;
}

/** Shows one preview at a time. Its operations run in the order of the calls, also after one has failed. */
export class StreamRender {
  private stream: VideoStream | AudioStream | null = null;
  private lastOperation: Promise<unknown> = Promise.resolve();

  constructor(private readonly mediaStreamService: MediaStreamService) {}

  init(options: PreviewOptions): Promise<void> {
    return this.queue(async () => {
      const captured = await this.mediaStreamService.getMediaStream(options);
      this.drop();
      if (!options.video) {
        this.stream = await new AudioStream(captured).init();
        return;
      }
      const stream = new VideoStream(this.mediaStreamService.fps, captured);
      this.stream = stream;
      await stream.init();
      if (!options.effect) throw new Error('Effect for VideoStream not present');
      stream.withEffect(options.effect);
    });
  }

  render(): Promise<void> {
    if (!this.stream) throw new Error('Stream not present');
    return this.queue(async () => this.stream?.render());
  }

  destroy(): Promise<void> {
    return this.queue(async () => this.drop());
  }

  private queue(operation: () => Promise<void>): Promise<void> {
    const done = this.lastOperation.then(operation);
    this.lastOperation = done.catch(() => {});
    return done;
  }

  private drop(): void {
    this.stream?.destroy();
    this.stream = null;
  }
}
