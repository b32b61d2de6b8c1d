import { clear, type DrawingLayer, layerOf } from './drawing';

export interface EffectContext {
  /** What the others see, in the camera's size. */
  output: DrawingLayer;
  /** For work on a smaller picture. */
  input: DrawingLayer;
  /** Plays the camera. */
  video: HTMLVideoElement;
  fps: number;
  /** Called when a later frame than the first can't be drawn. Nothing more is drawn then. */
  onFailure?(error: unknown): void;
}

/** Draws the camera's picture into the output, frame by frame, from `render` until `stop`. */
export abstract class AbstractEffect {
  protected context!: EffectContext;
  protected videoDimension = { width: 0, height: 0 };
  protected isStopped = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private nextFrameAt = 0;
  private drawnFrames = 0;

  init(context: EffectContext): void {
    this.context = context;
    this.videoDimension = { width: context.video.videoWidth, height: context.video.videoHeight };
  }

  /** Resolves when the first frame has been drawn. */
  async render(): Promise<void> {
    this.nextFrameAt = performance.now();
    await this.drawFrame();
    this.scheduleFrame();
  }

  stop(): void {
    this.isStopped = true;
    clearTimeout(this.timer);
  }

  async destroy(): Promise<void> {}

  clear(): void {}

  protected abstract drawFrame(): Promise<void>;

  protected createCanvas(width: number, height: number): DrawingLayer {
    const canvas = Object.assign(document.createElement('canvas'), { width, height, hidden: true });
    document.body.append(canvas);
    return layerOf(canvas);
  }

  protected removeCanvas(layer: DrawingLayer): void {
    clear(layer);
    layer.canvas.remove();
  }

  /** By a timer: a minimised window gets no animation frames, and the others would see a frozen picture. */
  private scheduleFrame(): void {
    if (this.isStopped) return;
    const now = performance.now();
    this.nextFrameAt = Math.max(now, this.nextFrameAt + 1000 / this.context.fps);
    this.timer = setTimeout(() => void this.drawNextFrame(), this.nextFrameAt - now);
  }

  private async drawNextFrame(): Promise<void> {
    try {
      // In a dark room many cameras give only half as many frames.
      const { totalVideoFrames } = this.context.video.getVideoPlaybackQuality();
      if (totalVideoFrames !== this.drawnFrames) await this.drawFrame();
      this.drawnFrames = totalVideoFrames;
      this.scheduleFrame();
    } catch (error) {
      if (!this.isStopped) this.context.onFailure?.(error);
    }
  }
}
