import type { AbstractEffect } from '../effects';
import { AudioStream } from './AudioStream';
import type { MediaStreamService, PreviewDevices } from './MediaStreamService';
import { VideoStream } from './VideoStream';

interface PreviewOptions extends PreviewDevices {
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
      try {
        await (options.video ? this.startVideo(captured, options.effect) : this.startAudio(captured));
      } catch (error) {
        this.drop();
        throw error;
      }
    });
  }

  render(): Promise<void> {
    if (!this.stream) throw new Error('Stream not present');
    return this.queue(async () => this.stream?.render());
  }

  destroy(): Promise<void> {
    return this.queue(async () => this.drop());
  }

  private async startVideo(captured: MediaStream, effect: PreviewOptions['effect']): Promise<void> {
    const stream = new VideoStream(this.mediaStreamService.fps, captured);
    this.stream = stream;
    await stream.init();
    if (!effect) throw new Error('Effect for VideoStream not present');
    stream.withEffect(effect);
  }

  private async startAudio(captured: MediaStream): Promise<void> {
    this.stream = new AudioStream(captured);
    await this.stream.init();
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
