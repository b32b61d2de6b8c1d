import { ensureMutedStates } from './elementBinding';

/** A device is idle, acquiring or acquired. Its consumers stay with it from one acquisition to the next. */
export abstract class CaptureDevice {
  acquiringPromise: Promise<void> | null = null;

  protected abstract readonly noun: string;

  /** The track whose presence means "acquired". */
  protected abstract get heldTrack(): MediaStreamTrack | null;

  /** Asks the engine for the device. */
  protected abstract capture(): Promise<MediaStream>;

  /** Keeps the captured tracks and hands them out. */
  protected abstract adopt(captured: MediaStream): void | Promise<void>;

  /** Hands the consumers null and stops what `adopt` kept. */
  protected abstract dropTracks(): void;

  protected abstract tellOfForcedRelease(): void;

  /** Callers share one acquisition until the device is released or the acquisition fails. */
  acquire(): Promise<void> {
    if (this.acquiringPromise) return this.acquiringPromise;
    const acquisition = this.captureAndAdopt().catch((error) => {
      if (this.acquiringPromise === acquisition) {
        this.dropTracks();
        this.acquiringPromise = null;
      }
      throw error;
    });
    this.acquiringPromise = acquisition;
    return acquisition;
  }

  release(): void {
    if (this.acquiringPromise && !this.heldTrack) {
      throw new Error(`Can't release ${this.noun} in the middle of acquisition`);
    }
    this.letGo();
  }

  /** Releases an acquired device as if it had been unplugged. */
  destroy(): void {
    if (!this.heldTrack) return;
    this.letGo();
    this.tellOfForcedRelease();
  }

  /** Makes the end of the track, by unplugging or by the user's hand, a forced release. */
  protected watch(track: MediaStreamTrack | undefined): MediaStreamTrack {
    if (!track) throw new Error(`The ${this.noun} gave no track`);
    track.onended = () => this.destroy();
    return track;
  }

  protected stop(track: MediaStreamTrack): void {
    track.onended = null;
    track.stop();
  }

  private letGo(): void {
    this.dropTracks();
    this.acquiringPromise = null;
  }

  private async captureAndAdopt(): Promise<void> {
    const captured = await this.capture();
    try {
      ensureMutedStates();
      await this.adopt(captured);
    } catch (error) {
      for (const track of captured.getTracks()) this.stop(track);
      throw error;
    }
  }
}
