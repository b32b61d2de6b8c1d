/*
 * Captures sound from one microphone and hands it to consumers, through a noise filter if that is
 * wanted. An acquisition loads the filter, captures, keeps the raw track and hands out; a release
 * takes the same things back. Consumers get the filter's track if it has one, else the raw one.
 * The muted state is kept here and put on both tracks, so it outlasts an acquisition.
 */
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
  /**
   * Shared by all microphones. It is made absolute against the document's base address.
   */
  static noiseSuppressionWorkletUrl = new URL(workletPath, document.baseURI).href;

  /** As captured. Consumers get the filter's track instead while there is one. */
  audioTrack: MediaStreamTrack | null = null;
  protected readonly noun = 'microphone';
  /**
   * Evaluated at each hand-out, so consumers follow when the filter's track comes or goes.
   */
  private readonly consumers = audioOutlet(() => this.noiseFilter.track ?? this.audioTrack);
  private readonly noiseFilter = new NoiseFilter({
    onLoaded: () => this.handOut(),
    // A failed filter doesn't end the capture: consumers are handed whatever track there is now.
    onFailure: (error) => {
      console.warn("VeskoSDK: Noise suppression can't be enabled:", error);
      this.consumers.handOut();
    },
  });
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

  /**
   * Muting only disables the tracks. The device stays acquired, and consumers keep their buffers.
   */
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

  close(): void {
    // The device is let go first, which disconnects the filter before it is closed for good.
    super.close();
    this.noiseFilter.close();
  }

  /** While the filter loads, nothing is captured yet. */
  protected async capture(signal: AbortSignal): Promise<MediaStream> {
    if (this.noiseSuppression) await this.noiseFilter.load(Microphone.noiseSuppressionWorkletUrl);
    // The acquisition may have ended while the filter was loading; without this the microphone
    // would still be opened for nobody.
    signal.throwIfAborted();
    const audio = {
      autoGainControl: true,
      echoCancellation: true,
      noiseSuppression: true,
      deviceId: { ideal: this.id },
    };
    const captured = await requestCapture({ audio, video: false }, { signal });
    // The engine names its devices only once capture has been granted.
    if (this.deviceRegistry.getMicrophones().length === 1) this.deviceRegistry.updateInBackground();
    return captured;
  }

  protected adopt(captured: MediaStream): void {
    // watch() throws if there is no track, which makes the acquisition fail.
    this.audioTrack = this.watch(captured.getAudioTracks()[0]);
    this.handOut();
  }

  protected dropTracks(): void {
    // Filter and raw track both go before the hand-out, because the outlet looks at both to find
    // what to give.
    this.noiseFilter.disconnect();
    this.audioTrack = null;
    this.consumers.handOut();
  }

  protected tellOfForcedRelease(): void {
    this.listener?.onMicrophoneReleasedForcibly(this);
  }

  private handOut(): void {
    // Connecting comes before applyMuted(), so that a track the filter has by then is muted before
    // any consumer gets it.
    if (this.audioTrack && this.noiseSuppression) this.noiseFilter.connect(this.audioTrack);
    this.applyMuted();
    this.consumers.handOut();
  }

  private applyMuted(): void {
    for (const track of [this.audioTrack, this.noiseFilter.track]) {
      if (track) track.enabled = !this.muted;
    }
  }
}
