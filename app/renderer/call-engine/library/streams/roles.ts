import type { AudioBuffer, VideoBuffer } from './buffers';
import type { MediaStream } from './MediaStream';

export type MediaKind = 'audio' | 'video';

export const MEDIA_KINDS = ['audio', 'video'] as const;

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
