import { type AbstractEffect, type DrawingLayer, layerOf } from '../effects';
import { orAbort } from '../library';
import { BaseStream } from './BaseStream';

/** Runs a camera's picture through an effect. The stream that it gives shows only what the effect has drawn. */
export class VideoStream extends BaseStream {
  /** Told when the effect breaks down; the picture stands still then. */
  onFailure: (error: unknown) => void = () => {};
  private readonly userStream: BaseStream;
  private readonly video = document.createElement('video');
  private readonly input = layerOf(document.createElement('canvas'));
  private readonly output: DrawingLayer;
  private effect: AbstractEffect | null = null;
  private readonly lifetime = new AbortController();

  constructor(
    private readonly fps: number,
    userStream: MediaStream,
  ) {
    const output = layerOf(document.createElement('canvas'));
    super(output.canvas.captureStream(fps));
    this.output = output;
    this.userStream = new BaseStream(userStream);
    Object.assign(this.video, { hidden: true, autoplay: true, preload: 'auto', muted: true });
  }

  /** Fails when the stream is destroyed meanwhile. */
  async init(): Promise<this> {
    const { signal } = this.lifetime;
    signal.throwIfAborted();
    const camera = this.userStream.getStream();
    await orAbort(this.play(new MediaStream(camera.getVideoTracks())), signal);
    const { videoWidth: width, videoHeight: height } = this.video;
    for (const target of [this.video, this.output.canvas, this.input.canvas]) Object.assign(target, { width, height });
    for (const track of camera.getAudioTracks()) this.stream.addTrack(track);
    return this;
  }

  withEffect(effect: AbstractEffect | null | undefined): this {
    if (!effect) return this;
    this.dropEffect();
    this.effect = effect;
    const { input, output, video, fps } = this;
    effect.init({ input, output, video, fps, onFailure: (error) => this.onFailure(error) });
    return this;
  }

  /** Resolves when the first picture has been drawn. */
  override async render(): Promise<void> {
    await this.effect?.render();
  }

  override destroy(): void {
    this.lifetime.abort();
    super.destroy();
    this.dropEffect();
    this.userStream.destroy();
    this.video.srcObject = null;
  }

  private dropEffect(): void {
    this.effect?.stop();
    this.effect?.destroy();
    this.effect = null;
  }

  /** Resolves when there is a picture to draw, and fails when the camera ends before. */
  private play(source: MediaStream): Promise<void> {
    return new Promise((resolve, reject) => {
      const [track] = source.getVideoTracks();
      track?.addEventListener('ended', () => reject(new Error('The camera ended')), { once: true });
      this.video.addEventListener('loadeddata', () => resolve(), { once: true });
      this.video.srcObject = source;
      this.video.play().catch(reject);
    });
  }
}
