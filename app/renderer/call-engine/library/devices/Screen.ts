/*
 * Captures the screen's picture and, if asked to, its sound. The two go to separate groups of
 * consumers but share one acquisition: they arrive together in adopt() and leave together in
 * dropTracks(). Whether sound is wanted has to be settled before capture.
 */
import type { AudioSupplier } from '../streams/MediaStream';
import { type AudioBufferConsumer, audioOutlet } from './audioOutlet';
import { VideoDevice } from './VideoDevice';

export class ScreenListener {
  onScreenReleasedForcibly(): void {}
}

export class Screen extends VideoDevice implements AudioSupplier {
  audioTrack: MediaStreamTrack | null = null;
  protected readonly noun = 'screen';
  private readonly audioConsumers = audioOutlet(() => this.audioTrack);
  private audioCapturing = false;
  private listener: ScreenListener | null = null;

  setListener(listener: ScreenListener | null): void {
    this.listener = listener;
  }

  setAudioCapturing(isCapturing: boolean): void {
    // The choice is part of the capture request, so it can't change while tracks are held.
    if (this.audioTrack || this.videoTrack) throw new Error("Can't enable/disable audio on the fly");
    this.audioCapturing = isCapturing;
  }

  addAudioConsumer(consumer: AudioBufferConsumer): void {
    this.audioConsumers.add(consumer);
  }

  removeAudioConsumer(consumer: AudioBufferConsumer): void {
    this.audioConsumers.remove(consumer);
  }

  protected getPictureConstraints(): MediaTrackConstraints {
    // `screen` is the browser's global object here, not this class; its size caps the picture.
    return { frameRate: this.fps, width: { max: screen.width }, height: { max: screen.height } };
  }

  protected capture(): Promise<MediaStream> {
    // getDisplayMedia takes no abort signal, so a stream that comes too late is left to
    // captureAndAdopt().
    return navigator.mediaDevices.getDisplayMedia({ audio: this.audioCapturing, video: this.getPictureConstraints() });
  }

  protected adopt(captured: MediaStream): void {
    const [sound] = captured.getAudioTracks();
    // Sound may be missing even when requested, and that is no failure.
    if (sound) {
      // As this track is watched, too, the end of the sound alone releases the whole screen.
      this.audioTrack = this.watch(sound);
      this.audioConsumers.handOut();
    }
    const [picture] = captured.getVideoTracks();
    // Under strain the encoder then gives up frames, not sharpness.
    if (picture) picture.contentHint = 'text';
    this.keepVideoTrack(picture);
  }

  protected dropTracks(): void {
    this.audioTrack = null;
    this.audioConsumers.handOut();
    super.dropTracks();
  }

  protected tellOfForcedRelease(): void {
    this.listener?.onScreenReleasedForcibly();
  }
}
