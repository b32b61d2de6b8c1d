import type { AudioBuffer, VideoBuffer } from './buffers';
import { type Counters, freshCounters, readCounters, type StatsReport } from './counters';
import { Junction } from './Junction';
import { measureAudio, measureVideo } from './measure';
import { AudioStatistics, VideoStatistics } from './statistics';

export const LOCAL_LABEL = 'local';

type Limit = 'maxVideoBitrate' | 'maxVideoFrameArea' | 'maxVideoFrameRate';

/** Answers an added stream with its buffer, now and at every change, and a removed one with null. */
export interface AudioSupplier {
  addAudioConsumer(stream: MediaStream): void;
  removeAudioConsumer(stream: MediaStream): void;
}

export interface VideoSupplier {
  addVideoConsumer(stream: MediaStream): void;
  removeVideoConsumer(stream: MediaStream): void;
}

export interface AudioConsumer {
  onAudioBuffer(buffer: AudioBuffer | null, stream: MediaStream): void;
}

export interface VideoConsumer {
  onVideoBuffer(buffer: VideoBuffer | null, stream: MediaStream): void;
}

/**
 * Where suppliers of media (devices, the connection) meet consumers (the connection, media elements).
 * It is not the engine's class of the same name.
 */
export class MediaStream implements AudioConsumer, VideoConsumer {
  audioStatistics = new AudioStatistics();
  videoStatistics = new VideoStatistics();
  private readonly audio: Junction<AudioSupplier, AudioConsumer, AudioBuffer>;
  private readonly video: Junction<VideoSupplier, VideoConsumer, VideoBuffer>;
  private maxVideoBitrate = Infinity;
  private maxVideoFrameArea = Infinity;
  private maxVideoFrameRate = Infinity;
  private oldStatistics: Counters | null = null;

  /** The label of a received stream is the name under which the service is asked for it. */
  constructor(
    readonly label: string,
    audioSupplier: AudioSupplier | null,
    videoSupplier: VideoSupplier | null,
  ) {
    this.audio = new Junction(audioSupplier, {
      register: (supplier) => supplier.addAudioConsumer(this),
      unregister: (supplier) => supplier.removeAudioConsumer(this),
      hand: (consumer, buffer) => consumer.onAudioBuffer(buffer, this),
      onIdle: () => this.resetAudioStatistics(),
    });
    this.video = new Junction(videoSupplier, {
      register: (supplier) => supplier.addVideoConsumer(this),
      unregister: (supplier) => supplier.removeVideoConsumer(this),
      hand: (consumer, buffer) => consumer.onVideoBuffer(buffer, this),
      onIdle: () => this.resetVideoStatistics(),
    });
  }

  get audioSupplier(): AudioSupplier | null {
    return this.audio.supplier;
  }

  get videoSupplier(): VideoSupplier | null {
    return this.video.supplier;
  }

  get audioBuffer(): AudioBuffer | null {
    return this.audio.buffer;
  }

  get videoBuffer(): VideoBuffer | null {
    return this.video.buffer;
  }

  getLabel(): string {
    return this.label;
  }

  hasAudioSupplier(): boolean {
    return this.audio.supplier !== null;
  }

  hasVideoSupplier(): boolean {
    return this.video.supplier !== null;
  }

  setAudioSupplier(supplier: AudioSupplier | null): void {
    this.audio.setSupplier(supplier);
  }

  setVideoSupplier(supplier: VideoSupplier | null): void {
    this.video.setSupplier(supplier);
  }

  onAudioBuffer(buffer: AudioBuffer | null): void {
    this.audio.setBuffer(buffer);
  }

  onVideoBuffer(buffer: VideoBuffer | null): void {
    this.video.setBuffer(buffer);
  }

  addAudioConsumer(consumer: AudioConsumer): void {
    this.audio.addConsumer(consumer);
  }

  removeAudioConsumer(consumer: AudioConsumer): void {
    this.audio.removeConsumer(consumer);
  }

  addVideoConsumer(consumer: VideoConsumer): void {
    this.video.addConsumer(consumer);
  }

  removeVideoConsumer(consumer: VideoConsumer): void {
    this.video.removeConsumer(consumer);
  }

  getMaxVideoBitrate(): number {
    return this.maxVideoBitrate;
  }

  setMaxVideoBitrate(bitsPerSecond: number): void {
    this.setLimit('maxVideoBitrate', 'bitrate', bitsPerSecond);
  }

  getMaxVideoFrameArea(): number {
    return this.maxVideoFrameArea;
  }

  setMaxVideoFrameArea(pixels: number): void {
    this.setLimit('maxVideoFrameArea', 'frame area', pixels);
  }

  getMaxVideoFrameRate(): number {
    return this.maxVideoFrameRate;
  }

  setMaxVideoFrameRate(framesPerSecond: number): void {
    this.setLimit('maxVideoFrameRate', 'frame rate', framesPerSecond);
  }

  getAudioStatistics(): AudioStatistics {
    return this.audioStatistics;
  }

  getVideoStatistics(): VideoStatistics {
    return this.videoStatistics;
  }

  resetAudioStatistics(): void {
    this.audioStatistics = new AudioStatistics();
  }

  resetVideoStatistics(): void {
    this.videoStatistics = new VideoStatistics();
  }

  resetStatistics(): void {
    this.oldStatistics = null;
    this.updateStatistics(null);
  }

  /** Called once a second with the reports that concern this stream. The first call only takes a baseline. */
  updateStatistics(reports: StatsReport[] | null): void {
    const before = this.oldStatistics;
    const now =
      before && reports
        ? readCounters(reports, before, this.label === LOCAL_LABEL, this.videoBuffer?.getTrack())
        : freshCounters();
    this.oldStatistics = now;
    if (!before) return;
    if (this.audio.isFlowing)
      this.audioStatistics = this.audioBuffer ? measureAudio(before, now) : new AudioStatistics();
    if (this.video.isFlowing)
      this.videoStatistics = this.videoBuffer ? measureVideo(before, now) : new VideoStatistics();
  }

  private setLimit(limit: Limit, name: string, value: number): void {
    if (!(value > 0)) throw new Error(`Can't change max video ${name} to \`${value}\``);
    if (this[limit] === value) return;
    this[limit] = value;
    // A device answers with a fresh buffer, the connection with a new offer: either way the limit takes effect.
    this.video.registerAgain();
  }
}
