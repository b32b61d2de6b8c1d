import { NoiseFilter } from '../noise/NoiseFilter';
import workletPath from '../noise/NoiseSuppressionWorklet?worker&url';
import type { AudioSupplier } from '../streams/MediaStream';
import { type AudioBufferConsumer, audioOutlet } from './audioOutlet';
import { CaptureDevice } from './CaptureDevice';
import { requestCapture } from './requestCapture';

interface MicrophoneRegistry {
  getMicrophones(): Microphone[];
  updateInBackground(): void;
}

export class MicrophoneListener {
  onMicrophoneReleasedForcibly(_microphone: Microphone): void {}
}

export class Microphone extends CaptureDevice implements AudioSupplier {
  static noiseSuppressionWorkletUrl = new URL(workletPath, document.baseURI).href;

  /** As captured. Consumers get the filter's track instead while there is one. */
  audioTrack: MediaStreamTrack | null = null;
  protected readonly noun = 'microphone';
  private readonly consumers = audioOutlet(() => this.noiseFilter?.track ?? this.audioTrack);
  private noiseFilter: NoiseFilter | null = null;
  protected noiseSuppression = false;
  private muted = false;
  private listener: MicrophoneListener | null = null;

  constructor(
    protected readonly deviceRegistry: MicrophoneRegistry,
    protected id: string,
    protected label: string,
  ) {
    super();
  }

  protected get heldTrack(): MediaStreamTrack | null {
    return this.audioTrack;
  }

  getId(): string {
    return this.id;
  }

  getLabel(): string {
    return this.label;
  }

  setListener(listener: MicrophoneListener | null): void {
    this.listener = listener;
  }

  /** Takes effect at the next acquisition. */
  setNoiseSuppression(isOn: boolean): void {
    this.noiseSuppression = isOn;
  }

  setMuted(isMuted: boolean): void {
    this.muted = isMuted;
    this.applyMuted();
  }

  addAudioConsumer(consumer: AudioBufferConsumer): void {
    this.consumers.add(consumer);
  }

  removeAudioConsumer(consumer: AudioBufferConsumer): void {
    this.consumers.remove(consumer);
  }

  protected async capture(): Promise<MediaStream> {
    const captured = await requestCapture({
      audio: { autoGainControl: true, echoCancellation: true, noiseSuppression: true, deviceId: { ideal: this.id } },
      video: false,
    });
    // The engine names its devices only once capture has been granted.
    if (this.deviceRegistry.getMicrophones().length === 1) this.deviceRegistry.updateInBackground();
    return captured;
  }

  protected async adopt(captured: MediaStream): Promise<void> {
    const track = this.watch(captured.getAudioTracks()[0]);
    this.audioTrack = track;
    // A consumer that comes while the filter loads gets this track.
    this.applyMuted();
    if (this.noiseSuppression) await this.startNoiseFilter(track);
    if (this.audioTrack !== track) return;
    this.applyMuted();
    this.consumers.handOut();
  }

  protected dropTracks(): void {
    this.closeNoiseFilter();
    const track = this.audioTrack;
    if (!track) return;
    this.audioTrack = null;
    this.consumers.handOut();
    this.stop(track);
  }

  protected tellOfForcedRelease(): void {
    this.listener?.onMicrophoneReleasedForcibly(this);
  }

  private async startNoiseFilter(track: MediaStreamTrack): Promise<void> {
    const filter = new NoiseFilter();
    const giveUp = (error: unknown) => {
      if (this.noiseFilter !== filter) return;
      console.warn("VeskoSDK: Noise suppression can't be enabled:", error);
      const wasHandedOut = filter.track !== null;
      this.closeNoiseFilter();
      if (wasHandedOut) this.consumers.handOut();
    };
    this.noiseFilter = filter;
    await filter.start(track, Microphone.noiseSuppressionWorkletUrl, giveUp).catch(giveUp);
  }

  private closeNoiseFilter(): void {
    this.noiseFilter?.close();
    this.noiseFilter = null;
  }

  private applyMuted(): void {
    for (const track of [this.audioTrack, this.noiseFilter?.track]) {
      if (track) track.enabled = !this.muted;
    }
  }
}
